import type { Flag, Id, Money, Place, Resource, State, Time } from './common'

export type Sex = 'male' | 'female' | 'secrecy' | ''

/** What the viewer is to another user. */
export type Relationship = 'stranger' | 'follow' | 'fans' | 'mutual'

export interface UserBrief {
  userId: Id
  nickname: string
  avatar: string
  sex: Sex
  age?: number | string
}

export interface UserRow extends UserBrief {
  relationship: Relationship
  /** Tag names joined by ",". */
  tag?: string
}

export interface NearbyUser extends UserBrief {
  tag: string
  fansNum: number
  address: string
  /** Metres. */
  distance: number | string
}

export interface Profile extends UserBrief {
  sexDesc: string
  constellation: string
  professionName: string
  occupation: string
  marriageDesc: string
  regionName: string
  school: string
  textIntroduce: string
  /** The older self-description: JSON text of editor blocks. */
  describe: string
  describeHtml: string
  tag: string
}

/** The signed-in user's own record. */
export interface UserInfo extends Profile {
  /** Empty while no phone is bound. */
  phone: string
  inviteCode: string
  birthday: string
  professionId: Id
  marriage: string
  regionId: Id
  hometownName: string
  /** Ids of the tags, in the order of `tag`. */
  tagId: string
}

/** Another user's home page. */
export interface UserHomeInfo extends Profile {
  cover: string
  online: Flag
  address: string
  distance: number | string
  follow: Flag
  followNum: number
  fansNum: number
}

export interface AvatarInfo extends UserBrief {
  /** 1 when the real name is verified. */
  realState: Flag
  masterState: State
  zorviMember: Flag
  inviteCode: string
}

/** States: 0 none, 1 pending, 2 verified, -1 failed. */
export interface AuthState {
  realState: State
  masterState: State
  zorviMember: Flag
}

export interface RealNameInfo {
  realName: string
  realState: State
  /** Why it was refused. */
  comment: string
  idNumber: string
  country: string
}

export interface HostAuthInfo extends Omit<RealNameInfo, 'realState'> {
  masterState: State
}

/** Addresses of the card's pictures; `idHand` shows the holder with it. */
export interface RealNameForm {
  realName: string
  idNumber: string
  idFront: string
  idBack: string
  idHand?: string
}

export interface AccountInfo {
  userId: Id
  phone: string
  region: string
  setPayPassword: Flag
}

export interface PhoneRealName {
  phone: string
  realName: string
}

export interface UserCounts {
  mutualFollowNum: number
  followNum: number
  fansNum: number
  collectNum: number
  browsePartyNum: number
}

export interface BlockState {
  meBlack: Flag
  /** 1 when the viewer has blocked this user. */
  otherBlack: Flag
}

export interface BlockedUser extends UserBrief {
  fansNum: number
  tag: string
}

export type OpenName = 'wechat' | 'qq'

export interface OpenAccount {
  openName: OpenName
  openId: string
  unionId?: string
}

export interface OpenProfile extends OpenAccount {
  nickname: string
  avatar: string
}

export type DraftType = 'party-good' | 'party-fast'

export interface DraftRow {
  recordId: Id
  name: string
  type: DraftType | 'fast'
  updateTime: Time
}

export interface Draft {
  recordId: Id
  name: string
  /** JSON text of the form. */
  content: string
}

export type CollectType = 'party' | 'talk-group' | 'dynamic' | 'article'

export interface FavouriteRow {
  sourceType: CollectType
  sourceId: Id
  collectTime: Time
  subject: string
  content: string
  contentType: string
  multiSession: Flag
  sessionNum: number
  sourceInfo: {
    partyId?: Id
    talkId?: Id
    dynamicId?: Id
    resourceList?: Resource[]
    avatar?: string
    nickname: string
    targetType?: string
  }
}

export interface BrowseRow {
  partyId: Id
  subject: string
  multiSession: Flag
  sessionNum: number
  address: string
  collectNum: number
  forwardNum: number
  commentNum: number
  resourceList: Resource[]
  createTime: Time
}

export interface ScheduleEntry extends Pick<Place, 'address'> {
  partyId: Id
  /** The session. */
  targetId: Id
  scheduleTime: Time
  role: 'master' | 'join'
  subject: string
  content: string
  addressType: string
  distance: number | string
  multiSession: Flag
  sessionNum: number
  cover: string
}

export interface DayMark {
  day: string
  num: number
}

export interface PromoteUserInfo {
  pelboMoney: Money
  pelboTotal: Money
  award: Money
  clickNum: number
  registerNum: number
  url: string
  juzhuActive: Flag
}

export interface PromoteMasterInfo {
  juzhuActive: Flag
  juzhuA: number
  juzhuB: number
  commissionMoney: Money
  commissionTotal: Money
  commissionATotal: Money
  commissionBTotal: Money
  remainQuantity: number
}

export interface ZorviCardInfo {
  cardId: Id
  price: Money
  remainQuantity: number | string
}

/** A card group as its receiver sees it, with its owner. */
export interface SharedZorviCard extends ZorviCardInfo {
  userId: Id
  nickname: string
  avatar: string
  inviteCode: string
}
