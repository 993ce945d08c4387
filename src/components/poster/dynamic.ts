import type { DynamicInfo } from '@contracts/dynamic'
import { communityApi } from '@/api/communityApi'
import { getMomentDate, isOn, overflowText } from '@/common/utils'
import { getConfigParams } from '@/store/state'
import { readForwarded } from '../dynamic/forwarded'
import { readLink, wordsOf } from '../dynamic/post'
import { cards, linkCard, zorviCard } from './cards'
import { at, avatar, bar, below, block, code, column, drawPoster, group, line, picture, widthOf, type Item, type Items } from './draw'
import { roomOf, sizing } from './sizes'

const media = ({ type, categoryName, resourceList }: DynamicInfo): Item | undefined => {
  const [first] = resourceList ?? []
  if (!first) return undefined
  if (type === 'video') {
    return group(below(0, 52), 646, [
      picture(at(0, 0), first.url, 646, 646, { radius: 20 }),
      picture(at(273, 273), '/static/video.png', 100, 100),
    ])
  }
  const { width, height } = categoryName === 'article' ? { width: 610, height: 400 } : roomOf(first.scaling)
  return picture(below(0, (750 - width) / 2), first.url, width, height, { radius: 20 })
}

const cardOf = async (post: DynamicInfo) => {
  const link = readLink(post.targetExtra)
  if (link) return linkCard(link)
  if (post.type !== 'forward') return undefined
  if (post.targetType === 'zorvi-card') return zorviCard
  if (!Object.hasOwn(cards, post.targetType)) return undefined
  const forwarded = await readForwarded(post)
  if (!forwarded) throw new Error('what the post forwards is gone')
  return (cards[post.targetType as keyof typeof cards] as (record: object) => Item)(forwarded)
}

/** How the post's community knows its author, and the community's own name. */
const inCommunity = async ({ communityId, userId }: DynamicInfo) => {
  if (!communityId) return undefined
  const [alias, summary] = await Promise.all([
    communityApi.getAvatar(`${userId}/${communityId}`),
    communityApi.getCommunityForwardInfo(communityId),
  ])
  return { nickname: isOn(alias.existsCard) ? alias.nickname : '', name: overflowText(summary?.name, 10) }
}

const pill = (name: string): { left: number; items: Items } => {
  const type = { size: 22, color: '#4D48AB' }
  const width = widthOf(name, type) + 72
  const left = 700 - width
  const items = [
    bar(at(left, 130), width, 40, ['#f4f4ff', '#ffffff'], 20),
    picture(at(left + 16, 136), '/static/img/community/icon1.png', 28, 28),
    line(at(left + 52, 139), name, type),
  ]
  return { left, items }
}

export const dynamicPoster = async (post: DynamicInfo) => {
  const [params, community, card] = await Promise.all([getConfigParams(), inCommunity(post), cardOf(post)])
  const words = post.title || wordsOf(post.content)
  const home = community?.name ? pill(community.name) : undefined
  const shown = media(post)

  return drawPoster('/static/img/common/dynamic.png', 750, 1303, [
    avatar(at(60, 90), post.avatar, 80, 2),
    line(at(160, 94), community?.nickname || post.nickname, { size: 32, color: '#ffffff' }, (home?.left ?? 720) - 180),
    line(at(160, 139), getMomentDate(post.createTime, 'MM-DD HH:mm'), { size: 26, color: '#ffffff' }),
    ...(home?.items ?? []),
    column(at(0, 198), 750, 862, [
      shown,
      Boolean(words) && block(below(shown ? 24 : 0, 86), words, { ...sizing(post.type, words.length), width: 577, color: '#353535' }),
      card,
    ], true),
    block(at(470, 1129), '长按扫码查看详情', { size: 24, color: '#565656', width: 100, isCentred: true }),
    code(at(550, 1099), params['dynamic.homepage.h5.url'] + post.dynamicId, 140),
  ])
}
