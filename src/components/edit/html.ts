import { DOMParser as Reader, DOMSerializer, Fragment, type Node } from 'prosemirror-model'
import { cleanHtml } from '../cleanHtml'
import { isHtml } from '../html'
import { isDocument, showDocument } from '../media/document'
import { withShortLines } from './longLines'
import { blockTags, schema, type Attributes } from './schema'

/** How wide pictures without a width of their own stand in the editor; it never leaves it. */
const usualWidth = '90%'

const reader = Reader.fromSchema(schema)
const writer = new DOMSerializer(
  {
    ...DOMSerializer.nodesFromSchema(schema),
    // Told apart until it is known where they end up.
    line: ({ attrs }) => [(attrs.tag as string) || 'bare-line', attrs.attributes as Attributes, 0],
  },
  DOMSerializer.marksFromSchema(schema),
)

/** A document outside the page: its pictures are not loaded, its code would not run. */
const makeBody = (html = '') => new DOMParser().parseFromString(html, 'text/html').body

const escape = (text: string) => {
  const body = makeBody()
  body.textContent = text
  return body.innerHTML
}

const fromLines = (text: string) =>
  text
    .replaceAll('\t', '\u00a0\u00a0')
    .replace(/ (?= )/g, '\u00a0')
    .split('\n')
    .map((line) => `<p>${escape(line)}</p>`)
    .join('')

const fromBlocks = (content: string) =>
  showDocument(content)
    .map((block) => ('url' in block ? `<p><img src="${escape(block.url).replaceAll('"', '&quot;')}"></p>` : fromLines(block.text)))
    .join('')

/** Older descriptions are lists of blocks, or plain text. */
const toHtml = (content: string) => {
  if (isDocument(content)) return cleanHtml(fromBlocks(content))
  return isHtml(content) ? cleanHtml(content) : fromLines(content)
}

const changeLines = (content: Fragment, change: (line: Node) => Node): Fragment =>
  Fragment.from(content.content.map((node) => {
    if (node.isLeaf) return node
    return node.isTextblock ? change(node) : node.copy(changeLines(node.content, change))
  }))

const endsInBreak = ({ lastChild }: Node) => lastChild?.type === schema.nodes.break

// In HTML a break that ends a line shows nothing and only gives an empty one its height; on the sheet each break is seen.
const withoutEnd = (line: Node) => (endsInBreak(line) ? line.cut(0, line.content.size - 1) : line)
const withEnd = (line: Node) =>
  line.childCount && !endsInBreak(line) ? line : line.copy(line.content.addToEnd(schema.nodes.break.create()))

/** What was read from HTML, as it can be written on. */
export const asWritten = (content: Fragment) => withShortLines(changeLines(content, withoutEnd))

export const readHtml = (content: string): Node => {
  const body = makeBody(toHtml(content))
  for (const image of body.querySelectorAll('img:not([width])')) image.setAttribute('width', usualWidth)
  const doc = reader.parse(body)
  return doc.copy(asWritten(doc.content))
}

const unwrapLines = (body: HTMLElement) => {
  for (const line of body.querySelectorAll('bare-line')) {
    const before = line.previousSibling
    // Next to other bare text, or on its own, a line needs an element.
    const isBare = line.parentElement !== body && !line.attributes.length && (!before || (before as Element).matches?.(blockTags))
    if (isBare) {
      line.replaceWith(...line.childNodes)
      continue
    }
    const paragraph = body.ownerDocument.createElement('p')
    for (const { name, value } of line.attributes) paragraph.setAttribute(name, value)
    paragraph.append(...line.childNodes)
    line.replaceWith(paragraph)
  }
}

/** Outside of code, several spaces would shrink to one, and so would the end of a line. */
const keepSpaces = (body: HTMLElement) => {
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  const found: Text[] = []
  while (texts.nextNode()) found.push(texts.currentNode as Text)
  for (const text of found) {
    if (text.parentElement?.closest('pre')) continue
    const [first = '', ...more] = text.data.replace(/ (?= )/g, '\u00a0').split('\n')
    text.data = first
    text.after(...more.flatMap((line) => [body.ownerDocument.createElement('br'), line]))
  }
}

export const writeHtml = (node: Node) => {
  const body = makeBody()
  writer.serializeFragment(changeLines(node.content, withEnd), { document: body.ownerDocument }, body)
  unwrapLines(body)
  for (const image of body.querySelectorAll(`img[width="${usualWidth}"]`)) image.removeAttribute('width')
  keepSpaces(body)
  const html = body.innerHTML
  return html === '<p><br></p>' ? '' : html
}
