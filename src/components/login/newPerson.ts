import { getUserId } from '@/common/session'
import { onShow } from '@/runtime'

/** Runs when the page is back in front for somebody else: a visitor has signed in, and has likes of their own. */
export const useNewPerson = (run: () => void) => {
  let known = getUserId()
  onShow(() => {
    const now = getUserId()
    if (now === known) return
    known = now
    run()
  })
}
