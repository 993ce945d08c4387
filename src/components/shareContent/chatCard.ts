import { now } from '@/common/clock'
import { overflowText } from '@/common/filters'
import { setUserAvatar } from '@/common/utils'
import { table } from '@/runtime/table'
import { readLink, wordsOf, type OutsideLink } from '../dynamic/post'

/** The content of a chat message: others wrote it, so any field can be missing or anything. */
export type Content = Readonly<Record<string, unknown>>

export const textOf = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? String(value) : '')

/** An id that goes into an address: it may hold marks that would add to that. */
export const idOf = (content: Content, name: string) => encodeURIComponent(textOf(content[name]))

/** How a shared object stands in a chat: a wide picture above its words, or a round one beside them. */
export interface ChatCard {
  /** A small picture, or a word, that names the kind. */
  mark?: string
  word?: string
  cover?: string
  isVideo?: boolean
  avatar?: string
  /** Above and below the title. */
  above?: string[]
  title: string
  below?: string[]
  /** Whose sex and age stand below the title. */
  userId?: string
  link?: OutsideLink
  /** What a tap does, in words. */
  action?: string
}

const fees = table<string>({ week: '周费', month: '月费', quarter: '季费', year: '年费', forever: '永久套餐' })

const hour = 3_600_000

/** How long a gift can still be taken up. Nothing while its state isn't known. */
const giftState = (state: unknown, deadline: unknown, now: number) => {
  if (state === undefined || state === '') return ''
  if (Number(state) === 1) return '已激活'
  return Number(state) === -1 ? '已过期' : `${Math.max(0, Math.floor((Number(deadline) - now) / hour))}小时`
}

const fineParty = (read: (name: string) => string) => ({
  above: [read('time'), read('bright')],
  title: overflowText(read('partyTitle'), 20),
  below: [read('loca')],
})

const quickParty = (read: (name: string) => string) => ({ above: [read('time')], title: read('partyTitle') })

/** The card of a message's content, recognised by the fields that it has; a group-buy has one of its own. */
export const cardOf = (content: Content, gift: { state?: unknown; now: number } = { now: now() }): ChatCard | undefined => {
  const read = (name: string) => textOf(content[name])
  const counts = (partyNum: string, joinNum: string, memberNum: string, postNum: string) => [
    `${read(partyNum) || 0}场活动 / ${read(joinNum) || 0}人次参与`,
    `${read(memberNum) || 0}成员 / ${read(postNum) || 0}动态`,
  ]

  const partyType = read('partyType')
  if (read('partyId') && (partyType === 'good' || partyType === 'fast')) {
    return {
      mark: '/static/img/common/share_icon4.png',
      cover: read('partyIcon'),
      ...(partyType === 'good' ? fineParty : quickParty)(read),
      action: '邀请您参加好局',
    }
  }
  if (read('nickName')) {
    return {
      mark: '/static/img/common/share_icon1.png',
      avatar: setUserAvatar(read('avatar')),
      title: read('nickName'),
      userId: read('userId'),
    }
  }
  if (read('talkId')) {
    return {
      word: '聊天室',
      avatar: setUserAvatar(read('avatar')),
      title: overflowText(read('title'), 20),
      below: [read('time')],
    }
  }
  if (read('dynamicId')) {
    const isArticle = read('dynamicType') === 'article'
    return {
      mark: `/static/img/common/share_icon${isArticle ? 3 : 2}.png`,
      cover: read('cover'),
      isVideo: read('dynamicType') === 'video',
      title: overflowText(wordsOf(read('title')), 20),
      link: read('dynamicType') === 'link' ? readLink(read('targetExtra')) : undefined,
      action: isArticle ? '点击查看文章' : '点击查看动态',
    }
  }
  if (read('memberNum')) {
    return {
      mark: '/static/shequn.png',
      avatar: setUserAvatar(read('avatar')),
      title: read('name'),
      below: [
        overflowText(read('describe'), 22) || '这里什么都没有~',
        ...counts('partyNum', 'partyJoinNum', 'memberNum', 'postNum'),
      ],
    }
  }
  if (read('communityIcon')) {
    const isFree = read('money') === '0.00'
    const worth = `赠送您${fees[read('costType')] ?? ''}·价值￥${read('money')}`
    return {
      mark: '/static/shequn.png',
      avatar: read('communityIcon'),
      title: read('communityName'),
      below: [
        '邀请您加入社群',
        ...(isFree ? [] : [worth, `激活倒计时：${giftState(gift.state, content.communityTime, gift.now)}`]),
        overflowText(read('communityDesc'), 22),
        ...counts('communityPartyNum', 'communityJoinNum', 'communityMemberNum', 'communityDynamicNum'),
      ],
    }
  }
  if (read('siteId')) {
    return {
      word: '站点',
      avatar: setUserAvatar(read('avatar')),
      above: ['邀请您关注站点'],
      title: read('name'),
      below: [`${read('communityNum') || 0}社群  / ${read('partyNum') || 0}场活动`],
    }
  }
  return undefined
}
