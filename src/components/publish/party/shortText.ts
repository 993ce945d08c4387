// Of 1,500 sessions most sell the same. In this JSON a list of ticket kinds stands once; where it comes again, its
// number does. Read from it, the sessions share their lists, so these are only ever replaced.

const key = 'ticketTypeList'

export const writeShort = (value: unknown) => {
  const numbers = new Map<string, number>()
  const known = new Map<unknown, number>()
  return JSON.stringify(value, (name, part: unknown) => {
    if (name !== key || !Array.isArray(part)) return part
    if (known.has(part)) return known.get(part)
    const text = JSON.stringify(part)
    const isNew = !numbers.has(text)
    if (isNew) numbers.set(text, numbers.size)
    known.set(part, numbers.get(text)!)
    return isNew ? part : numbers.get(text)
  })
}

export const readShort = (text: string): unknown => {
  const lists: unknown[] = []
  return JSON.parse(text, (name, part: unknown) => {
    if (name !== key) return part
    if (typeof part === 'number') return lists[part]
    lists.push(part)
    return part
  })
}
