import { watch } from 'vue'
import { getUserId } from '@/common/session'
import { findOutcome, requestPayment, type PaymentRequest } from '@/platform/payment'
import { storage } from '@/platform/storage'
import { bus, frontPage, showToast } from '@/runtime'
import { state } from '@/store/state'
import type { PayOrder } from '@contracts/wallet'
import { takeTurn } from './turn'
import { findUnsettled, forget, settle } from './unsettled'

const key = 'openPayment'

/** Hands an order to its payment service. It is remembered until it has ended, so that a reload doesn't lose it. */
export const payOrder = async ({ tradeChannel, payParam }: PayOrder) => {
  const request: PaymentRequest = { provider: tradeChannel, orderInfo: payParam }
  storage.set(key, { ...request, userId: getUserId() })
  try {
    return await requestPayment(request)
  } finally {
    storage.remove(key)
  }
}

/** Whatever shows money or its movements reads them anew. */
export const moneyMoved = () => {
  for (const name of ['third-list', 'flow-list', 'withDraw-list', 'payPelbo-Wallet']) bus.emit(name)
}

/** Pages had read how things stood before it was known: they look again, as for whoever comes back to the app. */
const tellLate = async (words: string) => {
  moneyMoved()
  frontPage.value?.run('show')
  await showToast(words)
}

/** Sees a payment to its end that a reload or crash interrupted; no other one begins before. */
export const resumePayment = async () => {
  if (!storage.get(key) && !findUnsettled()) return
  const userId = getUserId()
  const resume = async () => {
    const transfer = findUnsettled()
    // Where nobody can be asked yet, the next payment asks first.
    const ending = transfer && (await settle(transfer).catch(() => undefined))
    if (ending && ending !== 'untold') {
      await tellLate(`上一笔${transfer.what}已完成`)
      forget(transfer)
    }
    const request = storage.get<PaymentRequest & { userId: string }>(key)
    // Whose payment it is sees to it when they are back.
    if (request?.userId !== userId) return
    const outcome = await findOutcome(request)
    if (getUserId() !== userId) return
    if (outcome === 'paid') await tellLate('上一笔支付已完成')
    if (outcome === 'refunded') await tellLate('上一笔购买未成功,款项已退回钱包余额')
    storage.remove(key)
  }
  /** Whoever signs in next pays without waiting for it. */
  const nextPerson = new Promise<void>((resolve) => {
    watch(() => state.userInfo.userId, () => resolve(), { once: true })
  })
  // Another window that pays sees to its own payment.
  await takeTurn(() => Promise.race([resume(), nextPerson]), () => {})
}
