import { needsLogin } from '@/common/http'
import { getUserId } from '@/common/session'
import { onShow } from '@/runtime'

/** What could not be read because nobody was signed in is read once somebody is and the page is back in front. */
export const useRetry = (error: () => unknown, retry: () => unknown) =>
  onShow(() => {
    if (getUserId() && needsLogin(error())) retry()
  })
