import { h, type FunctionalComponent } from 'vue'
import { longest } from '@contracts/lengths'

/** Whatever people can write as one text stands in one piece. */
export const MOST_TOGETHER = longest.message

/** Cuts a text at the ends of its lines, and inside of a line only where that is longer still. */
export const piecesOf = (text: string) => {
  const pieces: string[] = []
  for (let start = 0; start < text.length; start += pieces.at(-1)!.length) {
    const next = text.slice(start, start + MOST_TOGETHER)
    const isLast = start + MOST_TOGETHER >= text.length
    pieces.push(isLast ? next : next.slice(0, next.lastIndexOf('\n') + 1) || next.replace(/[\ud800-\udbff]$/, ''))
  }
  return pieces
}

/** So much in all is quickly laid out, and so are any number of such lines. */
export const SHORT_TEXT = 4 * MOST_TOGETHER
export const SHORT_LINE = 200

/** For an element of so many characters: it only keeps room for them until it comes near the screen. */
export const asPiece = (length: number) => ({ class: 'piece', style: `--lines: ${Math.ceil(length / 20)}` })

/** A text of any length, whole: what is far from the screen isn't laid out yet. */
export const LongText: FunctionalComponent<{ text?: string | null }> = ({ text }) =>
  text && text.length > MOST_TOGETHER
    ? piecesOf(text).map((piece) => h('span', asPiece(piece.length), piece))
    : text
LongText.props = ['text']
