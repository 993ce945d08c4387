import type { CommunitySummary } from '@contracts/community'
import type { DynamicInfo, ForwardType } from '@contracts/dynamic'
import type { TalkSummary } from '@contracts/message'
import type { PartySummary } from '@contracts/party'
import type { SiteSummary } from '@contracts/site'
import type { UserHomeInfo } from '@contracts/user'
import { addressCity, overflowText, transitionTimestamp } from '@/common/filters'
import { isOn, setUserAvatar } from '@/common/utils'
import { wordsOf } from '../dynamic/post'

/** How a forwarded object is laid out: a picture beside a title and lines. */
export interface Look {
  /** A small picture that names the kind. */
  mark: string
  picture?: string
  shape: 'wide' | 'square' | 'large' | 'round'
  isVideo?: boolean
  /** Lines before the title. */
  above?: string[]
  title: string
  lines: string[]
  price?: string
}

const firstPicture = ({ resourceList }: { resourceList?: { url: string }[] | null }) => resourceList?.[0]?.url

const post = (data: DynamicInfo): Look => {
  const title = overflowText(wordsOf(data.content), 20)
  const picture = firstPicture(data)
  return {
    mark: '/static/img/common/share_icon2.png',
    picture,
    shape: title ? 'square' : 'wide',
    isVideo: data.type === 'video',
    title,
    lines: [],
  }
}

const article = (data: DynamicInfo): Look => {
  const picture = firstPicture(data)
  const title = picture ? overflowText(data.title, 20) : ''
  return { mark: picture ? '/static/article1.png' : '', picture, shape: 'wide', title, lines: [] }
}

const party = (data: PartySummary): Look => ({
  mark: '/static/img/common/share_icon4.png',
  picture: firstPicture(data),
  shape: 'large',
  above: [data.startTime ? transitionTimestamp(data.startTime) : '', overflowText(data.brightPoints, 20)],
  title: overflowText(data.subject, 20),
  lines: [data.addressType === 'offline' ? addressCity(data.address) : data.website ? '线上' : ''],
})

const user = (data: UserHomeInfo): Look => ({
  mark: '/static/img/common/share_icon1.png',
  picture: setUserAvatar(data.avatar),
  shape: 'round',
  title: data.nickname,
  lines: [],
})

const fee = ({ feeState, feeDuration, price }: CommunitySummary) => {
  if (!isOn(feeState)) return undefined
  return feeDuration === 'forever' ? `永久免费仅需${price}元` : `最低${price}元每天`
}

const community = (data: CommunitySummary, isDraft: boolean): Look => {
  const figures = () => [
    `${data.partyNum}场活动  /  ${data.partyJoinNum}人次参与`,
    `${data.memberNum}成员  /  ${data.postNum}动态`,
  ]
  return {
    mark: '/static/shequn.png',
    picture: data.avatar,
    shape: 'round',
    title: data.name,
    price: isDraft ? undefined : fee(data),
    lines: [overflowText(data.describe, 22) || '加入社群查看更多', ...(isDraft ? [] : figures())],
  }
}

const talk = (data: TalkSummary): Look => {
  const days = [data.startTime, data.endTime].filter(Boolean).map((time) => transitionTimestamp(time, 'YYYY-MM-DD'))
  return {
    mark: '',
    picture: data.avatar,
    shape: 'round',
    title: data.subject,
    lines: [days.length === 2 ? days.join('~') : '', data.address ? addressCity(data.address, 100) : ''],
  }
}

const site = (data: SiteSummary): Look => ({
  mark: '',
  picture: data.avatar,
  shape: 'round',
  title: data.name,
  lines: ['邀请您关注站点', `${data.communityNum}社群  / ${data.partyNum}场活动`],
})

const looks = { 'dynamic': post, article, party, 'party-session': party, user, community, talk, site }

/** Kinds whose mark is a word and no picture. */
export const words: Partial<Record<ForwardType, string>> = { talk: '聊天室', site: '站点' }

/**
 * A record of any kind but a group-buy and a Zorvi card, which look like nothing else. While the forward is being written
 * a community shows no price and no figures: what is handed over there may not have them, or mean others.
 */
export const lookOf = (type: string, data: object, isDraft = false): Look | undefined =>
  Object.hasOwn(looks, type) ? (looks[type as keyof typeof looks] as (data: object, isDraft: boolean) => Look)(data, isDraft) : undefined
