import { tagsEnd } from '@/common/utils/text'

/** A whole tag, or what stands between tags, written so that nobody can read it in two ways. */
const part = /<(\/?)([a-z][a-z\d]*)(?:\s+[^\s"'<>=/]+(?:=(?:"[^"]*"|'[^']*'|[^\s"'<>`=]+))?)*\s*\/?>|<!--[^<>]*-->|<(?![a-z/!?])|[^<]+/giy
const alone = new Set(['br', 'hr', 'img', 'input', 'wbr', 'col', 'source'])
/** Rows that end where the next one begins. */
const rows = new Set(['p', 'li'])
const MOST_WORK = 5_000_000
/** Names of tags and attributes. The longest text that somebody writes has fewer. */
const MOST_NAMES = 50_000

/** What a browser reads as a comment. Taking one out costs as much as many tags. */
const comment = /<(?:[!?]|\/[^a-z])/gi
const COMMENT = 10

const countIn = (words: string) => words.split(/[\s/"']+/).length

/**
 * Whether a browser would take long, up to minutes, for the tags: for very many, for one with very many attributes, or
 * where they stand so deep in each other that it opens a format that nobody has closed anew in each paragraph. An end
 * counts only where it surely closes what was opened last.
 */
export const isTangled = (html: string) => {
  const open: string[] = []
  let [work, names, end] = [0, COMMENT * (html.match(comment)?.length ?? 0), 0]
  for (const [text, slash, given] of html.matchAll(part)) {
    end += text.length
    if (!given) continue
    const own = slash ? 0 : countIn(text.replace(/"[^"]*"|'[^']*'/g, ''))
    names += own
    if (own > 100 || names > MOST_NAMES) return true
    const name = given.toLowerCase()
    if (open.at(-1) === name && (slash || rows.has(name))) open.pop()
    if (!slash && !alone.has(name)) open.push(name)
    work += open.length ** 2
  }
  // What can't be read for certain may open all that it names, and close nothing.
  const rest = html.slice(end, tagsEnd(html))
  // Attributes can't be told from a paragraph's words there.
  if (rest.split('>').some((words) => countIn(words) > 500)) return true
  let depth = open.length
  for (const _ of rest.matchAll(/<\/?[a-z]/gi)) work += ++depth ** 2
  return work > MOST_WORK || names > MOST_NAMES
}
