import { getPages, usePage, type Page } from '@/runtime'

/** To which somebody last went back without signing in, until something is tapped there. */
let last: Page | undefined

/**
 * Some pages need a login as soon as they are seen. Whoever has gone back to one and is asked again by it would
 * never get past. Whoever is asked because of a tap goes back to it as before.
 */
export const useAskedAgain = () => {
  const pages = getPages()
  const below = pages[pages.indexOf(usePage()) - 1]
  const isAgain = !!below && below === last
  return () => {
    last = below
    addEventListener('click', () => (last = undefined), { capture: true, once: true })
    return isAgain
  }
}
