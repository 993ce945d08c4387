import { onScopeDispose, watch } from 'vue'
import { getNetworkType, onNetworkStatusChange } from '@/platform/device'
import { onShow, usePage } from '@/runtime'
import { today } from './utils/calendar'

/**
 * What was read on another day calls that one today, and offers what is over by now: it is read again once the page is
 * in front, and the phone, just awake, has its network back. `readOn` names the day, or nothing while there is nothing
 * to read again. Answers a look at it, for what comes into sight later than its page.
 */
export const useNewDay = (readOn: () => string | undefined, read: () => Promise<unknown>) => {
  const page = usePage()
  let isReading = false
  const look = async () => {
    const day = readOn()
    const isSeen = page.view.front && !document.hidden
    if (isReading || !isSeen || !day || day === today() || getNetworkType() === 'none') return
    isReading = true
    await read().finally(() => (isReading = false))
  }
  onShow(look)
  watch(today, look)
  onScopeDispose(onNetworkStatusChange(look))
  return look
}
