import type { Config } from 'dompurify'
import { tagsEnd, withoutTags } from '@/common/utils/text'
import { isTangled } from './tangled'

// The one rule for HTML that other people wrote: it may look like a text, and do nothing.

/** What holds lines or other boxes. Without those that web pages use, their lines would run together. */
export const boxTags = [
  ...['div', 'blockquote', 'section', 'article', 'aside', 'header', 'footer', 'main', 'center', 'address'],
  ...['figure', 'figcaption', 'dl', 'dt', 'dd'],
]

export const config = {
  ALLOWED_TAGS: [
    ...boxTags,
    ...['p', 'br', 'hr', 'span', 'pre', 'code', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6'],
    ...['b', 'strong', 'i', 'em', 'u', 'ins', 's', 'strike', 'del', 'sub', 'sup', 'small', 'font'],
    ...['ol', 'ul', 'li', 'table', 'thead', 'tbody', 'tfoot', 'tr', 'th', 'td', 'a', 'img'],
  ],
  ALLOWED_ATTR: [
    ...['class', 'style', 'dir', 'align', 'color', 'size', 'face', 'colspan', 'rowspan', 'start'],
    ...['href', 'src', 'alt', 'title', 'width', 'height', 'data-list', 'data-checked'],
  ],
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
} satisfies Config

const tag = new RegExp(`</?(${config.ALLOWED_TAGS.join('|')})(\\s[^>]*|/)?>`, 'i')

/** Whether a text holds tags; one without any is shown as it was typed, a name in <brackets> included. */
export const isHtml = (text: string) => tag.test(text.slice(0, tagsEnd(text)))

/** What a text says, in one line; its tags never count. */
export const wordsOf = (html: string) => {
  if (!isHtml(html)) return html
  if (isTangled(html)) return withoutTags(html)
  const spaced = html.replace(/<(br|\/(p|li|h\d|div|td))\b/gi, ' $&')
  return (new DOMParser().parseFromString(spaced, 'text/html').body.textContent ?? '').replace(/\s+/g, ' ').trim()
}
