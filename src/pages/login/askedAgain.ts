import { getPages, usePage, type Page } from '@/runtime'

/** To which somebody last went back without signing in. */
let last: { page?: Page; at: number } | undefined

/**
 * Some pages need a login as soon as they are seen. Whoever has gone back to one and is asked again by it would
 * never get past. One that asks later, as of a form that is sent, is gone back to as before.
 */
export const useAskedAgain = () => {
  const page = usePage()
  const opened = Date.now()
  return () => {
    const pages = getPages()
    const below = pages[pages.indexOf(page) - 1]
    const isAgain = !!below && below === last?.page && opened - last.at < 3000
    last = { page: below, at: Date.now() }
    return isAgain
  }
}
