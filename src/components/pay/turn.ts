import { readonly, ref } from 'vue'
import { showToast } from '@/runtime'

const isTaken = ref(false)

/** Whether a payment is on its way, from whichever sheet or page. */
export const isPaying = readonly(isTaken)

let isOver = true
/** The same without the rest of a quick one's turn, for taps that don't pay yet. */
export const isUnderWay = () => !isOver

export const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/** Asks once more where no answer came: a phone that has lost its connection often has another one after a moment. */
export const askTwice = <Answer>(ask: () => Promise<Answer>) => ask().catch(() => pause(3000).then(ask))

/** The app can be open in several windows; one that closes gives its turn back. */
const inOneWindow = (payment: () => Promise<unknown>, whenBusy: () => unknown) => {
  const locks = globalThis.navigator?.locks as LockManager | undefined
  if (!locks) return payment()
  return locks.request('payment', { ifAvailable: true }, async (lock) => (lock ? payment() : whenBusy()))
}

/**
 * Runs a payment from its first step to its end, and nothing while another one runs. A second tap of a
 * double tap can come after a quick answer, so that a turn lasts half a second at least.
 */
export const takeTurn = async (
  payment: () => Promise<unknown>,
  whenBusy: () => unknown = () => showToast('另一个窗口正在支付'),
) => {
  if (isTaken.value) return
  isTaken.value = true
  isOver = false
  const shortest = pause(500)
  try {
    await inOneWindow(payment, whenBusy)
  } finally {
    isOver = true
    await shortest
    isTaken.value = false
  }
}
