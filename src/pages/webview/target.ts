import { readUrl } from '@/common/url'
import { decode } from '@/runtime'

/**
 * The outside address in the page's own. Senders encode it whole; one that was passed as it is goes on
 * to the end, its own query included, but for what this page's opener adds.
 */
export const readTarget = (address: string) => {
  const given = /[?&]url=(.*)$/.exec(address)?.[1] ?? ''
  const isBare = /^https?:\/\//i.test(given)
  const parts = given.split('&')
  while (/^(type|linkId)=/.test(parts.at(-1)!)) parts.pop()
  const text = isBare ? parts.join('&') : decode(parts[0])
  const url = readUrl(text)
  return url?.protocol === 'http:' || url?.protocol === 'https:' ? url : undefined
}
