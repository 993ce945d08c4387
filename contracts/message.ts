import type { Flag, Id, Money, Place, Resource, State, Time } from './common'
import type { Relationship, UserBrief } from './user'

export interface InfoCount {
  fansRemindNoReadCount: number
  commentRemindNoReadCount: number
  noticeNoReadCount: number
  remindNoReadCount: number
}

export interface NoticeInfo {
  id: Id
  title: string
  /** HTML. */
  content: string
  createTime: Time
}

/** What somebody is told of; most open what a push notice of the same fields would. */
export interface RemindInfo {
  targetType: string
  action: string
  targetId: Id
  /** JSON text with ids too large for a double. */
  extra: string
  /** Empty or "-1" when nobody caused it. */
  senderId: Id
  nickname: string
  content: string
  createTime: Time
  targetCover: string
  talkId?: Id
  relationship?: Relationship
}

export interface GroupChatRow {
  groupId: Id
  name: string
  groupAvatar: string
}

/** A group chat with its owner; a wish's chat room also carries the wish. */
export interface GroupChatInfo extends GroupChatRow {
  userId: Id
  nickname: string
  avatar: string
  communityId: Id
  partyId?: Id
  /** "talk-group" for a wish's chat room. */
  type: string
  /** -2 dissolved, 1 active. */
  state: State
  memberNum: number
  member: Flag
  quit: Flag
  dismiss: Flag
  talkId?: Id
  subject?: string
  describe?: string
  resourceList?: Resource[]
  startTime?: Time
  endTime?: Time
  createTime?: Time
}

export interface TalkMember extends UserBrief {
  tag: string
  role: 'master' | 'member'
}

export type TalkPrivacy = 'public' | 'community-can' | 'private'

/** What the chat-room form sends. */
export interface TalkParam extends Place {
  talkId: Id
  subject: string
  resourceList: Resource[]
  defaultTime: string
  startTime: Time
  endTime: Time
  describe: string
  fileList: unknown[]
  dateList: string[]
  costMin: Money
  costMax: Money
  enableCost: Flag
  privacy: TalkPrivacy
  publicShowState: Flag
  communityId?: Id
}

/** A wish in the lists. */
export interface TalkRow {
  talkId: Id
  /** The group of its chat room. */
  targetId?: Id
  targetType?: string
  userId: Id
  avatar: string
  subject: string
  address: string
  startTime: Time
  endTime: Time
  communityId: Id
}

/** A wish of a community, with its budget. */
export interface WishRow extends TalkRow {
  enableCost: Flag
  costMin: Money
  costMax: Money
}

export type TalkSummary = Omit<TalkRow, 'targetId' | 'targetType' | 'communityId'> & Partial<Pick<TalkRow, 'communityId'>>

export interface TalkInfo extends TalkRow {
  nickname: string
  describe: string
  like: Flag
  likeNum: number
  forwardNum: number
}

/** A wish as its owner edits it; an update sends all of it back. */
export interface TalkData extends TalkParam {
  userId: Id
  shareState: Flag
}
