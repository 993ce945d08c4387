import { money, numFormat, queryParams } from '@/common/utils'
import type { SharePosterContent } from '../sharePop/kinds'
import { at, avatar, bar, block, code, drawPoster, line, picture, type Items } from './draw'

const linkOf = ({ url, cardId, inviteCode }: SharePosterContent) => url + queryParams(cardId ? { cardId } : { inviteCode })

const white = (size: number) => ({ size, color: '#ffffff' })
const centred = (size: number, color = '#ffffff') => ({ size, color, isCentred: true })

const logo = (top: number) => picture(at(40, top), '/static/img/common/share_logo.png', 161, 69)

/** The viewer's invitation to the app. */
export const promotePoster = async (content: SharePosterContent) =>
  drawPoster('/static/img/common/share_promoteBg.png', 750, 1624, [
    logo(1476),
    line(at(250, 1479), '扫码注册VelmoraAPP', white(26), 245),
    line(at(250, 1515), '与Ta一起玩转Velmora', white(26), 245),
    line(at(590, 1391), content.nickname, centred(22), 200),
    code(at(520, 1425), linkOf(content), 140),
  ])

const gift = (cashPrice: SharePosterContent['cashPrice']): Items => [
  line(at(375, 1116), '赠送您一张Zorvi卡', centred(40)),
  bar(at(202, 1168), 345, 3, ['#FFFFFF']),
  Boolean(cashPrice) && bar(at(237, 1191), 276, 81, ['#A11700', '#F47400'], 41),
  Boolean(cashPrice) && line(at(375, 1214), `价值${cashPrice}元`, centred(36), 250),
  line(at(375, 1307), '邀请您激活首批“Zorvi会员”资格', centred(32, '#C4C4C4')),
]

const offer = (price: string): Items => [
  line(at(375, 1116), '邀请您激活首批“Zorvi会员”资格', centred(32, '#C4C4C4')),
  line(at(375, 1229), `${numFormat(price)}元`, centred(price.length <= 6 ? 100 : 80), 670),
]

/** One of the viewer's cards, for nothing or at a price. */
export const zorviCardPoster = async (content: SharePosterContent) => {
  const { avatar: face, nickname, price, cashPrice } = content
  const isFree = money(price).lte(0)
  return drawPoster('/static/img/common/share_promote_zvk.png', 750, 1624, [
    avatar(at(305, 850), face, 140, 4),
    line(at(375, 1030), nickname, centred(40), 650),
    ...(isFree ? gift(cashPrice) : offer(String(price))),
    logo(1439),
    line(at(240, 1442), '扫码注册VelmoraAPP', white(26)),
    block(at(240, 1476), `搜索"${nickname}"找我`, { ...white(20), width: 290, lines: 2 }),
    code(at(550, 1410), linkOf(content), 160),
    line(at(50, 1545), `当   Velmora   ${isFree ? '会   员' : '局   主'}  ·  边   玩   边   赚   钱`, white(24)),
  ])
}
