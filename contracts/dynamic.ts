import type { Flag, Id, Place, Resource, Time } from './common'
import type { UserBrief } from './user'

export type DynamicType = 'text' | 'image' | 'video' | 'link' | 'forward'
export type DynamicCategory = 'dynamic' | 'article'
export type DynamicPrivacy = 'all' | 'community-can' | 'fans-can' | 'fans-follow' | 'only-me'

/** What a forward points at. */
export type ForwardType =
  | 'dynamic'
  | 'article'
  | 'user'
  | 'party'
  | 'party-session'
  | 'zorvi-card'
  | 'talk'
  | 'community'
  | 'site'
  | 'pintuan'

interface DynamicContent {
  categoryName: DynamicCategory
  type: DynamicType
  title: string
  content: string
  contentHtml: string
  resourceList: Resource[]
  targetType: ForwardType | ''
  targetId: Id
  /** A link's JSON text {linkTitle, icon, link}. */
  targetExtra: string
  privacy: DynamicPrivacy
}

export interface DynamicInfo extends DynamicContent, UserBrief {
  dynamicId: Id
  communityId: Id | null
  createTime: Time
  address: string
  /** Metres from the viewer. */
  distance: number | string
  like: Flag
  likeNum: number
  collected: Flag
  collectNum: number
  forwardNum: number
  commentNum: number
  progressParty: Flag
}

/** The publish form's record; a plain forward sends only what it has. */
export interface DynamicParam extends Partial<DynamicContent>, Partial<Place> {
  categoryName: DynamicCategory
  type: DynamicType
  communityId?: Id
  publicShowState?: Flag
}

/** `targetUserId` is empty when the comment itself is answered. */
export interface DynamicReply {
  replyId: Id
  userId: Id
  nickname: string
  targetUserId: Id
  targetNickname: string
  content: string
  resourceList: Resource[]
}

export interface DynamicComment {
  commentId: Id
  userId: Id
  nickname: string
  avatar: string
  content: string
  resourceList: Resource[]
  createTime: Time
  like: Flag
  likeNum: number
  replyNum: number
  replyList: DynamicReply[]
}
