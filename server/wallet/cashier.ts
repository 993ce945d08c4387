import type { TradeChannel } from '@contracts/wallet'
import { table } from '@/runtime/table'
import { balance, move } from './assets'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { missing, Refusal, refuse } from '../refusal'
import { yuan } from '../values'

export interface Order {
  orderId: string
  userId: string
  /** Says what happens once it is paid. */
  kind: string
  /** What the payer reads. */
  subject: string
  amount: number
  tradeChannel: TradeChannel
  /** What the completion needs, as JSON. */
  detail: string
  state: 'waiting' | 'late' | 'paid' | 'refunded' | 'refused' | 'cancelled'
  payTime: number
  /** What the payer's wallet held once it was paid. */
  balance: number
  createTime: number
}

/**
 * What paying an order brings about, by its kind; runs exactly once an order.
 * Refusing (the seat is gone) puts the money into the payer's wallet.
 */
export const completions = table<(core: Core, order: Order) => void>()

const LATE = 5000

const channels: TradeChannel[] = ['alipay', 'wxpay', 'wxpay-wap']

interface NewOrder {
  userId: string
  kind: string
  subject: string
  amount: number
  tradeChannel: unknown
  detail?: object
}

/** Answers what the app hands to the payment service of the channel. */
export const createOrder = ({ db, id, now }: Core, { detail = {}, ...order }: NewOrder) => {
  const tradeChannel = channels.find((channel) => channel === order.tradeChannel) ?? refuse('请选择支付方式')
  const orderId = id()
  db.insert('payOrder', {
    ...order, orderId, tradeChannel, detail: JSON.stringify(detail), state: 'waiting', payTime: 0, balance: 0,
    createTime: now(),
  })
  return { payParam: orderId, tradeChannel }
}

/** What somebody paid outside the wallet. */
export const thirdFlows = (db: Database, userId: string) =>
  db.all<Order>("select * from payOrder where userId = ? and state in ('paid', 'refunded') order by payTime desc", userId)

export const cashier: Family = (core) => {
  const { db, local, now } = core
  db.schema(`create table if not exists payOrder (
    orderId text primary key, userId text, kind text, subject text, amount integer, tradeChannel text,
    detail text, state text, payTime integer, balance integer, createTime integer
  );
  create index if not exists payOrderOf on payOrder (userId);
  create index if not exists payOrderLate on payOrder (payTime) where state = 'late'`)

  const find = (orderId: string) =>
    db.one<Order>('select * from payOrder where orderId = ?', orderId) ?? missing('订单')

  const pay = (order: Order) => {
    const { userId, amount, orderId, subject } = order
    let state: Order['state'] = 'paid'
    try {
      core.transaction(() => completions[order.kind](core, order))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      state = 'refunded'
      move(core, userId, { amount, comment: `退款-${subject}`, refId: orderId })
    }
    db.run('update payOrder set state = ?, payTime = ?, balance = ? where orderId = ?',
      state, now(), balance(db, userId), orderId)
  }

  const shown = ({ orderId, subject, amount, tradeChannel, state }: Order) =>
    ({ orderId, subject, amount: yuan(amount), tradeChannel, state })

  local.get('/local/cashier/:orderId', ({ params }) => shown(find(params.orderId)))

  /** `outcome`: "paid", "refused", "cancelled", or "late": paid only after a while. */
  local.post('/local/cashier/:orderId', ({ params, body }) => {
    const order = find(params.orderId)
    if (order.state !== 'waiting') return shown(order)
    if (body.outcome === 'paid') pay(order)
    else if (body.outcome === 'late') {
      db.run("update payOrder set state = 'late', payTime = ? where orderId = ?", now() + LATE, order.orderId)
    } else if (body.outcome === 'refused' || body.outcome === 'cancelled') {
      db.run('update payOrder set state = ? where orderId = ?', body.outcome, order.orderId)
    } else refuse('outcome: paid, refused, cancelled or late')
    return shown(find(order.orderId))
  })

  core.onTime(() => {
    db.all<Order>("select * from payOrder where state = 'late' and payTime <= ?", now()).forEach(pay)
  })
}
