import { MOST_TOGETHER, piecesOf } from './LongText'

/** What a tag weighs, in characters. */
const TAG = 10
const weights = new WeakMap<Node, number>()

/** How much there is to lay out. */
const weigh = (node: Node) => {
  const known = weights.get(node)
  if (known !== undefined) return known
  let weight = node.nodeType === 1 ? TAG : (node.nodeValue ?? '').length
  for (const child of node.childNodes) weight += weigh(child)
  weights.set(node, weight)
  return weight
}

/** What is too heavy by itself comes in parts, each inside the same tag. */
const partsOf = (node: Node): Node[] => {
  if (weigh(node) <= MOST_TOGETHER) return [node]
  return node.nodeType === 1 ? split(node as Element) : piecesOf(node.nodeValue ?? '').map((text) => new Text(text))
}

const split = (element: Element) => {
  const pieces: Element[] = []
  let room = 0
  for (const part of [...element.childNodes].flatMap(partsOf)) {
    const before = pieces.at(-1)
    // The end of a line stays with it.
    const most = part.nodeName === 'BR' ? room + TAG : room
    if (!before || weigh(part) > most) {
      const piece = element.cloneNode(false) as Element
      if (piece instanceof HTMLOListElement && before) piece.start = (before as HTMLOListElement).start + before.children.length
      room = MOST_TOGETHER
      // A line begun there goes on here.
      const lineEnd = before?.querySelector(':scope > br:last-of-type')
      while (lineEnd?.nextSibling) {
        room -= weigh(lineEnd.nextSibling)
        piece.append(lineEnd.nextSibling)
      }
      pieces.push(piece)
    }
    pieces.at(-1)!.append(part)
    room -= weigh(part)
  }
  return pieces
}

/** Clean HTML as it is shown: a long one in pieces, each of which is quickly laid out. */
export const inPieces = (html: string) => {
  if (html.length <= MOST_TOGETHER) return html
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  if (weigh(body) <= MOST_TOGETHER) return html
  return split(body).map(({ innerHTML }) => `<div class="piece">${innerHTML}</div>`).join('')
}
