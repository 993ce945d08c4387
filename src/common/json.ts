import { parse } from 'lossless-json'

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Reads JSON text with every number as its exact digits, since ids don't fit a double; undefined for other text. */
export const readExact = (text: unknown): unknown => {
  if (typeof text !== 'string') return undefined
  try {
    return parse(text, null, (digits) => digits)
  } catch {
    return undefined
  }
}

/** The same for what must be a record, which may have arrived as one; no text is an empty one. */
export const readRecord = (given: unknown) => {
  const found = isRecord(given) ? given : readExact(given || '{}')
  return isRecord(found) ? found : undefined
}
