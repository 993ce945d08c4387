import { myApi } from '@/api/myApi'
import { move, type Flow } from './assets'
import { completions, createOrder, thirdFlows } from './cashier'
import { param } from '../config/config'
import type { Family } from '../core'
import { useApproval } from '../account/pay-password'
import { findPayoutAccount } from './payout'
import { refuse } from '../refusal'
import { cents, paged, text, yuan } from '../values'

interface Withdrawal {
  orderId: string
  amount: number
  tradeChannelDesc: string
  payeeName: string
  payeeAccount: string
  rejectReason: string
  state: string
  createTime: number
}

completions.recharge = (core, { userId, amount, orderId }) =>
  move(core, userId, { amount, comment: '账户充值', refId: orderId })

export const wallet: Family = (core) => {
  const { api, db, local, now } = core
  db.schema(`
    create table if not exists withdrawal (
      orderId text primary key, userId text, amount integer, tradeChannelDesc text, payeeName text,
      payeeAccount text, rejectReason text, state text, createTime integer
    );
  `)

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
    paged(body, thirdFlows(db, userId), ({ amount, balance, tradeChannel, subject, createTime }) => ({
      amount: yuan(-amount), moneyBalance: yuan(balance), comment: subject,
      secondTradeType: '', tradeChannel, createTime,
    })))

  api.on(myApi.setMyRecharge, ({ userId, body }) => {
    const amount = cents(body.amount)
    const [least, most] = ['min', 'max'].map((end) => param(`asset.recharge.${end}.amount`))
    if (amount < cents(least)) refuse(`充值最小${least}元`)
    if (amount > cents(most)) refuse(`充值金额不可大于${most}元`)
    return createOrder(core, { userId, kind: 'recharge', subject: '账户充值', amount, tradeChannel: body.tradeChannel })
  })

  api.on(myApi.setMyAssetWithDraw, ({ userId, body }) => {
    const amount = cents(body.amount)
    if (amount < 1000) refuse('提现最小10.00元')
    const account = findPayoutAccount(db, userId, text(body.paymentId)) ?? refuse('请选择收款账户')
    useApproval(core, userId)
    const orderId = core.id()
    move(core, userId, { amount: -amount, comment: '提现', refId: orderId })
    db.run("update asset set freeze = freeze + ? where userId = ? and assetType = 'cash'", amount, userId)
    db.insert('withdrawal', {
      orderId, userId, amount, tradeChannelDesc: account.tradeChannelDesc, payeeName: account.realName,
      payeeAccount: account.accountNumber, rejectReason: '', state: '0', createTime: now(),
    })
    return { orderId }
  })

  const shown = ({ orderId, amount, tradeChannelDesc, state, createTime }: Withdrawal) =>
    ({ orderId, amount: yuan(amount), tradeChannelDesc, state, createTime })

  api.on(myApi.getMyWithDrawList, ({ userId, body }) =>
    paged(body, db.all<Withdrawal>('select * from withdrawal where userId = ? order by orderId desc', userId), shown))

  api.on(myApi.getMyWithDrawDetail, ({ userId, params }) => {
    const order = db.one<Withdrawal>(
      'select * from withdrawal where userId = ? and orderId = ?', userId, params.id) ?? refuse('提现记录不存在')
    const { payeeName, payeeAccount, rejectReason } = order
    const { orderId: _, ...row } = shown(order)
    return { ...row, payeeName, payeeAccount, rejectReason }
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
