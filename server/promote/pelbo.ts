import { userApi } from '@/api/userApi'
import { param } from '../config/config'
import type { Family } from '../core'
import { refuse } from '../refusal'
import { cents } from '../values'
import { balance, move } from '../wallet/assets'
import { activate } from './promote'

/** What Pelbo buy by themselves. */
export const pelbo: Family = (core) => {
  const { api, db } = core

  /** What is less than a cent brings nothing, or many small exchanges would bring more than one large. */
  api.on(userApi.setPelboToCash, ({ userId, body }) => {
    const amount = cents(body.pelbo)
    if (!amount) refuse('您输入的数值格式错误,请重新输入')
    if (amount > balance(db, userId, 'pelbo')) refuse('您输入Pelbo数量超过现有数量')
    const cash = Math.floor((amount * 100) / cents(param('promote.pelbo.exchange.cash.rate')))
    if (!cash) refuse('兑换金额不足0.01元')
    move(core, userId, { assetType: 'pelbo', amount: -amount, comment: '兑换现金' })
    move(core, userId, { amount: cash, comment: 'Pelbo兑换现金' })
  })

  api.on(userApi.setPelboActive, ({ userId }) => {
    activate(core, userId)
    const price = cents(param('promote.zorvi.card.active.pelbo.price'))
    move(core, userId, { assetType: 'pelbo', amount: -price, comment: '激活Zorvi会员' })
  })
}
