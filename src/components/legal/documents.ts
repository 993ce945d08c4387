import { env } from '@/common/config'

const texts = import.meta.glob<string>('./texts/*.txt', { query: '?raw', import: 'default' })

/** A line of a document, by its place in it. */
export interface Line {
  kind: 'title' | 'heading' | 'text'
  text: string
}

/** The first line is the title; headings are numbered in Chinese, the rest is running text. */
export const readLines = (document: string): Line[] =>
  document
    .trim()
    .split('\n')
    .map((line, index) => {
      const text = line.replace(/\{(\w+)\}/g, (_, name: keyof typeof env) => String(env[name]))
      const isHeading = /^[一二三四五六七八九十]+、|^摘要$/.test(text)
      return { kind: !index ? 'title' : isHeading ? 'heading' : 'text', text }
    })

export const loadDocument = async (name: string) => readLines((await texts[`./texts/${name}.txt`]?.()) ?? '')
