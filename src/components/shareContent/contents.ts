/*
 * Turns a shared record into the chat message that carries it. messageOf picks a message type from
 * the kind and the record, has the writer of that type pick and rename the fields, and gives
 * nothing if the field that the card opens is empty. Records come from storage and may be partial,
 * so the writers pass gaps on and messageOf fills them at the end. giftOf stands apart: it builds
 * the message of a given membership, whose feeState follows from the duration alone.
 */
import type { Id } from '@contracts/common'
import type { CommunityInviteInfo, CommunitySummary, FeeDuration } from '@contracts/community'
import { longest } from '@contracts/lengths'
import type { SharedContents, SharedMessageType } from '@contracts/share'
import { readTimeOrSeconds, write, type Time } from '@/common/utils/calendar'
import { isNil, isOn, overflowText } from '@/common/utils'
import type { ShareKind, SharedRecords } from '../sharePop/kinds'

type Contents = SharedContents
/** As it was left in storage: any field may be missing. */
type Given<Kind extends ShareKind> = Partial<SharedRecords[Kind]>

/**
 * Undefined for a missing, null or empty list; messageOf makes that an empty text.
 */
const firstUrl = ({ resourceList }: { resourceList?: { url: string }[] }) => resourceList?.[0]?.url

/** The city, and the street right after it. */
const place = (address = '') => {
  // Parts are split at slashes and the third is skipped: 浙江省/杭州市/西湖区/龙井路 gives 杭州市龙井路. An address
  // that ends at the city gives the city alone.
  const parts = address.split('/')
  return `${parts[1] ?? ''}${parts[3] ?? ''}`
}

/**
 * A missing or zero time gives an empty text and never reaches the calendar.
 */
const moment = (time: Time, pattern: string) => (time ? write(readTimeOrSeconds(time), pattern) : '')

/**
 * Needs both ends: with one missing there is no range, not half of one.
 */
const days = (from: Time, to: Time) => (from && to ? [from, to].map((time) => moment(time, 'YYYY.MM.DD')).join('~') : '')

/**
 * Three outcomes: neither bound known is open to talk, just one known says nothing, and both make
 * a price or a range.
 */
const budget = ({ costMin, costMax }: { costMin?: unknown; costMax?: unknown }) => {
  if (isNil(costMin) && isNil(costMax)) return '预算待商议'
  if (isNil(costMin) || isNil(costMax)) return ''
  // Compared as text, since one bound may be a number and the other text: 50 and '50' make one
  // price, 50 and 80 a range.
  return String(costMin) === String(costMax) ? `预算 ￥ ${costMax}` : `预算 ￥ ${costMin} ~ ${costMax}`
}

/**
 * Serves posts and articles alike; dynamicType is what the reading card tells them apart by.
 */
const ofPost = (post: Given<'3'>) => {
  // Only a post of category dynamic is sent under its own type, and only as video or link. An
  // image post goes as dynamic, and an article stays an article even if its type is video.
  // targetExtra is added for links alone, so other messages lack the key altogether.
  const ownType = post.categoryName === 'dynamic' && (post.type === 'video' || post.type === 'link') ? post.type : ''
  return {
    cover: firstUrl(post),
    title: overflowText(post.content, longest.post),
    dynamicId: post.dynamicId,
    dynamicType: ownType || post.categoryName,
    ...(ownType === 'link' && { targetExtra: post.targetExtra }),
  }
}

/**
 * One writer for each message type; the field names are those that the chat reads, such as
 * nickName for nickname. The separate inviteCode argument is used by the party alone, while a
 * group-buy takes the code from its record. isSession goes through isOn first because the text '0'
 * is truthy and would otherwise be sent as if set.
 */
const writers = {
  'QVT:NewParty': (party: Given<'1'>, inviteCode: string) => ({
    partyIcon: firstUrl(party),
    partyTitle: party.subject,
    time: moment(party.partyStartTime, 'YYYY-MM-DD HH:mm'),
    loca: place(party.address),
    bright: party.brightPoints,
    partyType: party.partyType,
    partyId: party.partyId,
    sessionId: party.sessionId,
    isSession: isOn(party.multiSession) && party.multiSession,
    inviteCode,
  }),
  'QVT:User': ({ avatar, nickname, sex, age, userId }: Given<'2'>) => ({ avatar, nickName: nickname, sex, age, userId }),
  'QVT:Article': ofPost,
  'QVT:PartyWish': (talk: Given<'21'> & { costMin?: unknown; costMax?: unknown }) => ({
    avatar: talk.avatar,
    title: talk.subject,
    loca: place(talk.address),
    money: budget(talk),
    time: days(talk.startTime, talk.endTime),
    talkId: talk.talkId,
  }),
  'QVT:Promote': ({ posterUrl }: Given<'11'>) => ({ posterUrl }),
  'QVT:ZorviCard': ({ avatar, nickname, userId, cardId, price }: Given<'12'>) => ({
    avatar, nickName: nickname, userId, cardId, price,
  }),
  'QVT:Community': ({ avatar, name, describe, partyNum, partyJoinNum, memberNum, postNum, communityId }: Partial<CommunitySummary>) => ({
    avatar, name, describe: describe || '加入社群查看更多', partyNum, partyJoinNum, memberNum, postNum, communityId,
  }),
  'QVT:Site': ({ avatar, name, communityNum, partyNum, siteId }: Given<'41'>) => ({
    avatar, name, communityNum, partyNum, siteId,
  }),
  'QVT:PinTuan': ({ inviteCode, groupId }: Given<'51'> & { inviteCode?: string }) => ({ inviteCode, groupId }),
}

/** What a card opens: without it, the record was of another kind. */
const opens: Record<keyof typeof writers, string> = {
  'QVT:NewParty': 'partyId', 'QVT:User': 'userId', 'QVT:Article': 'dynamicId', 'QVT:PartyWish': 'talkId', 'QVT:Promote': 'posterUrl',
  'QVT:ZorviCard': 'cardId', 'QVT:Community': 'communityId', 'QVT:Site': 'siteId', 'QVT:PinTuan': 'groupId',
}

/**
 * Kind 21 has no entry: a chat room is recognised by its talkId in typeOf, so kind 21 without one
 * gives no message.
 */
const types: Partial<Record<string, keyof typeof writers>> = {
  '1': 'QVT:NewParty', '2': 'QVT:User', '3': 'QVT:Article', '11': 'QVT:Promote', '12': 'QVT:ZorviCard',
  '31': 'QVT:Community', '41': 'QVT:Site', '51': 'QVT:PinTuan',
}

/**
 * The id of a chat room outweighs the kind, except for 11, 12 and 31. A record with a talkId sent
 * as kind 3 becomes QVT:PartyWish, as kind 12 it stays a Zorvi card.
 */
const typeOf = (kind: string, record: object) => {
  // A chat room comes without its kind, and is known by its id.
  const isRoom = 'talkId' in record && record.talkId && !['11', '12', '31'].includes(kind)
  return isRoom ? 'QVT:PartyWish' : types[kind]
}

/**
 * The chat message that shares a record; nothing for what can't be sent. A community is sent by its summary.
 * `kind` is what the sending page was opened with.
 */
export const messageOf = (
  kind: string,
  record: object,
  inviteCode = '',
): { messageType: SharedMessageType; content: Record<string, unknown> } | undefined => {
  const messageType = typeOf(kind, record)
  if (!messageType) return undefined
  // The cast is needed because the writers take different records; a record of the wrong kind is
  // caught by the check that follows.
  const fields = (writers[messageType] as (record: object, inviteCode: string) => object)(record, inviteCode)
  // Looks at the written fields, not at the record: a post left in storage but sent as kind 1 has
  // no partyId and is dropped here.
  if (!Reflect.get(fields, opens[messageType])) return undefined
  // Every falsy value becomes an empty text, so false and 0 are lost as well as undefined. A count
  // of 0 arrives empty, and the reading card shows it as 0 again.
  return { messageType, content: Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, value || ''])) }
}

/** The message that brings a membership to the person whom it was given to. */
export const giftOf = (
  gift: CommunityInviteInfo,
  { recordId, targetUserId, feeDuration }: { recordId: Id; targetUserId: Id; feeDuration: FeeDuration },
): Contents['QVT:JiHuoCommunity'] => ({
  communityIcon: gift.avatar,
  communityName: gift.name,
  communityTime: gift.expireTime,
  communityDesc: gift.describe || '加入社群查看更多',
  communityPartyNum: gift.partyNum,
  communityJoinNum: gift.partyJoinNum,
  communityMemberNum: gift.memberNum,
  communityDynamicNum: gift.postNum,
  communityId: gift.communityId,
  feeState: feeDuration === 'free' ? '0' : '1',
  costType: feeDuration,
  money: gift.feeAmount,
  recordId,
  targetUserId,
  formState: gift.formState,
})
