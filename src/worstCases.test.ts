// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { readLink, wordsOf as postWords } from '@/components/dynamic/post'
import { isHtml, wordsOf } from '@/components/html'
import { showDocument } from '@/components/media/document'
import { readTarget } from '@/pages/webview/target'
import { RongIMEmoji } from '@/platform/emoji'
import { parseAddress, tidyAddress } from '@/runtime/address'
import { wordsOf as articleWords } from '../server/words'
import { checkEmail, checkHtmlFilter, getAddressCity, getDomain, getUrlKey, idNoFormatCheck, isWebSiteUrl, numFormat } from '@/common/utils'

const readers: Record<string, (text: string) => unknown> = {
  readLink, postWords, isHtml, wordsOf, showDocument, parseAddress, tidyAddress, articleWords, checkHtmlFilter,
  getAddressCity, getDomain, isWebSiteUrl, numFormat, checkEmail, idNoFormatCheck, emoji: RongIMEmoji.symbolToEmoji,
  getUrlKey: (text) => getUrlKey('a', text), readTarget: (text) => readTarget(`?url=http://${text}`),
}
/** What makes an expression that starts anew at each of them read to the end. */
const pieces = [
  '<', '<p ', '<br ', '<style', '</', '&', '&type=', '?', '[', '{"a":', 'a@', 'a.', '1', '1,', ' ', '\n', 'http://', '省', '字', '"',
]

it.each(Object.entries(readers))('%s reads what others wrote in time in proportion to its length', (_, read) => {
  for (const piece of pieces) {
    const text = `${piece.repeat(300_000 / piece.length)}!`
    const start = performance.now()
    read(text)
    expect(performance.now() - start, piece).toBeLessThan(1500)
  }
})
