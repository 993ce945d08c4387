/*
 * Checks which outside address is read from the page's own, and that anything but http and https
 * gives none.
 */
import { expect, it, vi } from 'vitest'
import { readTarget } from './target'

vi.mock('@/runtime', async () => import('@/runtime/address'))

const link = 'https://shop.example/a?id=1&from=b%20c#top'

// In the bare case linkId and type are taken off the end, while from=b%20c stays as part of the
// address.
it.each([
  ['encoded', `url=${encodeURIComponent(link)}&type=link`, link],
  ['after other values', `type=link&url=${encodeURIComponent(link)}`, link],
  ['passed as it is', `url=${link.replace('#top', '')}&type=link&linkId=7`, link.replace('#top', '')],
  ['with a broken code in it', 'url=https%3A%2F%2Fshop.example%2F100%', undefined],
  ['a script', `url=${encodeURIComponent('javascript:alert(1)')}`, undefined],
  ['a file', 'url=file%3A%2F%2F%2Fetc%2Fpasswd', undefined],
  ['missing', 'type=link', undefined],
])('reads the outside address: %s', (_, query, expected) => {
  expect(readTarget(`/pages/webview/index?${query}`)?.href).toBe(expected)
})
