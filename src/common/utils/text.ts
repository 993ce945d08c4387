export type Text = string | null | undefined

export const trim = (text: string, mode = 'both') => {
  switch (mode) {
    case 'both':
      return text.trim()
    case 'left':
      return text.trimStart()
    case 'right':
      return text.trimEnd()
    case 'all':
      return text.replace(/\s+/g, '')
    default:
      return text
  }
}

/**
 * The end of the last tag. An expression that looks for tags stops there: behind it, each "<" of somebody's text
 * would make it read to the end and find nothing, which takes minutes where there are many.
 */
export const tagsEnd = (html: string) => html.lastIndexOf('>') + 1

export const withoutTags = (html: string) =>
  html.slice(0, tagsEnd(html)).replace(/<[^>]*>/g, '') + html.slice(tagsEnd(html))

/** The words of a rich text; empty when it holds nothing to read. */
export const checkHtmlFilter = (html: Text) =>
  withoutTags(html ?? '')
    .trim()
    .replace('&nbsp;', '')

const marks = [
  ["'", '&apos;'],
  ['"', '&quot;'],
  ['\t', '&nbsp;&nbsp;'],
  ['<', '&lt;'],
  ['>', '&gt;'],
] as const

export const htmlEncode = (text: Text) =>
  marks.reduce((result, [mark, code]) => result.replaceAll(mark, code), text ?? '')

export const htmlDecode = (text: Text) =>
  marks.reduce((result, [mark, code]) => result.replaceAll(code, mark), text ?? '')

export const overflowText = (text: Text, n?: number) => {
  if (!text || !n || text.length <= n) return text ?? ''
  // Counted by whole characters: a cut through an emoji would leave a broken one.
  const characters = [...text.slice(0, 2 * n + 2)]
  return characters.length > n ? `${characters.slice(0, n).join('')}...` : text
}

export const enterBR = (text: Text) => (text ?? '').replace(/[\u21b5\n]/g, '<br/>')

export const enterRemove = (text: Text) => (text ?? '').replace(/[\u21b5\n\r]/g, '')

export const getLength = (value: unknown) => String(value ?? '').length

export const getTwoSubString = (head: Text, text: Text) => Boolean(head && text?.startsWith(head))

export const checkSplit = (list: Text, n: number) => {
  if (!list) return false
  return n > 0 ? list.split(',').slice(0, n).join(',') : list
}

/** Names joined by ",", no more than anybody chooses. */
export const tagsIn = (list: Text) => (list ?? '').slice(0, 1000).split(',').filter(Boolean)

export const defaultAvatar = '/static/img/default/avatar.jpg'
export const setUserAvatar = (url: Text) => url || defaultAvatar

/** A whole number from min to max, both included. */
export const random = (min: number, max: number) =>
  min >= 0 && max > 0 && max >= min ? min + Math.floor(Math.random() * (max - min + 1)) : 0

export const deepClone = <T>(value: T): T => {
  if (Array.isArray(value)) return value.map(deepClone) as T
  if (value instanceof Date) return new Date(value) as T
  // A file has no members to copy and never changes.
  if (typeof value !== 'object' || value === null || value instanceof Blob) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, deepClone(member)])) as T
}

export const base64Encode = (text: string) => btoa(encodeURI(text))

export const base64Decode = (text: string) => decodeURI(atob(text))
