import type { Flag, Id, Money, Time } from './common'
import type { FeeDuration } from './community'
import type { PartyType } from './party'
import type { Sex } from './user'

/**
 * What a chat message says of the object that it shares, by the message's type. It shows the object as it was
 * then; whoever sends leaves nothing out: what a record lacks is an empty text.
 */
export interface SharedContents {
  'QVT:NewParty': {
    partyIcon: string
    partyTitle: string
    time: string
    loca: string
    bright: string
    partyType: PartyType
    partyId: Id
    sessionId: Id
    isSession: Flag
    /** Of who shares it. */
    inviteCode: string
  }
  'QVT:User': { avatar: string; nickName: string; sex: Sex; age: number | string; userId: Id }
  'QVT:Article': {
    cover: string
    title: string
    dynamicId: Id
    dynamicType: 'dynamic' | 'article' | 'video' | 'link'
    /** Of a link only: JSON text {linkTitle, icon, link}. */
    targetExtra?: string
  }
  'QVT:PartyWish': { avatar: string; title: string; loca: string; money: string; time: string; talkId: Id }
  'QVT:Promote': { posterUrl: string }
  'QVT:ZorviCard': { avatar: string; nickName: string; userId: Id; cardId: Id; price: Money }
  'QVT:Community': {
    avatar: string
    name: string
    describe: string
    partyNum: number | string
    partyJoinNum: number | string
    memberNum: number | string
    postNum: number | string
    communityId: Id
  }
  /** A membership as a gift to one person. */
  'QVT:JiHuoCommunity': {
    communityIcon: string
    communityName: string
    communityTime: Time
    communityDesc: string
    communityPartyNum: number
    communityJoinNum: number
    communityMemberNum: number
    communityDynamicNum: number
    communityId: Id
    feeState: Flag
    costType: FeeDuration
    money: Money
    recordId: Id
    targetUserId: Id
    formState: Flag
  }
  'QVT:Site': { avatar: string; name: string; communityNum: number | string; partyNum: number | string; siteId: Id }
  'QVT:PinTuan': { inviteCode: string; groupId: Id }
}

export type SharedMessageType = keyof SharedContents
