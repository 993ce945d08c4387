import { storedToken } from './session'

/** One answer for all who ask for the same within its lifetime; after a failure the next one asks again. */
export const remembered = <T>(read: (key: string) => Promise<T>, lifetime = 20_000) => {
  const answers = new Map<string, { answer: Promise<T>; end: number }>()
  return (key: string) => {
    const now = Date.now()
    // In the order in which they were asked for.
    for (const [old, { end }] of answers) {
      if (end > now) break
      answers.delete(old)
    }
    // What is answered depends on who asks.
    const name = `${storedToken()} ${key}`
    const known = answers.get(name)
    if (known) return known.answer
    const answer = read(key)
    const entry = { answer, end: now + lifetime }
    answers.set(name, entry)
    answer.catch(() => {
      if (answers.get(name) === entry) answers.delete(name)
    })
    return answer
  }
}

/** For an endpoint that takes several ids: what the parts of a screen ask for at the same time goes as one request. */
export const together = <T>(read: (ids: string[]) => Promise<T[]>, idOf: (row: T) => string, { wait = 10, most = 50 } = {}) => {
  let waiting: { ids: Set<string>; answer: Promise<Map<string, T>> } | undefined
  const begin = () => {
    const ids = new Set<string>()
    const answer = new Promise((resolve) => setTimeout(resolve, wait)).then(async () => {
      if (waiting?.ids === ids) waiting = undefined
      return new Map((await read([...ids])).map((row) => [idOf(row), row]))
    })
    return (waiting = { ids, answer })
  }
  return async (id: string) => {
    const request = waiting && (waiting.ids.has(id) || waiting.ids.size < most) ? waiting : begin()
    request.ids.add(id)
    return (await request.answer).get(id)
  }
}
