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
  state: 'waiting' | 'late' | 'paid' | 'refused' | 'cancelled'
}

export type Ask = (outcome?: CashierOrder['state']) => Promise<CashierOrder>

export class UnknownOrder extends Error {}

const cashierOf = (orderId: string): Ask => async (outcome) => {
  const response = await fetch(`/local/cashier/${encodeURIComponent(orderId)}`, outcome && {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ outcome }),
  })
  const { code, data } = (await response.json()) as { code: number; data: CashierOrder }
  if (code !== 200) throw new UnknownOrder('the cashier does not know this order')
  return data
}

/**
 * Pays through Alipay or WeChat Pay, and answers whether it was paid once that is certain. Only a phone has
 * these apps; here the local server's cashier takes their place. Rejects when the payment can't be started.
 */
export const requestPayment = async ({ provider, orderInfo }: PaymentRequest): Promise<boolean> => {
  if (import.meta.env.VITE_ENVIRONMENT === 'build') throw new Error('no app to pay with')
  const ask = cashierOf(orderInfo)
  const [{ default: Cashier }, order] = await Promise.all([import('./local/Cashier.vue'), ask()])
  return new Promise((resolve) => {
    const host = document.createElement('div')
    const cashier = createApp(Cashier, {
      provider,
      order,
      ask,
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
