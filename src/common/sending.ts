import { nextTick, reactive, ref } from 'vue'
import { onShow, usePage, useTimers } from '@/runtime'
import { reportFault } from './faults'
import { isRefusal, needsLogin } from './http'

/**
 * One turn for all that changes something from this page: from the tap until the answer has come and the
 * page has taken it in, or has gone. Taps meanwhile do nothing. A refusal has told the person already; where it
 * means that others, or time, were faster, `refused` reads again what the page shows.
 */
export const useSending = ({ refused }: { refused?: () => unknown } = {}) => {
  const timers = useTimers()
  const { view } = usePage()
  const isSending = ref(false)

  const send = async (work: () => unknown) => {
    if (isSending.value) return
    isSending.value = true
    try {
      // Some fields tell of their text only when they are left.
      const field = document.activeElement
      if (field instanceof HTMLElement) field.blur()
      await nextTick()
      await work()
    } catch (error) {
      reportFault(error)
      if (isRefusal(error) && !needsLogin(error)) refused?.()
    } finally {
      isSending.value = false
    }
  }

  let closeLater: (() => unknown) | undefined
  onShow(() => {
    closeLater?.()
    closeLater = undefined
  })

  /**
   * Ends the work by closing the page, after a moment for its last words; the turn lasts until it has gone. Covered by
   * another page, it closes once it is seen again: what is written into a form that is done would replace what it made.
   */
  const leave = (close: () => unknown, delay = 500) =>
    new Promise<void>((resolve) => {
      timers.after(delay, () => {
        if (view.visible) close()
        else closeLater = close
        timers.after(1000, resolve)
      })
    })

  return { isSending, send, leave }
}

/** For the rows of a list: each has a turn of its own, and none waits for another. */
export const useRowSending = () => {
  const busy = reactive(new Set<unknown>())

  const send = async (id: unknown, work: () => unknown) => {
    if (busy.has(id)) return
    busy.add(id)
    try {
      await work()
    } catch (error) {
      reportFault(error)
    } finally {
      busy.delete(id)
    }
  }

  return { isSending: (id: unknown) => busy.has(id), send }
}
