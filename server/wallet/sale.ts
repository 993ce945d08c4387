import { move } from './assets'
import { completions, createOrder } from './cashier'
import { param } from '../config/config'
import type { Context, Core } from '../core'
import { useApproval } from '../identity/pay-password'
import { refuse } from '../refusal'
import { cents } from '../values'

type Detail = Record<string, string | number>

/** How the payment sheet splits a price: into Pelbo, and cash from the wallet or through an outside service. */
interface Split {
  pelbo: number
  cash: number
  trade: number
}

const splitOf = (price: number, { pelboAmount, cashAmount, tradeAmount }: Context['body']): Split => {
  const [pelbo, cash, trade] = [pelboAmount, cashAmount, tradeAmount].map((amount) => cents(amount || 0))
  // Cut to the cent, as where Pelbo become cash: few Pelbo many times would pay more than many at once.
  const worth = Math.floor((pelbo * 100) / cents(param('promote.pelbo.pay.cash.rate')))
  if (worth + cash + trade !== price || (cash && trade)) refuse('价格已更新,请重新支付')
  return { pelbo, cash, trade }
}

/** Hands over what was bought; `paid` is the part of the price that was money, in cents. */
type Deliver = (core: Core, userId: string, detail: Detail, paid: number) => void

/**
 * Something that the payment sheet sells. What comes back takes the money and delivers, or answers the
 * order for the outside service, whose completion delivers. What another member earns by is for money only,
 * or their income would be made of Pelbo.
 */
export const sale = (kind: string, subject: string, deliver: Deliver, { isForMoney = false } = {}) => {
  const spendPelbo = (core: Core, userId: string, pelbo: number, refId?: string) => {
    if (pelbo) move(core, userId, { assetType: 'pelbo', amount: -pelbo, comment: subject, refId })
  }

  completions[kind] = (core, { userId, orderId, detail, amount }) => {
    const { pelbo, ...bought } = JSON.parse(detail) as Detail & { pelbo: number }
    spendPelbo(core, userId, pelbo, orderId)
    deliver(core, userId, bought, amount)
  }

  return (core: Core, context: Context, price: number, detail: Detail = {}) => {
    const { userId, body } = context
    const { pelbo, cash, trade } = splitOf(price, body)
    if (pelbo && isForMoney) refuse('不支持使用Pelbo支付')
    if (trade) {
      return createOrder(core, {
        userId, kind, subject, amount: trade, tradeChannel: body.tradeChannel, detail: { ...detail, pelbo },
      })
    }
    if (cash) {
      move(core, userId, { amount: -cash, comment: subject })
      useApproval(core, userId)
    }
    spendPelbo(core, userId, pelbo)
    deliver(core, userId, detail, cash)
    return null
  }
}
