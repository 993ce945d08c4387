import type { pinyin } from 'pinyin-pro'

/** First letter of a name as one files it; surnames have readings of their own. */
export const initialOf = (read: typeof pinyin, name: string) => {
  const [first = ''] = name
  if (!/\p{Script=Han}/u.test(first)) return first.toUpperCase()
  const [initial = ''] = read(name, { pattern: 'first', toneType: 'none', type: 'array', surname: 'head' })
  return initial.toUpperCase()
}
