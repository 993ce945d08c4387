/*
 * Works out, for a record and the circumstances of sharing it, what each channel needs: a link for
 * browsers, a card for WeChat and QQ, and query fields for the pages that send to contacts or
 * write a post. A table holds these functions by kind code, and the exported functions look a kind
 * up there. They add two exceptions on the way: a community or site with its own address is copied
 * by that address, and a record that carries a card may be posted as the card. Nothing is kept
 * between calls, so the caller hands over a filled `Sharing` each time.
 */
import type { ConfigParams } from '@contracts/config'
import type { DynamicInfo } from '@contracts/dynamic'
import type { UserInfo } from '@contracts/user'
import { defaultAvatar, isOn, overflowText } from '@/common/utils'
import type { ShareLinkInfo } from '@/store/share'
import { showDocument } from '../media/document'
import type { ShareKind, SharedRecords } from './kinds'

/** Who shares, from where. */
export interface Sharing {
  params: ConfigParams
  viewer: Partial<UserInfo>
  /** The name in which it is shared: that of its author, as the community knows them. */
  author: string
  /** The community in whose list the record stands. */
  communityId: string
  /**
   * Handed on unchanged to the page that writes a post. Kind '3' ignores it and sends 0.
   */
  isCommunity: number | string
}

/**
 * Loose on purpose of the mix: ids, numbers and undefined values may all stand in it.
 */
type Query = Record<string, unknown>

/**
 * `Shared` is the record type of one kind, so an entry can only take fields that its own record
 * has. A kind without `post` gives an empty query in `postQuery`.
 */
interface Rules<Shared> {
  /** Opens the record in any browser. */
  link: (record: Shared, sharing: Sharing) => string
  /** What WeChat and QQ show. */
  card: (record: Shared, sharing: Sharing) => Omit<ShareLinkInfo, 'link'>
  /** What the page learns that sends to contacts, and the one that writes a post. */
  message: (record: Shared, sharing: Sharing) => Query
  post?: (record: Shared, sharing: Sharing) => Query
}

/**
 * Used with `||`, so an empty avatar is replaced as well as a missing one.
 */
const sharedAvatar = '/static/img/default/avatar.png'

/** What an article begins with. */
const beginning = (content: string) => {
  // Blocks without text, or with blanks only, are passed over, so the summary starts with real
  // words. `find` doesn't narrow the type of its result, hence the second `'text' in` below. Where
  // no block fits, the empty text lets the caller's `||` take over.
  const first = showDocument(content).find((block) => 'text' in block && block.text.trim())
  return first && 'text' in first ? overflowText(first.text.trim(), 37) : ''
}

/**
 * The two fallbacks name different people: the title names `author`, the summary names the viewer.
 */
const shareArticle = ({ title, content }: DynamicInfo, { author, viewer }: Sharing) => ({
  title: overflowText(title, 20) || `来自Velmora@${overflowText(author, 20)}分享的文章`,
  summary: beginning(content) || `来自@${viewer.nickname}的分享文章`,
})

/**
 * Serves each record whose category isn't 'article', forwards of articles included.
 */
const sharePost = ({ type, targetType, content, nickname }: DynamicInfo, { author }: Sharing) => {
  // Such a forward is titled by its `content`, and without any by the record's own `nickname`;
  // everything else is titled by `author`.
  const isArticle = type === 'forward' && targetType === 'article'
  const title = isArticle
    ? overflowText(content, 20) || `来自Velmora@${overflowText(nickname, 20)}分享的文章`
    : `来自Velmora@${overflowText(author, 20)}`
  return { title, summary: '分享动态' }
}

/**
 * Names the viewer, not `author`: the invitation comes from whoever sends it.
 */
const invitation = ({ viewer }: Sharing) => `来自${overflowText(viewer.nickname, 20)}的邀请`

/**
 * The mapped type asks for one entry per `ShareKind` and ties it to that kind's record, so a new
 * kind doesn't compile until its rules stand here.
 */
const rules: { [Kind in ShareKind]: Rules<SharedRecords[Kind]> } = {
  '1': {
    // `&inviteCode=` follows the id directly, so the configured address must already have opened
    // its query, as in `?id=`. `??` keeps the word "undefined" out of the link when the viewer has
    // no code.
    link: ({ partyId }, { params, viewer }) =>
      `${params['party.homepage.h5.url']}${partyId}&inviteCode=${viewer.inviteCode ?? ''}`,
    card: ({ partyId, subject, brightPoints, resourceList }) => ({
      title: subject,
      summary: brightPoints || '不开心?来Velmora!',
      image: resourceList?.[0]?.url ?? '',
      id: partyId,
      type: 'party',
    }),
    message: ({ partyId }, { viewer }) => ({ partyId, type: 1, inviteCode: viewer.inviteCode }),
    // The same id goes out under two names: as `partyId` with type 5 when `multiSession` is on,
    // otherwise as `sessionId` with type 1. Name and type change together.
    post: ({ partyId, multiSession }, { isCommunity }) =>
      isOn(multiSession) ? { partyId, type: 5, isCommunity } : { sessionId: partyId, type: 1, isCommunity },
  },
  '2': {
    // Joined as it is, so the configured address must end exactly where the id belongs: `x?id=`
    // and 7 make `x?id=7`. Kinds '3', '21', '31', '41' and '51' depend on this too.
    link: ({ userId }, { params }) => params['user.homepage.h5.url'] + userId,
    card: ({ userId, nickname, avatar }) => ({
      title: `${nickname}在Velmora的个人主页`,
      summary: '快来看看',
      image: avatar,
      id: userId,
      type: 'userHome',
    }),
    message: ({ userId }) => ({ userId, type: 2 }),
    post: ({ userId }, { isCommunity }) => ({ userId, type: 2, isCommunity }),
  },
  '3': {
    link: ({ dynamicId }, { params }) => params['dynamic.homepage.h5.url'] + dynamicId,
    // The category picks the function first, then both get the same arguments. Only title and
    // summary come from it.
    card: (dataInfo, sharing) => ({
      ...(dataInfo.categoryName === 'article' ? shareArticle : sharePost)(dataInfo, sharing),
      image: dataInfo.resourceList?.[0]?.url ?? defaultAvatar,
      id: dataInfo.dynamicId,
      type: 'dynamic',
    }),
    message: ({ dynamicId }) => ({ dynamicId, type: 3 }),
    post: ({ dynamicId }) => ({ dynamicId, type: 3, isCommunity: 0 }),
  },
  '11': {
    // The code is the record's, not the viewer's as in kind '1'. The `?` is added here, so the
    // configured address must not bring a query of its own.
    link: ({ inviteCode }, { params }) => `${params['promote.user.url']}?inviteCode=${inviteCode}`,
    card: ({ avatar }, sharing) => ({
      title: invitation(sharing),
      summary: '发现个新工具，特别好！',
      image: avatar || sharedAvatar,
      id: '',
      type: 'promote',
    }),
    message: () => ({ type: 11 }),
  },
  '12': {
    link: ({ cardId }, { params }) => `${params['promote.zorvi.card.url']}?cardId=${cardId}`,
    // The default keeps `id` a text when the record has no card.
    card: ({ cardId = '', avatar }, sharing) => ({
      title: invitation(sharing),
      summary: '发现个新工具，能边玩边交友边赚钱，给你一张内部激活卡。',
      image: avatar || sharedAvatar,
      id: cardId,
      type: 'zorviCard',
    }),
    message: ({ cardId }) => ({ cardId, type: 12 }),
    // Also reached through `postQuery` for records of other kinds that carry a card.
    post: ({ cardId }, { isCommunity }) => ({ cardId, categoryName: 'zorvi-card', type: 12, isCommunity }),
  },
  '21': {
    link: ({ talkId }, { params }) => params['talk.group.homepage.h5.url'] + talkId,
    card: ({ talkId, avatar }, { author }) => ({
      title: `邀请你加入${overflowText(author, 14)}聊天室`,
      summary: '',
      image: avatar || '/static/favicon.png',
      id: talkId,
      type: 'party_Wish',
    }),
    // The contacts' page knows a chat room by its record.
    message: () => ({}),
    post: ({ talkId }, { isCommunity }) => ({ talkId, type: 21, isCommunity }),
  },
  '31': {
    // The community in whose list the record stands goes first; the record's own id serves when
    // that one is empty.
    link: (dataInfo, { params, communityId }) => params['community.homepage.h5.url'] + (communityId || dataInfo.communityId),
    card: ({ communityId, name, describe, avatar }, { author }) => ({
      title: `${author}邀请你加入${name}`,
      summary: overflowText(describe, 35) || '加入社群查看更多',
      image: avatar || sharedAvatar,
      id: communityId,
      type: 'community',
    }),
    message: ({ communityId }) => ({ communityId, type: 31 }),
    post: (_, { communityId, isCommunity }) => ({ communityId, type: 31, isCommunity }),
  },
  '41': {
    link: ({ siteId }, { params }) => params['site.homepage.h5.url'] + siteId,
    // A site shared without an author is signed by the viewer.
    card: ({ siteId, name, avatar }, { author, viewer }) => ({
      title: name,
      summary: `来自${author || viewer.nickname}的分享`,
      image: avatar || sharedAvatar,
      id: siteId,
      type: 'site',
    }),
    // So the contacts' page shows people only.
    message: ({ siteId }) => ({ communityId: siteId, type: 41 }),
    post: ({ siteId }, { isCommunity }) => ({ siteId, type: 41, isCommunity }),
  },
  '51': {
    link: ({ groupId }, { params }) => params['party.group.homepage.h5.url'] + groupId,
    // The picture is the viewer's, not one of the record.
    card: ({ groupId, subject }, { viewer }) => ({
      title: `[仅剩一个名额]快来跟我一起参加${subject}啦`,
      summary: `来自${viewer.nickname}的分享`,
      image: viewer.avatar ?? '',
      id: groupId,
      type: 'pintuan',
    }),
    message: ({ groupId }) => ({ groupId, type: 51 }),
    post: ({ groupId }, { isCommunity }) => ({ groupId, type: 51, isCommunity }),
  },
}

/** How a record of any kind is shared. */
export const rulesOf = (type: ShareKind) => rules[type] as Rules<object>

/** A community or a site can have an address of its own to be known by. */
export const copiedLink = (type: ShareKind, record: object & { website?: string }, sharing: Sharing) =>
  ((type === '31' || type === '41') && record.website) || rulesOf(type).link(record, sharing)

/** What is told to the page that writes a post. Whatever carries a card is forwarded as that card. */
export const postQuery = (type: ShareKind, record: object & { cardId?: string }, sharing: Sharing) => {
  // Kinds '1', '2' and '3' are posted as themselves even with a card. A record of kind '41' with
  // `cardId` 'c5' goes by the rules of '12' instead and sends 'c5' with type 12, without its
  // `siteId`.
  const isCard = !['1', '2', '3'].includes(type) && record.cardId
  return rulesOf(isCard ? '12' : type).post?.(record, sharing) ?? {}
}
