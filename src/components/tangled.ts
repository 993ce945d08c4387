import { tagsEnd } from '@/common/utils/text'

/** A whole tag, or what stands between tags, written so that nobody can read it in two ways. */
const part = /<(\/?)([a-z][a-z\d]*)(?:\s+[^\s"'<>=/]+(?:=(?:"[^"]*"|'[^']*'|[^\s"'<>`=]+))?)*\s*\/?>|<!--[^<>]*-->|<(?![a-z/!?])|[^<]+/giy
const alone = new Set(['br', 'hr', 'img', 'input', 'wbr', 'col', 'source'])
/** Rows that end where the next one begins. */
const rows = new Set(['p', 'li'])
const MOST_WORK = 5_000_000

/**
 * Whether tags stand so deep in each other that a browser would take minutes: it opens a format that nobody has closed
 * anew in each paragraph. An end counts only where it surely closes what was opened last.
 */
export const isTangled = (html: string) => {
  const open: string[] = []
  let [work, end] = [0, 0]
  for (const [text, slash, given] of html.matchAll(part)) {
    end += text.length
    if (!given) continue
    const name = given.toLowerCase()
    if (open.at(-1) === name && (slash || rows.has(name))) open.pop()
    if (!slash && !alone.has(name)) open.push(name)
    work += open.length ** 2
  }
  // What can't be read for certain may open all that it names, and close nothing.
  let depth = open.length
  for (const _ of html.slice(end, tagsEnd(html)).matchAll(/<\/?[a-z]/gi)) work += ++depth ** 2
  return work > MOST_WORK
}
