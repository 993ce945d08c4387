import { toDisplayString as written, vModelText as writable, type DirectiveBinding, type VNode } from 'vue'

/**
 * Templates take their helpers from here. A browser lays out a paragraph in time that can grow with the square of its
 * length, and others may have put anything into a name.
 */
export * from 'vue'

const begin = (text: string, length: number) => text.slice(0, length).replace(/[\ud800-\udbff]$/, '')

export const MOST_DRAWN = 1000

/** `{{ }}` draws the beginning of a text; `LongText` draws the whole. */
export const toDisplayString = (value: unknown) => {
  const text = written(value)
  return text.length > MOST_DRAWN ? `${begin(text, MOST_DRAWN)}...` : text
}

type Field = HTMLInputElement | HTMLTextAreaElement
type Hook = (field: Field, binding: DirectiveBinding, ...nodes: VNode[]) => void

/** A field shows no more of what it is given than one could type into it, but short texts whole. */
const fitted = (hook: unknown): Hook => (field, binding, ...nodes) => {
  const { value } = binding
  const most = field.maxLength < 0 ? Infinity : Math.max(field.maxLength, MOST_DRAWN)
  const isTooLong = typeof value === 'string' && value.length > most
  ;(hook as Hook)(field, isTooLong ? { ...binding, value: begin(value, most) } : binding, ...nodes)
}

export const vModelText = { ...writable, mounted: fitted(writable.mounted), beforeUpdate: fitted(writable.beforeUpdate) }
