import { useNavigation } from '@/common/navigation'
import { onShow, useTimers } from '@/runtime'
import { toast } from '@/store/state'

/** For pages that are a group's own: whoever isn't in it reads why, and is back where they came from. */
export const useTurnAway = () => {
  const { go } = useNavigation()
  const timers = useTimers()
  let isDue = false
  const leave = () => void (isDue && go.navigateBack())
  // The first step back may have closed only a question that lay above.
  onShow(leave)
  return (delay = 500) => {
    void toast('未报名,您还不是成员')
    timers.after(delay, () => {
      isDue = true
      leave()
    })
    // What was to be read waits until the page has gone.
    return new Promise<never>(() => {})
  }
}
