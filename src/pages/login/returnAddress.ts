import { readUrl } from '@/common/url'
import { routes } from '@/routes'
import { parseAddress } from '@/runtime'

/**
 * The address to return to after a browser sign-in comes from outside, so only one of the app's own
 * pages counts. It may be written with the site's own address in front or without the leading slash.
 */
export const ownAddress = (given: string, origin: string) => {
  const url = readUrl(given, `${origin}/`)
  if (!url || url.origin !== origin) return ''
  const address = url.pathname + url.search
  return parseAddress(address).route in routes ? address : ''
}
