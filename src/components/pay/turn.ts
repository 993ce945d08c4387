import { readonly, ref } from 'vue'

const isTaken = ref(false)

/** Whether a payment is on its way, from whichever sheet or page. */
export const isPaying = readonly(isTaken)

export const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

/**
 * Runs a payment from its first step to its end, and nothing while another one runs. A second tap of a
 * double tap can come after a quick answer, so that a turn lasts half a second at least.
 */
export const takeTurn = async (payment: () => Promise<unknown>) => {
  if (isTaken.value) return
  isTaken.value = true
  const shortest = pause(500)
  try {
    await payment()
  } finally {
    await shortest
    isTaken.value = false
  }
}
