import { parse } from 'lossless-json'

/** Reads JSON text with every number as its exact digits, since ids don't fit a double; undefined for other text. */
export const readExact = (text: unknown): unknown => {
  if (typeof text !== 'string') return undefined
  try {
    return parse(text, null, (digits) => digits)
  } catch {
    return undefined
  }
}
