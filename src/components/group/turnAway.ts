import { useNavigation } from '@/common/navigation'
import { useTimers } from '@/runtime'
import { toast } from '@/store/state'

/** For pages that are a group's own: whoever isn't in it reads why, and is back where they came from. */
export const useTurnAway = () => {
  const { go } = useNavigation()
  const timers = useTimers()
  return (delay = 500) => {
    void toast('未报名,您还不是成员')
    timers.after(delay, () => go.navigateBack())
    // What was to be read waits until the page has gone.
    return new Promise<never>(() => {})
  }
}
