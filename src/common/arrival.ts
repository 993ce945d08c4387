import { onShow } from '@/runtime'
import { getUserId } from './session'

/**
 * What a stranger has read doesn't know what the person who then signs in likes, keeps or follows, and the next
 * tap would undo it: it is read again once the page is back in front. Answers what is to be called at each reading.
 */
export const useArrival = (read: () => unknown) => {
  let reader = getUserId()
  onShow(() => {
    if (!reader && getUserId()) read()
  })
  return () => (reader = getUserId())
}
