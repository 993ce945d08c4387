import type { AddressType, Flag, Id, Money, Place, Resource, State, Time } from './common'
import type { DynamicInfo } from './dynamic'
import type { FormItem, SignUpForm } from './form'
import type { UserBrief, UserRow } from './user'

export type CommunityRole = 'quanzhu' | 'admin' | 'special' | 'member' | 'visitor'
export type CommunityPrivacy = 'public' | 'private'
export type FeeDuration = 'week' | 'month' | 'quarter' | 'year' | 'forever' | 'free'

export interface CommunityBrief {
  communityId: Id
  name: string
  avatar: string
}

/** `view` 0 keeps the chip from opening the community. */
export interface CommunityChip extends CommunityBrief {
  view: Flag
}

export interface CommunityCounts {
  partyNum: number
  partyJoinNum: number
  memberNum: number
  postNum: number
}

/** A community in the lists, with what joining it needs. */
export interface CommunityRow extends CommunityBrief {
  /** The viewer's. */
  role: CommunityRole
  describeHtml: string
  privacy: CommunityPrivacy
  /** 1: people may apply; else by invitation only. */
  joinState: Flag
  /** 0: the viewer has no application waiting. */
  applyJoin: Flag
  enableCheck: Flag
  formState: Flag
  feeState: Flag
  /** -3: the viewer's membership has run out. */
  memberState: State
  topNum: number
}

export interface FoundCommunity extends CommunityRow {
  memberNum: number
  postNum: number
}

export interface CommunityInfo extends FoundCommunity, CommunityCounts {
  describe: string
  resourceList: Resource[]
  tag: string
  regionName: string
  website: string
  createTime: Time
  show: 'enable' | 'disable'
  /** The viewer's membership: its price, its renewal factor and the days left. */
  feeDuration: FeeDuration
  feeRebate: number | string
  price: Money
  expireTime: Time
  remainDay: number | ''
  shareState: Flag
  inviteState: Flag
  dynamicPrivacyEditable: Flag
  noticeNum: number
  normalMemberNum: number
  validMemberNum: number
}

export interface CommunitySummary extends CommunityBrief, CommunityCounts {
  describe: string
  resourceList: Resource[]
  feeState: Flag
  feeDuration: FeeDuration
  price: Money
}

/** A community on the viewer's own list; `privacy` says who sees the membership. */
export interface MyCommunity extends CommunityBrief, CommunityCounts {
  feeState: Flag
  show: 'enable' | 'disable'
  privacy: 'public' | 'private' | 'fans-can'
  describeHtml: string
  title: string
  list: { subject: string; resourceList: Resource[] }[]
  todayPartyNum: number
  todayPartyJoinNum: number
  todayMemberNum: number
  todayPostNum: number
  unHandleCheck: number
}

export interface CommunityStatistics extends CommunityCounts {
  todayMemberNum: number
  todayPostNum: number
  lastWeekMemberNum: number
  lastWeekPostNum: number
  month3PartyNum: number
  month3PartyJoinNum: number
  month6PartyNum: number
  month6PartyJoinNum: number
}

/** Whether a user has a member card in a community, and the name on it. */
export interface CommunityAlias {
  existsCard: Flag
  nickname: string
}

/** What the viewer may do there: `member` 0 when not a member, `state` 0 when it is not allowed. */
export interface CommunityRight {
  member: Flag
  state: Flag
}

export interface MemberCard extends Place {
  userId: Id
  avatar: string
  /** Shown instead of the user's own inside the community. */
  nickname: string
  signature: string
  introduce: string
  provideResources: string
  needs: string
  phone: string
  weixin: string
  tag: string
  regionId: Id
  regionName: string
  displayState: Flag
}

export interface FeePackage {
  feeDuration: FeeDuration
  /** "0.00" when the duration is not offered. */
  price: string
  expireTime?: Time
  rebate?: number
}

export interface CommunityPrices {
  weekPrice: Money
  monthPrice: Money
  quarterPrice: Money
  yearPrice: Money
  foreverPrice: Money
}

interface JoinRules extends CommunityPrices {
  feeState: Flag
  formState: Flag
  privacy: CommunityPrivacy
  enableCheck: Flag
  show: 'enable' | 'disable'
}

/** A renewal costs the duration's price times its rebate. */
export interface JoinInfo extends JoinRules {
  weekRebate: number | string
  monthRebate: number | string
  quarterRebate: number | string
  yearRebate: number | string
  continueFeeState: Flag
  joinState: Flag
  formItem: FormItem[]
  invite: RoleScope
}

export interface CommunityParam extends JoinRules {
  name: string
  avatar: string
  resourceList: Resource[]
  tag: string
  websiteSuffix?: string
  /** JSON text of the questions. */
  formItem: string
}

export interface CommunityProfile {
  name: string
  avatar: string
  resourceList: Resource[]
  describe: string
  describeHtml: string
  tag: string
  websiteSuffix?: string
  regionId: Id
  regionName: string
}

export type RoleScope = 'all' | 'only-admin' | 'admin-or-special' | ''

export interface CommunityPermissions {
  communityId: Id
  publish: RoleScope
  comment: RoleScope
  dynamicPrivacyRoleCode: RoleScope
  invite: RoleScope
  shareState: Flag
  oneDayPublishState: Flag
  openMemberState: Flag
  privacy: CommunityPrivacy
}

export interface CommunityMember extends UserRow {
  textIntroduce: string
  forbiddenState: Flag
  address: string
  distance: number | string
  form?: SignUpForm
}

export interface HandoverCandidate extends CommunityMember {
  handoverAvailable: boolean
  handoverMessage: string
  zorviMember: Flag
}

export interface RoleTitle {
  id: Id
  name: string
  type: 'platform' | 'custom'
}

/** State: 0 pending, 1 passed, -1 rejected. */
export interface CommunityCheckRecord extends Partial<UserBrief> {
  recordId: Id
  checkType: 'join' | 'site-invite-join'
  checkTypeDesc: string
  checkNickname: string
  createTime: Time
  state: State
  userInfo?: UserBrief
  form?: SignUpForm
  siteInfo?: { siteId: Id; name: string; avatar: string }
}

/** A gifted membership. State: 0 open, 1 used, -1 expired. */
export interface CommunityInviteInfo extends CommunityBrief, CommunityCounts {
  describe: string
  feeAmount: Money
  expireTime: Time
  formState: Flag
  state: State
}

export interface ShowWindow {
  cover: string
  title: string
  icon: string
  link: string
  price: Money
}

export interface ShowWindowLink extends ShowWindow {
  linkId: Id
  displayState: Flag
}

export interface TopLink {
  title: string
  describe: string
  icon: string
  link: string
  linkTitle: string
}

export interface TopLinkInfo extends TopLink {
  userId: Id
  createTime: Time
}

/** What a manager has set on a post, a party or a wish, and may do with its author. */
export interface ManageState {
  top: Flag
  notice: Flag
  recommend: Flag
  hidden: Flag
  forbidden: Flag
  /** 0 when the author is no member. */
  member: Flag
  /** 0 when the viewer may not remove the author. */
  remove: Flag
}

interface TopRecords {
  article: { dynamicId: Id; title: string; resourceList: Resource[] }
  post: Pick<DynamicInfo, 'dynamicId' | 'type' | 'content' | 'resourceList' | 'targetExtra'>
  party: {
    partyId: Id
    subject: string
    resourceList: Resource[]
    startTime: Time
    brightPoints: string
    addressType: AddressType
    website: string
    address: string
  }
  talk: {
    groupId: Id
    subject: string
    resourceList: Resource[]
    address: string
    startTime: Time
    endTime: Time
    enableCost: Flag
    costMin: Money
    costMax: Money
  }
  community: CommunityBrief & CommunityCounts & { describe: string }
  link: TopLink & { linkId: Id }
}

export type TopType = keyof TopRecords

/** A pinned item: its record stands under the name of its type. A party's address stands beside it, too. */
export type TopItem = {
  [Type in TopType]: { targetType: Type; address?: string } & Record<Type, TopRecords[Type] & { communityId?: Id }>
}[TopType]

export interface TopWeight {
  targetId: Id
  targetType: TopType
  weight: number
}
