import { randomBytes } from 'node:crypto'
import { userApi } from '@/api/userApi'
import { param } from '../config/config'
import type { Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { findUser } from '../user/user'
import { cents, paged, text, whole, yuan } from '../values'
import { move } from '../wallet/assets'

/** A group of cards; each lets one person become a Zorvi member, at the price its holder asks. */
export interface Card {
  cardId: string
  userId: string
  price: number
  remainQuantity: number
}

export const findCard = ({ db }: Core, cardId: string) =>
  db.one<Card>('select * from zorviCard where cardId = ?', cardId) ?? missing('Zorvi卡')

/** Whoever knows a card's id may use it, so it can't be guessed as other ids can. */
const newCardId = () => String(2n ** 62n + (randomBytes(8).readBigUInt64BE() >> 2n) | 1n)

export const giveCards = (core: Core, userId: string, remainQuantity: number, price = 0) =>
  core.db.insert('zorviCard', { cardId: newCardId(), userId, price, remainQuantity })

/** How many cards one purchase can bring. */
export const quantityOf = (value: unknown, complaint: string) => {
  const quantity = whole(value)
  if (quantity > 9999) refuse('一次最多9999张')
  return quantity >= 1 ? quantity : refuse(complaint)
}

/** Cards to pass on cost less than membership itself: whoever isn't a member could use their own. */
export const refuseStranger = ({ db }: Core, userId: string) => {
  if (!findUser(db, userId)?.zorviMember) refuse('激活Zorvi会员后才可购买Zorvi卡')
}

const shown = ({ cardId, price, remainQuantity }: Card) => ({ cardId, price: yuan(price), remainQuantity })

/** What holders do with their cards. */
export const cards: Family = (core) => {
  const { api, db } = core
  db.schema(`create table if not exists zorviCard (
    cardId text primary key, userId text, price integer, remainQuantity integer
  )`)

  const ownCard = (userId: string, cardId: unknown) => {
    const card = findCard(core, text(cardId))
    return card.userId === userId ? card : missing('Zorvi卡')
  }

  api.on(userApi.getPromoteZorviCardInfo, { open: true }, ({ params }) => {
    const card = findCard(core, params.id)
    const { userId, nickname, avatar, inviteCode } = findUser(db, card.userId) ?? missing('用户')
    return { ...shown(card), userId, nickname, avatar, inviteCode }
  })

  api.on(userApi.getZorviCardList, ({ userId, body }) =>
    paged(body, db.all<Card>('select * from zorviCard where userId = ? order by rowid desc', userId), shown))

  api.on(userApi.setZorviCardUpdate, ({ userId, body }) => {
    const { cardId } = ownCard(userId, body.cardId)
    const price = cents(body.price)
    if (price > 9_999_999) refuse('金额不可大于99999.99元')
    db.run('update zorviCard set price = ? where cardId = ?', price, cardId)
  })

  /** Links name a group for good: it keeps its id and the rest, and what is split off gets a new one. */
  api.on(userApi.setZorviCardSplit, ({ userId, body }) => {
    const { cardId, price, remainQuantity } = ownCard(userId, body.cardId)
    const count = whole(body.splitQuantity)
    if (count < 1) refuse('请填写您要拆分的张数')
    if (count > remainQuantity) refuse('输入张数超过现有张数')
    if (count === remainQuantity) return
    db.run('update zorviCard set remainQuantity = remainQuantity - ? where cardId = ?', count, cardId)
    giveCards(core, userId, count, price)
  })

  api.on(userApi.setZorviCardDelete, ({ userId, body }) => {
    if (!db.one('select 1 from zorviCard where cardId = ?', text(body.id))) return
    const { cardId, remainQuantity } = ownCard(userId, body.id)
    if (remainQuantity) refuse('还有剩余的Zorvi卡,不能删除')
    db.run('delete from zorviCard where cardId = ?', cardId)
  })

  /** `pelboAmount` is the price of one card that the person has seen. */
  api.on(userApi.setPelboCardBuy, ({ userId, body }) => {
    refuseStranger(core, userId)
    const quantity = quantityOf(body.quantity, '请填写兑换张数')
    const price = cents(param('promote.zorvi.card.share.pelbo.price'))
    if (cents(body.pelboAmount) !== price) refuse('价格已更新')
    move(core, userId, { assetType: 'pelbo', amount: -price * quantity, comment: '兑换Zorvi卡' })
    giveCards(core, userId, quantity)
  })
}
