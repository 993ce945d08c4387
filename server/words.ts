import { overflowText, withoutTags } from '@/common/utils/text'
import { table } from '@/runtime/table'
import { longest } from '@contracts/lengths'

const marks = table<string>({ nbsp: ' ', lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' })

/** The words of an article, a line for each paragraph. */
export const wordsOf = (html: string) =>
  withoutTags(html
    .replace(/<(style|script)\b[\s\S]*?(<\/\1>|$)/gi, '')
    .replace(/<(?=br\b|\/(p|div|li|h\d|blockquote)>)/gi, '\n<'))
    .replace(/&(nbsp|lt|gt|quot|apos|amp);/g, (_, name: string) => marks[name])
    .replace(/\n{2,}/g, '\n')
    .trim()

/** What lists tell of a text. The whole comes with the page of what it belongs to. */
export const beginningOf = (text: string) => overflowText(text, longest.post)
