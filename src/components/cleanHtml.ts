import createPurifier from 'dompurify'
import { withoutTags } from '@/common/utils/text'
import { config } from './html'
import { isTangled } from './tangled'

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

/** A browser asks the system for each font that is named, and lays out each column that a cell spans. */
const MOST_FONTS = 100
const MOST_COLUMNS = 30
/** Of the text that is being cleaned. */
const fonts = new Set<string>()

const lighten = (element: HTMLElement) => {
  if (element instanceof HTMLTableCellElement && element.colSpan > MOST_COLUMNS) element.colSpan = MOST_COLUMNS
  const named = `${element.style.fontFamily},${element.getAttribute('face') ?? ''}`
  for (const font of named.split(',')) fonts.add(font)
  if (fonts.size <= MOST_FONTS) return
  element.style.removeProperty('font-family')
  element.removeAttribute('face')
}

const makePurifier = () => {
  const purifier = createPurifier(window)
  purifier.addHook('afterSanitizeAttributes', (element) => {
    if (!(element instanceof HTMLElement)) return
    lighten(element)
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
  fonts.clear()
  const given = html ?? ''
  return purifier.sanitize(isTangled(given) ? withoutTags(given) : given, config) as string
}
