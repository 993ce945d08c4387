import type { AddressType, Flag, Id, Money, Place, Resource, State, Time } from './common'
import type { Sex, UserBrief } from './user'

export type PartyPrivacy = 'public' | 'private' | 'community-can'
export type PartyType = 'good' | 'fast'
export type PartyRole = 'master' | 'member'

/**
 * A party, or one session of it, as a visitor sees it. A party with a single session carries its fields.
 * Session states: 2 open, 3 started, 1 ended, below 0 cancelled.
 */
export interface PartyInfo extends UserBrief, Place {
  partyId: Id
  sessionId: Id
  /** Empty when the party belongs to no community. */
  communityId: Id
  createPartyNum: number
  joinPartyNum: number
  /** With "%". */
  favorableRate: string

  partyType: PartyType
  categoryName: string
  subject: string
  resourceList: Resource[]
  brightPoints: string
  /** Tag names joined by ",". */
  tag: string
  describe: string
  describeHtml: string
  comment: string

  addressType: AddressType
  streetNumber: string
  website: string
  /** Metres from the viewer. */
  distance: number | string

  multiSession: Flag
  sessionNum: number
  startTime: Time
  endTime: Time
  partyStartTime: Time
  state: State
  sessionState: State

  /** "ticket-type" when the session shown sells ticket kinds. */
  priceType: string
  price: Money
  formState: Flag
  /** 1 when the host audits sign-ups. */
  enableCheck: Flag
  /** Limit of sign-ups; 0 or empty for none. */
  canPlayer: number | string
  joinPlayer: number

  /** Whether the viewer has signed up for this session, and for how many of the party's. */
  join: Flag
  joinSessionNum: number
  collect: Flag
  collectNum: number
  forwardNum: number
}

/** What a forwarded party shows. */
export interface PartySummary {
  partyId: Id
  /** Whoever passes it on needs its right to. */
  communityId?: Id
  subject: string
  resourceList: Resource[]
  startTime: Time
  brightPoints: string
  addressType: AddressType
  address: string
  website: string
}

/** A party in the result lists and pickers; a row without `partyId` has its id in `targetId`. */
export interface PartyRow extends Omit<PartySummary, 'startTime'> {
  targetId?: Id
  partyStartTime: Time
}

/** A party's card in the feeds. `targetType` tells whether `targetId` is a party or a session. */
export interface FeedRow extends PartyRow, UserBrief {
  targetType?: string
  sessionId: Id
  communityId: Id
  price: Money
  multiSession: Flag
  sessionNum: number
  state: State
  startTime: Time
  endTime: Time
  browseNum: number
  collectNum: number
}

export interface SessionInfo {
  sessionId: Id
  sessionNum: number
  startTime: Time
  endTime: Time
  price: Money
  /** The viewer's standing: signed up, in a group-buy that still waits, sold out, open. */
  tips: 'join' | 'group' | 'full' | 'can-join'
}

/** `quantity` 0 is without limit. */
export interface TicketType {
  typeId: Id
  name: string
  describe: string
  price: Money
  quantity: number | string
  useQuantity?: number
  communityMemberDiscount: Flag
  communityMemberPrice: Money
  groupDiscount: Flag
  groupPrice: Money
  groupSize: number
}

/** The answer of a join, as the success popup shows it. */
export interface SignUp extends Pick<Place, 'address'> {
  enableCheck: Flag
  ticketNum: number
  resourceList: Resource[]
  subject: string
  addressType: AddressType
  startTime: Time
  multiSession: Flag
  totalSession: number
  /** The price paid. */
  amount: Money
}

export interface GroupMember {
  /** Where it is told, whoever began a group-buy isn't asked to join it. */
  userId?: Id
  nickname: string
  avatar: string
  sex: Sex
}

/** State: 0 waiting for a second buyer, 1 formed, -1 cancelled, -2 lapsed. */
export interface GroupRow extends GroupMember {
  groupId: Id
  memberSize: number
  groupEndTime: Time
  state: State
}

export interface PinTuanInfo extends Omit<GroupRow, keyof GroupMember> {
  partyId: Id
  subject: string
  resourceList: Resource[]
  addressType: AddressType
  address: string
  startTime: Time
  /** The kind's normal price. */
  price: Money
  groupPrice: Money
  /** The opener comes first. */
  memberList: GroupMember[]
}

export interface QuestionInfo extends UserBrief {
  id: Id
  createTime: Time
  content: string
  replyState: Flag
  replyContent: string
}

export type StoryType = 'image' | 'video'

export interface StoryInfo {
  /** A video's row holds its poster picture first. */
  resourceList: Resource[]
}

export interface PromoteSettings {
  communityMember: Flag
  communityMemberRate: number | ''
  zorviMember: Flag
  zorviMemberRate: number | ''
  promoteMember: Flag
  promoteMemberRate: number | ''
  /** User ids joined by ",". */
  promoters: string
}

export interface SlotTime {
  day: string
  price: Money
  /** Sign-ups so far; empty for a session not yet published. */
  joinNum: number | ''
  /** Missing in a session that has just come into a schedule; empty where it sells none. */
  ticketTypeList?: TicketType[]
}

export type RepeatType = 'day' | 'week' | 'month' | 'year' | 'custom' | ''

export interface TimeSlot {
  slotNum: string
  totalSession: number | string
  startTime: string
  endTime: string
  repeatType: RepeatType
  /** Weekdays such as "MONDAY"; sent joined by ",". */
  repeatParam: string[] | string
  times: SlotTime[]
  /** Of a published party: days on which it would be, had its host not cancelled them. */
  cancelledDays?: string[]
}

/** What the publish forms send. */
export interface PartyParam extends Place {
  partyId?: Id
  partyType: PartyType
  multiSession: Flag
  totalSession: number | string
  timeSlotList?: TimeSlot[]
  price: Money
  categoryId: Id
  subject: string
  resourceList: Resource[]
  startTime: string
  endTime: string
  addressType: AddressType
  website: string
  streetNumber: string
  describe: string
  describeHtml?: string
  brightPoints?: string
  comment?: string
  tag?: string
  canPlayer: number | string
  formState: Flag
  /** JSON text of the questions. */
  formItem: string
  privacy: PartyPrivacy
  enableCheck: Flag
  promote: PromoteSettings
  ticketTypeList: TicketType[]
  communityId?: Id
  publicShowState: Flag
}

/** A party as its host edits it; settings, slots and ticket kinds are read apart. */
export type PartyData = Omit<
  PartyParam,
  'promote' | 'timeSlotList' | 'ticketTypeList' | 'formItem' | 'publicShowState'
>

export interface PromoteTeam {
  teamId: Id
  name: string
  promoteMemberRate: number
  createTime: Time
}

export type JoinPrivacy = 'public' | 'private' | 'fans-can'

interface MyParty {
  partyId: Id
  subject: string
  resourceList: Resource[]
  partyType: PartyType
  role: PartyRole
  addressType: AddressType
  address: string
  multiSession: Flag
  totalJoinRecord: number
  partyStartTime: Time
  sessionStateDesc: string
  /** 0 waiting for the audit, 1 joined, -10 in a group-buy not yet formed, others below 0 out. */
  joinState: State
  joinStateDesc: string
}

/** A row of "my parties": one session, or all of a party with several. */
export interface MyPartyInfo extends MyParty {
  joinId: Id
  sessionId: Id
  sessionNum: number
  startTime: Time
  endTime: Time
  sessionPrivacy: string
  joinPrivacy: JoinPrivacy
  price: Money
  joinPlayer: number
  sessionState: State
  unHandleNum: number
  commentAllMember: Flag
  commentState: Flag
  cancelTime: Time
  brightPoints: string
  /** `memberSize` buyers are still missing. */
  group?: Pick<GroupRow, 'groupId' | 'memberSize' | 'groupEndTime'>
}

export interface PartyBadge {
  notHandle: number
  notRecommend: number
}

export interface MultiPartyInfo extends MyParty, PartyBadge {
  partyEndTime: Time
}

export interface RecurringParty {
  partyId: Id
  subject: string
  resourceList: Resource[]
  sessionNum: number
  totalSession: number
  /** 2 running, -2 closed. */
  partyState: State
}
