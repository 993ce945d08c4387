import type { CommunityInfo } from '@contracts/community'
import { forbidsSharing } from '../media/sharing'

/** Who sees what is published in a community. */
export const communityPrivacy = [
  { title: '公开', tip: '（社群内及公共区域可见）', key: 'public' },
  { title: '非公开', tip: '（仅社群内可见）', key: 'community-can' },
  { title: '私密', tip: '（仅参与者在个人的活动管理列表可见）', key: 'private' },
]

/** Followers hear of it until the host says otherwise, but not of what only invited people shall find. */
export const isTold = ({ privacy }: { privacy?: string }, community?: CommunityInfo) =>
  privacy === 'private' || forbidsSharing(community) ? 0 : 1
