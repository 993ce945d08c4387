import { userApi } from '@/api/userApi'
import type { PromoteMasterInfo, PromoteUserInfo } from '@contracts/user'
import { balance, move } from '../wallet/assets'
import { param } from '../config/config'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'
import { sale } from '../wallet/sale'
import { findUser } from '../user/user'
import { cents, text, whole, yuan } from '../values'
import { people } from '../user/people'

/** A group of cards; each lets one person become a Zorvi member, at the price its holder asks. */
interface Card {
  cardId: string
  userId: string
  price: number
  remainQuantity: number
}

const findCard = ({ db }: Core, cardId: string) =>
  db.one<Card>('select * from zorviCard where cardId = ?', cardId) ?? refuse('Zorvi卡不存在')

const giveCards = (core: Core, userId: string, remainQuantity: number) =>
  core.db.insert('zorviCard', { cardId: core.id(), userId, price: 0, remainQuantity })

const refuseMember = ({ db }: Core, userId: string) => {
  if (findUser(db, userId)?.zorviMember) refuse('您已激活')
}

const activate = (core: Core, userId: string) => {
  refuseMember(core, userId)
  core.db.run('update user set zorviMember = 1 where userId = ?', userId)
  giveCards(core, userId, Number(param('promote.user.award.zorvi.card')))
}

/** The holder gets what was paid, whatever the card costs by now. */
const useCard = (core: Core, userId: string, cardId: string, price: number) => {
  const { userId: holder } = findCard(core, cardId)
  const isLeft = core.db.run(
    'update zorviCard set remainQuantity = remainQuantity - 1 where cardId = ? and remainQuantity > 0', cardId)
  if (!isLeft) refuse('没有多余的Zorvi卡啦')
  activate(core, userId)
  if (price) move(core, holder, { amount: price, comment: 'Zorvi卡收益', refId: cardId })
}

const sellActivation = sale('zorvi-active', '激活Zorvi会员', activate)
const sellCards = sale('zorvi-cards', '购买Zorvi卡', (core, userId, { quantity }) => {
  giveCards(core, userId, Number(quantity))
})
const sellCardActivation = sale('zorvi-card-active', '激活Zorvi卡', (core, userId, { cardId, price }) => {
  useCard(core, userId, String(cardId), Number(price))
})

/** As much of membership and cards as paying for them needs. */
export const promote: Family = (core) => {
  const { api, db } = core
  db.schema(`create table if not exists zorviCard (
    cardId text primary key, userId text, price integer, remainQuantity integer
  )`)

  // Their other fields come with the promotion's own pages.
  api.on(userApi.getPromoteUserInfo, ({ userId }) => ({
    pelboMoney: yuan(balance(db, userId, 'pelbo')),
    juzhuActive: findUser(db, userId)?.zorviMember ?? 0,
  }) as PromoteUserInfo)

  api.on(userApi.getPromoteMasterInfo, ({ userId }) => ({
    juzhuActive: findUser(db, userId)?.zorviMember ?? 0,
    remainQuantity: db.one<{ n: number }>(
      'select coalesce(sum(remainQuantity), 0) n from zorviCard where userId = ?', userId)!.n,
  }) as PromoteMasterInfo)

  api.on(userApi.getPromoteZorviCardInfo, { open: true }, ({ params }) => {
    const { cardId, userId, price, remainQuantity } = findCard(core, params.id)
    const { nickname, avatar, inviteCode } = findUser(db, userId) ?? refuse('用户不存在')
    return { cardId, userId, nickname, avatar, inviteCode, price: yuan(price), remainQuantity }
  })

  api.on(userApi.setZorviActive, (context) => {
    refuseMember(core, context.userId)
    return sellActivation(core, context, cents(param('promote.zorvi.card.active.cash.price')))
  })

  api.on(userApi.setZorviCardBuy, (context) => {
    const quantity = whole(context.body.quantity)
    if (quantity < 1 || quantity > 9999) refuse('请填写申购张数')
    return sellCards(core, context, cents(param('promote.zorvi.card.share.cash.price')) * quantity, { quantity })
  })

  api.on(userApi.setZorviActiveWithCard, (context) => {
    refuseMember(core, context.userId)
    const { cardId, price, remainQuantity } = findCard(core, text(context.body.cardId))
    if (!remainQuantity) refuse('没有多余的Zorvi卡啦')
    return sellCardActivation(core, context, price, { cardId, price })
  })

  core.seed(() => {
    people.forEach(({ userId }, index) =>
      move(core, userId, { assetType: 'pelbo', amount: [120_000, 33_330, 5_000][index % 3], comment: '邀请好友奖励' }))
    // The second person's cards: a gift, one for sale, and none left.
    for (const [index, [price, remainQuantity]] of [[0, 3], [6900, 2], [0, 0]].entries()) {
      const cardId = String(4_000_000_000_000_000_001n + BigInt(index * 2))
      db.insert('zorviCard', { cardId, userId: people[1].userId, price, remainQuantity })
    }
  })
}
