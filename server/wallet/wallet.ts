import { myApi } from '@/api/myApi'
import { move, type Flow } from './assets'
import { completions, createOrder, thirdFlows } from './cashier'
import { param } from '../config/config'
import type { Family } from '../core'
import { refuse } from '../refusal'
import { cents, paged, text, yuan } from '../values'

completions.recharge = (core, { userId, amount, orderId }) =>
  move(core, userId, { amount, comment: '账户充值', refId: orderId })

export const wallet: Family = (core) => {
  const { api, db, local } = core
  const holdings = (userId: string) => {
    const cash = db.one<{ money: number; freeze: number }>(
      "select money, freeze from asset where userId = ? and assetType = 'cash'", userId)
    return { cashMoney: yuan(cash?.money ?? 0), cashFreeze: yuan(cash?.freeze ?? 0) }
  }
  api.on(myApi.getMyWalletInfo, ({ userId }) => holdings(userId))

  api.on(myApi.getMyFlowList, ({ userId, body }) => {
    const rows = db.all<Flow>('select * from flow where userId = ? and assetType = ? order by flowId desc',
      userId, text(body.assetType) || 'cash')
    return paged(body, rows, ({ amount, balance, comment, secondTradeType, createTime }) => ({
      amount: yuan(amount), moneyBalance: yuan(balance), comment, secondTradeType, createTime,
    }))
  })

  api.on(myApi.getThirdFlowList, ({ userId, body }) =>
    paged(body, thirdFlows(db, userId), ({ kind, state, amount, balance, tradeChannel, subject, createTime }) => {
      // What is in the wallet now isn't lost.
      const isRefund = state === 'refunded'
      return {
        amount: yuan(isRefund || kind === 'recharge' ? amount : -amount), moneyBalance: yuan(balance),
        comment: isRefund ? `退款-${subject}` : subject, secondTradeType: '', tradeChannel, createTime,
      }
    }))

  api.on(myApi.setMyRecharge, ({ userId, body }) => {
    const amount = cents(body.amount)
    const [least, most] = ['min', 'max'].map((end) => param(`asset.recharge.${end}.amount`))
    if (amount < cents(least)) refuse(`充值最小${least}元`)
    if (amount > cents(most)) refuse(`充值金额不可大于${most}元`)
    return createOrder(core, { userId, kind: 'recharge', subject: '账户充值', amount, tradeChannel: body.tradeChannel })
  })

  local.get('/local/wallet/:userId', ({ params: { userId } }) => ({
    ...holdings(userId),
    flows: db.all<Flow>('select * from flow where userId = ? order by flowId', userId)
      .map((flow) => ({ ...flow, amount: yuan(flow.amount), balance: yuan(flow.balance) })),
  }))

  core.seed(() => {
    const people = db.all<{ userId: string }>("select userId from user where phone <> '' order by userId")
    people.forEach(({ userId }, index) => {
      move(core, userId, { amount: 20_000 + ((index * 7919) % 50) * 1000, comment: '账户充值' })
    })
  })
}
