import { myApi } from '@/api/myApi'
import { useApproval } from '../identity/pay-password'
import { param } from '../config/config'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { missing, refuse } from '../refusal'
import { askReview, reviews } from '../review'
import { people } from '../user/people'
import { cents, cutPortion, paged, text, yuan } from '../values'
import { move } from './assets'
import { findPayoutAccount, knownPayee } from './payout'

/** Until a withdrawal has ended, its amount stands frozen in the wallet. */
const REVIEW = '0'
const ON_ITS_WAY = '2'
const PAID = '1'
const REFUSED = '-1'
const FAILED = '-2'

interface Withdrawal {
  orderId: string
  userId: string
  amount: number
  /** Kept of the amount; the payee gets the rest. */
  fee: number
  tradeChannelDesc: string
  payeeName: string
  payeeAccount: string
  rejectReason: string
  state: string
  createTime: number
}

const MOST = 5_000_000

const isOpen = (now: number) => {
  const time = new Date(now)
  return [2, 5].includes(time.getDay()) && time.getHours() >= 10 && time.getHours() < 17
}

const feeOf = (amount: number) =>
  Math.max(cutPortion(amount, param('asset.withdraw.fee.rate')), cents(param('asset.withdraw.fee.min.amount')))

const freeze = (db: Database, userId: string, amount: number) =>
  db.run("update asset set freeze = freeze + ? where userId = ? and assetType = 'cash'", amount, userId)

const request = (core: Core, userId: string, amount: number, paymentId: string) => {
  const { db, id, now } = core
  const account = findPayoutAccount(db, userId, paymentId) ?? refuse('请选择收款账户')
  const orderId = id()
  move(core, userId, { amount: -amount, comment: '提现', refId: orderId })
  freeze(db, userId, amount)
  db.insert('withdrawal', {
    orderId, userId, amount, fee: feeOf(amount), tradeChannelDesc: account.tradeChannelDesc,
    payeeName: account.realName, payeeAccount: account.accountNumber, rejectReason: '', state: REVIEW, createTime: now(),
  })
  return orderId
}

const find = (db: Database, orderId: string) =>
  db.one<Withdrawal>('select * from withdrawal where orderId = ?', orderId) ?? missing('提现记录')

/** Each step is taken once, from the state before it. */
const proceed = (core: Core, orderId: string, from: string, to: string, reason = '') => {
  const { db } = core
  const { userId, amount } = find(db, orderId)
  const sql = 'update withdrawal set state = ?, rejectReason = ? where orderId = ? and state = ?'
  if (!db.run(sql, to, reason, orderId, from)) refuse('该提现已处理')
  if (to !== ON_ITS_WAY) freeze(db, userId, -amount)
  if (to === REFUSED || to === FAILED) {
    move(core, userId, { amount, comment: '提现退回', refId: orderId, secondTradeType: 'withdraw-fail' })
  }
}

const waiting = (state: string, step: string) => (db: Database, userId: string) =>
  db.all<Withdrawal>('select * from withdrawal where userId = ? and state = ? order by orderId', userId, state)
    .map(({ orderId, amount, payeeAccount }) => ({ id: orderId, subject: `${step}：￥${yuan(amount)}，${payeeAccount}` }))

reviews.withdrawal = {
  waiting: waiting(REVIEW, '提现审核'),
  decide(core, orderId, isPassed, reason) {
    if (isPassed) proceed(core, orderId, REVIEW, ON_ITS_WAY)
    else proceed(core, orderId, REVIEW, REFUSED, reason || '收款信息有误')
  },
}

reviews.payout = {
  waiting: waiting(ON_ITS_WAY, '提现打款'),
  choices: ['已到账', '打款失败'],
  decide(core, orderId, isPassed, reason) {
    if (isPassed) proceed(core, orderId, ON_ITS_WAY, PAID)
    else proceed(core, orderId, ON_ITS_WAY, FAILED, reason || '收款账户无法入账')
  },
}

export const withdrawals: Family = (core) => {
  const { api, db, now } = core
  db.schema(`create table if not exists withdrawal (
    orderId text primary key, userId text, amount integer, fee integer default 0, tradeChannelDesc text, payeeName text,
    payeeAccount text, rejectReason text, state text, createTime integer
  )`)

  api.on(myApi.setMyAssetWithDraw, ({ userId, body }) => {
    const amount = cents(body.amount)
    if (amount < 1000) refuse('提现最小10.00元')
    if (amount > MOST) refuse('提现最大50000.00元')
    knownPayee(db, userId)
    if (!isOpen(now())) refuse('提现时间仅限于周二、周五的上午10：00到下午17：00')
    const orderId = request(core, userId, amount, text(body.paymentId))
    useApproval(core, userId)
    askReview(core)
    return { orderId }
  })

  const shown = ({ orderId, amount, tradeChannelDesc, state, createTime }: Withdrawal) =>
    ({ orderId, amount: yuan(amount), tradeChannelDesc, state, createTime })

  api.on(myApi.getMyWithDrawList, ({ userId, body }) =>
    paged(body, db.all<Withdrawal>('select * from withdrawal where userId = ? order by orderId desc', userId), shown))

  api.on(myApi.getMyWithDrawDetail, ({ userId, params }) => {
    const order = find(db, params.id)
    if (order.userId !== userId) missing('提现记录')
    const { payeeName, payeeAccount, rejectReason } = order
    const { orderId: _, ...row } = shown(order)
    return { ...row, payeeName, payeeAccount, rejectReason }
  })

  /** How withdrawals end; none waits, or its card would meet whoever looks around. */
  core.seed(() => {
    for (const [index, amount, ...steps] of [
      [0, 12_000, ON_ITS_WAY, PAID], [0, 3_500, REFUSED], [1, 5_000, ON_ITS_WAY, PAID], [1, 2_000, ON_ITS_WAY, FAILED],
    ] as [number, number, ...string[]][]) {
      const { userId } = people[index]
      const { paymentId } = db.one<{ paymentId: string }>('select paymentId from payment where userId = ?', userId)!
      const orderId = request(core, userId, amount, paymentId)
      steps.forEach((to, step) =>
        proceed(core, orderId, steps[step - 1] ?? REVIEW, to, Number(to) < 0 ? '收款账户与实名信息不符' : ''))
    }
  })
}
