import { Fragment, type Node } from 'prosemirror-model'
import type { EditorState } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { linesOf, MOST_TOGETHER, piecesOf } from '../LongText'
import { schema } from './schema'

const cut = (line: Node) => {
  // One character for each place in it.
  const text = line.textBetween(0, line.content.size, '', ({ type }) => (type === schema.nodes.break ? '\n' : ' '))
  let end = 0
  return piecesOf(text).map(({ length }) => line.cut(end, (end += length)))
}

/** A paragraph that a browser would take minutes for becomes several, as its readers see it. */
export const withShortLines = (content: Fragment): Fragment =>
  Fragment.from(content.content.flatMap((node) => {
    if (node.isInline || node.content.size <= MOST_TOGETHER) return node
    return node.isTextblock ? cut(node) : node.copy(withShortLines(node.content))
  }))

/** So much is quickly laid out whole, and so are any number of such lines. */
const SHORT_TEXT = 4 * MOST_TOGETHER
const SHORT_LINE = 200

/** Of a long text, the paragraphs far from the screen aren't laid out yet. */
export const markPieces = ({ doc }: EditorState) => {
  if (doc.content.size <= SHORT_TEXT) return null
  const pieces: Decoration[] = []
  doc.descendants(({ isTextblock, nodeSize }, pos) => {
    if (isTextblock && nodeSize > SHORT_LINE) {
      pieces.push(Decoration.node(pos, pos + nodeSize, { class: 'piece', style: `--lines: ${linesOf(nodeSize)}` }))
    }
    return !isTextblock
  })
  return DecorationSet.create(doc, pieces)
}
