import type { CommunityInfo } from '@contracts/community'

/**
 * What the home page hands the tab in front. A tab is a `ListView` without pulling of its own, or anything else that
 * reads what it shows when it is created and when `navType` or `dataFilter` change; pulling the page down calls
 * the `refresh` that it exposes. Its rows stay while another tab is in front.
 */
export interface TabProps {
  communityId: string
  /** Key of the smaller tab. */
  navType: string
  /** Whether the viewer runs the community. */
  isManage: boolean
  communityDataInfo?: CommunityInfo
  /** Only the chat rooms have one. */
  dataFilter?: { sort: string; costMin: string; costMax: string }
}

export interface TabView {
  refresh?: () => Promise<unknown>
}
