import { watch } from 'vue'
import { reportFault } from '@/common/faults'
import { getUserId } from '@/common/session'
import { findOutcome, requestPayment, type PaymentRequest } from '@/platform/payment'
import { storage } from '@/platform/storage'
import { bus, frontPage, showToast } from '@/runtime'
import { state } from '@/store/state'
import type { Id } from '@contracts/common'
import type { PayOrder } from '@contracts/wallet'
import { pause, takeTurn } from './turn'
import { findUnsettled, forget, settle } from './unsettled'

const key = 'openPayment'

type OpenPayment = PaymentRequest & { userId: Id }

/** Whoever's, until their ends are known. */
const read = () => [storage.get<OpenPayment[]>(key) ?? []].flat()
const forgetOrder = ({ orderInfo }: PaymentRequest) =>
  storage.set(key, read().filter((open) => open.orderInfo !== orderInfo))

/** Words stand for a moment before they have been read. */
const heard = () => pause(1000)

/** Hands an order to its payment service. It is remembered until its person knows its end, whatever they reload. */
export const payOrder = async ({ tradeChannel, payParam }: PayOrder) => {
  const request: PaymentRequest = { provider: tradeChannel, orderInfo: payParam }
  storage.set(key, [...read(), { ...request, userId: getUserId() }])
  let isPaid = false
  try {
    return (isPaid = await requestPayment(request))
  } finally {
    if (isPaid) void heard().then(() => forgetOrder(request))
    else forgetOrder(request)
  }
}

/** Whatever shows money or its movements reads them anew. */
export const moneyMoved = () => {
  for (const name of ['third-list', 'flow-list', 'withDraw-list', 'payPelbo-Wallet']) bus.emit(name)
}

/** Pages had read how things stood before it was known: they look again, as for whoever comes back to the app. */
const tellLate = async (words: string) => {
  moneyMoved()
  bus.emit('paidLate')
  frontPage.value?.run('show')
  await showToast(words)
  await heard()
}

/** Sees to its end what a reload, a crash or a sign-out interrupted; no other payment begins before. */
const resume = async () => {
  const userId = getUserId()
  const findOpen = () => read().filter((open) => open.userId === userId)
  if (!findOpen().length && !findUnsettled()) return
  let isHere = true
  /** Whoever signs in next pays without waiting for it, and it waits for its own person. */
  const nextPerson = new Promise<void>((resolve) => {
    watch(() => state.userInfo.userId, () => {
      isHere = false
      resolve()
    }, { once: true, flush: 'sync' })
  })
  const finish = async () => {
    const transfer = findUnsettled()
    // Where nobody can be asked yet, the next payment asks first.
    const ending = transfer && (await settle(transfer).catch(() => undefined))
    if (!isHere) return
    if (ending && ending !== 'untold') {
      await tellLate(`上一笔${transfer.what}已完成`)
      forget(transfer)
    }
    for (const request of findOpen()) {
      const outcome = await findOutcome(request)
      if (!isHere) return
      if (outcome === 'paid') await tellLate('上一笔支付已完成')
      if (outcome === 'refunded') await tellLate('上一笔购买未成功,款项已退回钱包余额')
      forgetOrder(request)
    }
  }
  // Another window that pays sees to its own payment.
  await takeTurn(() => Promise.race([finish(), nextPerson]), () => {})
}

/** For whoever is here when the app starts, and whoever signs in. */
export const resumePayments = () => {
  let last = Promise.resolve()
  watch(() => state.token, () => (last = last.then(resume).catch(reportFault)), { immediate: true })
}
