import { Fragment, type Node } from 'prosemirror-model'
import type { EditorState } from 'prosemirror-state'
import { Decoration, DecorationSet } from 'prosemirror-view'
import { asPiece, MOST_TOGETHER, piecesOf, SHORT_LINE, SHORT_TEXT } from '../LongText'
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

/** Of a long text, the paragraphs far from the screen aren't laid out yet. */
export const markPieces = ({ doc }: EditorState) => {
  if (doc.content.size <= SHORT_TEXT) return null
  const pieces: Decoration[] = []
  doc.descendants(({ isTextblock, nodeSize }, pos) => {
    if (isTextblock && nodeSize > SHORT_LINE) pieces.push(Decoration.node(pos, pos + nodeSize, asPiece(nodeSize)))
    return !isTextblock
  })
  return DecorationSet.create(doc, pieces)
}
