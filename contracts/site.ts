import type { Flag, Id, State, Time } from './common'
import type { CommunityBrief, CommunityCounts, CommunityRow } from './community'

export interface SiteBrief {
  siteId: Id
  name: string
  avatar: string
}

export interface SiteRow extends SiteBrief {
  /** The owner. */
  userId: Id
  /** 1 when the viewer follows the site. */
  siteType: Flag
}

export interface SiteSummary extends SiteBrief {
  communityNum: number
  partyNum: number
}

export interface SiteInfo extends SiteSummary {
  userId: Id
  /** The owner's; a site is shared in their name, or in the viewer's. */
  nickname?: string
  follow: Flag
  fansNum: number
  noticeNum: number
  topNum: number
  website: string
}

export interface SiteNotice {
  id: Id
  content: string
  displayState: Flag
}

/** What the owner has set on an item of the site. */
export interface CurationState {
  top: Flag
  recommend: Flag
  hidden: Flag
}

export type HiddenTime = 'one-week' | 'one-month' | 'forever'

/** An item hidden in a site, until when. */
export type Hidden<T> = T & { timeType: HiddenTime; expireTime: Time }

export interface SiteCommunity extends CommunityRow {
  userId: Id
}

/** Relations: 0 invited, 1 applied, 2 joined, -1 rejected, -2 quit, -3 removed, -4 cancelled. */
export interface SiteCandidate extends SiteBrief {
  state?: State
}

export interface CommunityCandidate extends CommunityBrief {
  feeState: Flag
  state?: State
}

export interface SiteCommunityRelation extends CommunityCandidate, CommunityCounts {
  describe: string
  state: State
  /** "match" when the platform brought them together. */
  source: string
  partyTopNum: number
}

/** State: 0 waiting, 1 passed, -1 rejected, -2 expired. */
export interface SiteJoinApplication extends CommunityCounts {
  recordId: Id
  createTime: Time
  name: string
  avatar: string
  state: State
  checkType: string
  checkTypeDesc: string
}
