import { htmlDecode } from '@/common/utils'

// A description in blocks: a list of texts and pictures, stored as JSON text.

export interface TextBlock {
  type: 'text'
  /** As typed, with quotation marks, tabs and angle brackets as entities. */
  data: string
}

export interface ImageBlock {
  type: 'img'
  data: { url: string; name: string; width: number | string; height: number | string }
}

export type Block = TextBlock | ImageBlock

/** What can be shown of a block; what was stored by others can be anything. */
export type ShownBlock = { text: string } | { url: string; width: number; height: number }

/** What others stored may be no JSON. */
export const readJson = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** What others have nested too deeply can be read, but not written. */
const writeJson = (value: unknown) => {
  try {
    return JSON.stringify(value)
  } catch {
    return ''
  }
}

export const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** The text of a block as its writer typed it. */
export const typedText = (data: string) => htmlDecode(data).replaceAll('&nbsp;', '\u00a0')

const asText = (value: unknown) => {
  if (typeof value === 'string') return typedText(value)
  return value === null || value === undefined ? '' : writeJson(value)
}

export const showBlock = (block: unknown): ShownBlock => {
  if (!isRecord(block)) return { text: asText(block) }
  const { type, data } = block
  if (type === 'img' && isRecord(data) && typeof data.url === 'string' && data.url) {
    return { url: data.url, width: Number(data.width) || 0, height: Number(data.height) || 0 }
  }
  return { text: asText('data' in block ? data : block) }
}

/** Whether a description is a list of blocks, and neither HTML nor plain text. */
export const isDocument = (content: string) => Array.isArray(readJson(content))

/** The blocks of a description; one that is no document is a single text. */
export const showDocument = (content: string | null | undefined): ShownBlock[] => {
  const value = readJson(content ?? '')
  if (isRecord(value)) return Object.values(value).map(showBlock)
  return [{ text: asText(content) }]
}

/** The blocks of a stored document, whole and in order; anything else starts an empty one. */
export const readBlocks = (describe: unknown): Block[] => {
  const value = typeof describe === 'string' ? readJson(describe) : undefined
  return Array.isArray(value) ? (value as Block[]) : []
}
