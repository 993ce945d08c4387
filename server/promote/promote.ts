/*
 * Sells membership and cards, and lets a card turn its user into a member. The routes check what
 * can be refused early and hand a price to a sale; the callbacks given to sale then do the work,
 * through activate, giveCards or useCard. Membership and card stock are checked again in those
 * callbacks, because both may have changed since the route looked.
 */
import { userApi } from '@/api/userApi'
import { param } from '../config/config'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'
import { sale } from '../wallet/sale'
import { findUser } from '../user/user'
import { cents, text } from '../values'
import { people } from '../user/people'
import { findCard, giveCards, quantityOf, refuseStranger } from './cards'
import { earn, teamFigures } from './team'

const refuseMember = ({ db }: Core, userId: string) => {
  if (findUser(db, userId)?.zorviMember) refuse('您已激活')
}

/**
 * Refusing members first keeps the cards that come with membership from being given twice.
 */
export const activate = (core: Core, userId: string) => {
  refuseMember(core, userId)
  core.db.run('update user set zorviMember = 1 where userId = ?', userId)
  giveCards(core, userId, Number(param('promote.user.award.zorvi.card')))
}

/** The holder gets what was paid, whatever the card costs by now. */
const useCard = (core: Core, userId: string, cardId: string, paid: number) => {
  const { userId: holder } = findCard(core, cardId)
  // The condition is part of the update, so the stock can't fall below 0; when no row changes, the
  // last card is gone.
  const isLeft = core.db.run(
    'update zorviCard set remainQuantity = remainQuantity - 1 where cardId = ? and remainQuantity > 0', cardId)
  if (!isLeft) refuse('没有多余的Zorvi卡啦')
  activate(core, userId)
  // A free card brings its holder no earnings entry.
  if (paid) earn(core, holder, { amount: paid, comment: 'Zorvi卡收益', refId: cardId })
}

const sellActivation = sale('zorvi-active', '激活Zorvi会员', activate)
const sellCards = sale('zorvi-cards', '购买Zorvi卡', (core, userId, { quantity }) => {
  giveCards(core, userId, Number(quantity))
})
/**
 * Passes on the amount paid, since the holder may have set another price in the meantime.
 */
const sellCardActivation = sale('zorvi-card-active', '激活Zorvi卡', (core, userId, { cardId }, paid) => {
  useCard(core, userId, String(cardId), paid)
}, { isForMoney: true })

/** As much of membership and cards as paying for them needs. */
export const promote: Family = (core) => {
  const { api, db } = core

  api.on(userApi.getPromoteMasterInfo, ({ userId }) => ({
    juzhuActive: findUser(db, userId)?.zorviMember ?? 0,
    ...teamFigures(core, userId),
    remainQuantity: db.one<{ n: number }>(
      'select coalesce(sum(remainQuantity), 0) n from zorviCard where userId = ?', userId)!.n,
  }))

  api.on(userApi.setZorviActive, (context) => {
    refuseMember(core, context.userId)
    return sellActivation(core, context, cents(param('promote.zorvi.card.active.cash.price')))
  })

  api.on(userApi.setZorviCardBuy, (context) => {
    refuseStranger(core, context.userId)
    const quantity = quantityOf(context.body.quantity, '请填写申购张数')
    // The price is in cents and for one card, so it is multiplied here; the quantity goes along
    // for the callback to give out.
    return sellCards(core, context, cents(param('promote.zorvi.card.share.cash.price')) * quantity, { quantity })
  })

  api.on(userApi.setZorviActiveWithCard, (context) => {
    refuseMember(core, context.userId)
    const { cardId, price, remainQuantity } = findCard(core, text(context.body.cardId))
    // Spares people from paying for a card that is already gone; the card itself is taken only in
    // useCard.
    if (!remainQuantity) refuse('没有多余的Zorvi卡啦')
    return sellCardActivation(core, context, price, { cardId })
  })

  core.seed(() => {
    // The second person's cards: a gift, one for sale, and none left.
    for (const [index, [price, remainQuantity]] of [[0, 3], [6900, 2], [0, 0]].entries()) {
      // Ids end in 1, 3 and 5. They are too large for a number to hold exactly, hence BigInt.
      const cardId = String(4_000_000_000_000_000_001n + BigInt(index * 2))
      db.insert('zorviCard', { cardId, userId: people[1].userId, price, remainQuantity })
    }
  })
}
