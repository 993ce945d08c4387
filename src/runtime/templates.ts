import { toDisplayString as written, vModelText as writable, type DirectiveBinding, type VNode } from 'vue'

/**
 * Templates take their helpers from here. A browser lays out a paragraph in time that can grow with the square of its
 * length, and others may have put anything into a name.
 */
export * from 'vue'

const begin = (text: string, length: number) => text.slice(0, length).replace(/[\ud800-\udbff]$/, '')

const MOST_DRAWN = 1000

/** `{{ }}` draws the beginning of a text; `LongText` draws the whole. */
export const toDisplayString = (value: unknown) => {
  const text = written(value)
  return text.length > MOST_DRAWN ? `${begin(text, MOST_DRAWN)}...` : text
}

type Field = HTMLInputElement | HTMLTextAreaElement
type Hook = (field: Field, binding: DirectiveBinding, ...nodes: VNode[]) => void

/** More than anybody has written into a field, and still quickly laid out. */
const MOST_IN_FIELD = 10_000

/** What a field doesn't show of a text would be lost with the first letter typed. One without a length holds its writer's own. */
const fitted = (hook: unknown): Hook => (field, binding, ...nodes) => {
  const { value } = binding
  const isTooLong = typeof value === 'string' && field.maxLength >= 0 && value.length > MOST_IN_FIELD
  ;(hook as Hook)(field, isTooLong ? { ...binding, value: begin(value, MOST_IN_FIELD) } : binding, ...nodes)
}

export const vModelText = { ...writable, mounted: fitted(writable.mounted), beforeUpdate: fitted(writable.beforeUpdate) }
