const segmenter = new Intl.Segmenter('zh', { granularity: 'grapheme' })
const charactersOf = (text: string) => Array.from(segmenter.segment(text), ({ segment }) => segment)

/** Latin words stay whole; no line begins with a closing mark or ends with an opening one. */
const staysWith = (before: string, next: string) =>
  (/[!-~]$/.test(before) && /^[!-~]/.test(next)) ||
  /^[，。！？、；：）】》」』”’…·%]/.test(next) ||
  /[（【《「『“‘]$/.test(before)

const piecesOf = (text: string) => {
  const pieces: string[] = []
  for (const character of charactersOf(text)) {
    const last = pieces.at(-1)
    if (last && staysWith(last, character)) pieces[pieces.length - 1] = last + character
    else pieces.push(character)
  }
  return pieces
}

type Fits = (line: string) => boolean

/** The text with as much of its end taken away as it needs, and a sign of that. */
export const cutLine = (text: string, fits: Fits) => {
  const characters = charactersOf(text)
  while (characters.length && !fits(`${characters.join('')}…`)) characters.pop()
  return `${characters.join('').trimEnd()}…`
}

/** Breaks a text into lines that fit; what is more than `most` lines is left out, and the last one says so. */
export const breakLines = (text: string, fits: Fits, most = Infinity) => {
  const lines: string[] = []
  for (const paragraph of text.trim().split(/\r?\n/)) {
    let line = ''
    const add = (piece: string) => {
      if (line && !fits((line + piece).trimEnd())) {
        lines.push(line.trimEnd())
        line = ''
      }
      line = line ? line + piece : piece.trimStart()
    }
    for (const piece of piecesOf(paragraph)) {
      // Too long for any line, such as an address.
      if (fits(piece)) add(piece)
      else charactersOf(piece).forEach(add)
    }
    lines.push(line.trimEnd())
    if (lines.length > most) return [...lines.slice(0, most - 1), cutLine(lines[most - 1]!, fits)]
  }
  return lines
}
