import type { Id, Money } from '@contracts/common'
import type { CommunityBrief } from '@contracts/community'
import type { DynamicInfo } from '@contracts/dynamic'
import type { TalkInfo } from '@contracts/message'
import type { PartyInfo, PinTuanInfo } from '@contracts/party'
import type { SiteInfo } from '@contracts/site'
import type { UserBrief, UserHomeInfo } from '@contracts/user'

/** An invitation of the viewer's own: to sign up with their code, or to take one of their cards. */
export interface SharePosterContent extends Pick<UserBrief, 'userId' | 'nickname' | 'avatar'> {
  inviteCode: string
  /** How the invitation's link begins. */
  url: string
  posterUrl?: string
  cardId?: Id
  price?: Money
  /** What the card is worth. */
  cashPrice?: Money
}

/** A community is shared in nobody's name: its card would say that the owner invites, whoever shares it. */
export interface SharedCommunity extends CommunityBrief {
  describe?: string
  website?: string
}

/** What can be shared: the record of each kind. */
export interface SharedRecords {
  /** A party. */
  '1': PartyInfo
  /** A person's home page. */
  '2': UserHomeInfo
  /** A post or an article. */
  '3': DynamicInfo
  /** The viewer's invitation to the app. */
  '11': SharePosterContent
  /** A Zorvi card. */
  '12': SharePosterContent
  /** A wish's chat room. */
  '21': TalkInfo
  '31': SharedCommunity
  '41': SiteInfo
  /** A group-buy. */
  '51': PinTuanInfo
}

export type ShareKind = keyof SharedRecords

const idKeys = {
  '1': 'partyId',
  '2': 'userId',
  '3': 'dynamicId',
  '11': 'inviteCode',
  '12': 'cardId',
  '21': 'talkId',
  '31': 'communityId',
  '41': 'siteId',
  '51': 'groupId',
} satisfies { [Kind in ShareKind]: keyof SharedRecords[Kind] }

/** Nothing while the record hasn't come. */
export const idOf = (type: ShareKind, record: object): Id | undefined => Reflect.get(record, idKeys[type])
