import { createApp } from 'vue'

export interface PaymentRequest {
  provider: 'alipay' | 'wxpay' | 'wxpay-wap'
  /** What the backend prepared for the payment service, handed on unchanged. */
  orderInfo: string
}

/** An order at the local server's cashier. */
export interface CashierOrder {
  subject: string
  /** Yuan. */
  amount: string
  /** "refunded": paid, but what it was for was gone; the money is in the payer's wallet. */
  state: 'waiting' | 'late' | 'paid' | 'refunded' | 'refused' | 'cancelled'
}

class UnknownOrder extends Error {}

const ask = async (orderId: string, outcome?: CashierOrder['state']): Promise<CashierOrder> => {
  const response = await fetch(`/local/cashier/${encodeURIComponent(orderId)}`, outcome && {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ outcome }),
  })
  const { code, data } = (await response.json()) as { code: number; data: CashierOrder }
  if (code !== 200) throw new UnknownOrder('the cashier does not know this order')
  return data
}

/** Ends an order that still waits, and answers how it ended once that is certain, however long nobody can be reached. */
const settle = async (orderId: string, outcome: CashierOrder['state']) => {
  for (;;) {
    try {
      const { state } = await ask(orderId, outcome)
      if (state !== 'late') return state
    } catch (error) {
      if (error instanceof UnknownOrder) return 'refused'
    }
    await new Promise((resolve) => setTimeout(resolve, 500))
  }
}

/**
 * Pays through Alipay or WeChat Pay, and answers whether it was paid once that is certain. Only a phone has
 * these apps; here the local server's cashier takes their place. Rejects when the payment can't be started.
 */
export const requestPayment = async ({ provider, orderInfo }: PaymentRequest): Promise<boolean> => {
  if (import.meta.env.VITE_ENVIRONMENT === 'build') throw new Error('no app to pay with')
  const [{ default: Cashier }, order] = await Promise.all([import('./local/Cashier.vue'), ask(orderInfo)])
  return new Promise((resolve) => {
    const host = document.createElement('div')
    const cashier = createApp(Cashier, {
      provider,
      order,
      settle: (outcome: CashierOrder['state']) => settle(orderInfo, outcome),
      onDone: (isPaid: boolean) => {
        cashier.unmount()
        host.remove()
        resolve(isPaid)
      },
    })
    document.querySelector('.phone')?.append(host)
    cashier.mount(host)
  })
}

/** How a payment ended that the app lost sight of, as by a reload. What nobody had confirmed is called off. */
export const findOutcome = async ({ orderInfo }: PaymentRequest) => {
  if (import.meta.env.VITE_ENVIRONMENT === 'build') throw new Error('no app to pay with')
  return settle(orderInfo, 'cancelled')
}
