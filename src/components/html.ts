import createPurifier, { type Config } from 'dompurify'
import { tagsEnd } from '@/common/utils/text'

// The one rule for HTML that other people wrote: it may look like a text, and do nothing.

/** What holds lines or other boxes. Without those that web pages use, their lines would run together. */
export const boxTags = [
  ...['div', 'blockquote', 'section', 'article', 'aside', 'header', 'footer', 'main', 'center', 'address'],
  ...['figure', 'figcaption', 'dl', 'dt', 'dd'],
]

const config = {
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

/** What editors set on text and pictures. Nothing here moves an element out of its place. */
const styles = [
  ...['color', 'background-color', 'font-family', 'font-size', 'font-style', 'font-weight', 'line-height'],
  ...['letter-spacing', 'text-align', 'text-decoration', 'text-decoration-line', 'text-indent', 'direction'],
  ...['vertical-align', 'list-style-type', 'white-space', 'width', 'height', 'max-width', 'display'],
  ...['margin-top', 'margin-right', 'margin-bottom', 'margin-left'],
  ...['padding-top', 'padding-right', 'padding-bottom', 'padding-left'],
]

/** Classes of the editors; any other could borrow the look of the app's own buttons. */
const isEditorClass = (name: string) => name.startsWith('ql-') || name === 'marginTopImg'

const cleanStyle = (style: CSSStyleDeclaration) =>
  styles
    .map((name) => [name, style.getPropertyValue(name)] as const)
    .filter(([, value]) => value && !/url|image|var|[\\<]/i.test(value))
    .map(([name, value]) => `${name}: ${value};`)
    .join(' ')

const setOrRemove = (element: Element, name: string, value: string) => {
  if (value) element.setAttribute(name, value)
  else element.removeAttribute(name)
}

const makePurifier = () => {
  const purifier = createPurifier(window)
  purifier.addHook('afterSanitizeAttributes', (element) => {
    if (!(element instanceof HTMLElement)) return
    if (element.hasAttribute('style')) setOrRemove(element, 'style', cleanStyle(element.style))
    if (element.hasAttribute('class')) {
      setOrRemove(element, 'class', [...element.classList].filter(isEditorClass).join(' '))
    }
    if (!/^https?:\/\//i.test(element.getAttribute('href') ?? '')) element.removeAttribute('href')
  })
  return purifier
}

let purifier: ReturnType<typeof makePurifier> | undefined

/** HTML of other people, fit to be shown or loaded into an editor. */
export const cleanHtml = (html: string | null | undefined) => {
  purifier ??= makePurifier()
  return purifier.sanitize(html ?? '', config) as string
}

const tag = new RegExp(`</?(${config.ALLOWED_TAGS.join('|')})(\\s[^>]*|/)?>`, 'i')

/** Whether a text holds tags; one without any is shown as it was typed, a name in <brackets> included. */
export const isHtml = (text: string) => tag.test(text.slice(0, tagsEnd(text)))

/** What a text says, in one line; its tags never count. */
export const wordsOf = (html: string) => {
  if (!isHtml(html)) return html
  const spaced = html.replace(/<(br|\/(p|li|h\d|div|td))\b/gi, ' $&')
  return (new DOMParser().parseFromString(spaced, 'text/html').body.textContent ?? '').replace(/\s+/g, ' ').trim()
}
