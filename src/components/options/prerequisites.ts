import { myApi } from '@/api/myApi'
import { reportFault } from '@/common/faults'
import { onShow } from '@/runtime'
import { mayCharge, type Prerequisites } from './options'

/**
 * For a tap that depends on them: waits for the answer, and asks again where none came. Nobody is held up by what
 * can't be read, since the backend decides in the end.
 */
export const usePrerequisites = () => {
  let reading: Promise<Prerequisites | undefined> | undefined
  const read = () => {
    const own = myApi.getUserAuthState({ custom: { silent: true } }).catch((error) => {
      reportFault(error)
      if (reading === own) reading = undefined
      return undefined
    })
    return (reading = own)
  }
  // The steps are taken on other pages.
  onShow(async () => {
    const state = await reading
    if (!state || !mayCharge(state)) void read()
  })
  return () => reading ?? read()
}
