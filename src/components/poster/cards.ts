/*
 * Builds the cards as items for draw.ts; nothing is loaded or painted until a poster does so. Each
 * kind's function picks texts and pictures from its record and places them with `at` on a ground
 * 671 units wide, and `card` wraps them in a group that shrinks everything to 610. The `cards`
 * table leads from a kind to its function, with articles sharing one with other posts. Positions
 * are therefore in the unscaled units of the ground, not those of the poster.
 */
import type { CommunitySummary } from '@contracts/community'
import type { DynamicInfo } from '@contracts/dynamic'
import type { TalkSummary } from '@contracts/message'
import type { PartySummary } from '@contracts/party'
import type { UserHomeInfo } from '@contracts/user'
import { addressCity, getMomentDate, overflowText } from '@/common/utils'
import { table } from '@/runtime/table'
import { readLink, wordsOf, type OutsideLink } from '../dynamic/post'
import { at, avatar, bar, below, block, group, line, picture, type Items } from './draw'

// What a post shows of something else, as a card below its own words.

const width = 671
/** As wide as an article's picture. */
const shownWidth = 610
const dark = '#333333'
const grey = '#9F9F9F'

/**
 * The ground comes first among the items, so the others are painted over it. The scale is 610 /
 * 671, about 0.91, so a card of height 240 takes about 218 on the poster, and its left edge lies
 * at (750 - 610) / 2 = 70.
 */
const card = (ground: string, height: number, items: Items) =>
  group(
    below(36, (750 - shownWidth) / 2),
    height,
    [picture(at(0, 0), `/static/img/common/${ground}.png`, width, height), ...items],
    shownWidth / width,
  )

const plain = (items: Items) => card('party_forward_Bg', 240, items)

/**
 * By default it sits in the upper right corner, ending at 550 + 100 = 650 of 671.
 */
const tag = (number: number, left = 550, top = 20) =>
  picture(at(left, top), `/static/img/common/share_icon${number}.png`, 100, 35)

export const linkCard = ({ icon, linkTitle }: OutsideLink) =>
  card('dynamic_forward_Bg', 129, [
    avatar(at(20, 25), icon, 80),
    line(at(120, 51), overflowText(linkTitle, 15), { size: 28, color: dark }, 510),
  ])

/**
 * `isArticle` chooses only the text and the tag. The layout follows from the record, and the order
 * of the cases matters: a readable link wins over a cover, and the cases after the one without a
 * cover rely on having one.
 */
const postCard = (post: DynamicInfo, isArticle: boolean) => {
  const words = overflowText(isArticle ? post.title : wordsOf(post.content), 30)
  const mark = tag(isArticle ? 3 : 2)
  const cover = post.resourceList?.[0]?.url
  // When readLink gives nothing, the post goes on to the layouts below like any other.
  const link = post.type === 'link' && readLink(post.targetExtra)
  if (link) {
    return plain([
      line(at(30, 26), words, { size: 28, color: dark, isBold: true }, 490),
      bar(at(30, 84), 611, 126, ['#ffffff'], 20),
      avatar(at(50, 107), link.icon, 80),
      line(at(150, 135), overflowText(link.linkTitle, 20), { size: 24, color: dark }, 470),
      mark,
    ])
  }
  if (!cover) return plain([block(at(40, 80), words, { size: 32, color: dark, width: 590, lineHeight: 46, lines: 3 }), mark])
  if (post.categoryName === 'article') {
    return plain([
      picture(at(40, 38), cover, 280, 164, { radius: 20 }),
      block(at(350, 75), words, { size: 26, color: dark, isBold: true, width: 290, lineHeight: 38, lines: 3 }),
      mark,
    ])
  }
  // The play mark is centred on the cover: 40 + (110 - 50) / 2 = 70 across and 65 + 30 = 95 down.
  // For other types the entry is false, which the group leaves out.
  return plain([
    picture(at(40, 65), cover, 110, 110, { radius: 20 }),
    post.type === 'video' && picture(at(70, 95), '/static/video.png', 50, 50),
    block(at(180, 80), words, { size: 24, color: dark, width: 430, lineHeight: 36, lines: 3 }),
    mark,
  ])
}

const partyCard = ({ resourceList, startTime, brightPoints, subject, address }: PartySummary) => {
  const cover = resourceList?.[0]?.url
  // The cover spans 30 to 140, so the texts start at 160 beside it. Without one the picture paints
  // nothing and they move to 40.
  const left = cover ? 160 : 40
  // If this comes out empty, the subject moves up from 126 to 105 to narrow the gap.
  const words = overflowText(brightPoints, 12)
  return plain([
    picture(at(30, 65), cover, 110, 110, { radius: 20 }),
    line(at(left, 50), startTime ? getMomentDate(startTime, 'YYYY-MM-DD HH:mm') : '', { size: 24, color: '#4E49AB' }),
    line(at(left, 88), words, { size: 24, color: grey }, 480),
    line(at(left, words ? 126 : 105), overflowText(subject, 12), { size: 28, color: dark, isBold: true }, 480),
    line(at(left, 170), address ? addressCity(address) : '线上', { size: 24, color: grey }, 480),
    tag(4),
  ])
}

/**
 * The label is centred on its bar: 55 + 100 / 2 = 105 across, and 180 + (38 - 22) / 2 = 188 down.
 */
const talkCard = (talk: TalkSummary) =>
  card('talk_forward_Bg', 240, [
    avatar(at(50, 45), talk.avatar, 110),
    block(at(180, 66), overflowText(talk.subject, 30), { size: 26, color: '#ffffff', width: 450, lineHeight: 38, lines: 2 }),
    bar(at(55, 180), 100, 38, ['#ffffff'], 19),
    line(at(105, 188), '聊天室', { size: 22, color: '#4a3899', isCentred: true }),
  ])

const sexIcons = table<string>({ female: '/static/sex_2.png', male: '/static/sex_3.png' })

/**
 * A sex that isn't in sexIcons gets the sex_1 picture. Boolean turns a missing age or an age of 0
 * into false, since a bare 0 is no valid entry of Items.
 */
const userCard = (user: UserHomeInfo) =>
  plain([
    avatar(at(40, 60), user.avatar, 110),
    line(at(170, 56), overflowText(user.nickname, 30), { size: 30, color: dark }, 470),
    picture(at(170, 104), sexIcons[user.sex] ?? '/static/sex_1.png', 30, 30),
    Boolean(user.age) && line(at(210, 107), `${user.age}岁`, { size: 24, color: dark }),
    bar(at(170, 150), 400, 3, ['#AFB0FF']),
    tag(1, 170, 174),
  ])

/**
 * The fallback for the description uses ||, so an empty text is replaced as well as a missing one.
 */
const communityCard = (community: CommunitySummary) =>
  plain([
    avatar(at(40, 65), community.avatar, 110),
    line(at(180, 50), overflowText(community.name, 12), { size: 32, color: dark, isBold: true }, 360),
    line(at(180, 98), overflowText(community.describe, 25) || '加入社群查看更多', { size: 24, color: '#2B2B2A' }, 460),
    line(at(180, 140), `${community.partyNum} 场活动  /  ${community.partyJoinNum} 人次参与`, { size: 22, color: '#666666' }, 460),
    line(at(180, 176), `${community.memberNum} 成员  /  ${community.postNum} 帖子`, { size: 22, color: '#666666' }, 460),
    tag(5),
  ])

/** The card of each kind that can be forwarded; what isn't here has none. */
export const cards = {
  'dynamic': (post: DynamicInfo) => postCard(post, false),
  'article': (post: DynamicInfo) => postCard(post, true),
  'user': userCard,
  'party': partyCard,
  'party-session': partyCard,
  'talk': talkCard,
  'community': communityCard,
}

/**
 * Placed without `card`, so its size is already in poster units: 610 wide from 70, like the scaled
 * cards.
 */
export const zorviCard = picture(below(36, 70), '/static/img/common/zorviCard-3.png', 610, 219)
