import { storage } from '@/platform/storage'

// The feed that was read as the app last started here is asked for again by index.html, while the scripts still come.

const feed = '/api/find/dynamic-list'
/** Who reads the feed later wants it as it is then. */
const isStart = () => performance.now() < 10_000
const startedAt = globalThis.location?.pathname

interface Request {
  url: string
  init: { method: string; headers: Record<string, string>; body?: string }
}

declare global {
  interface Window {
    ahead?: Request & { answer: Promise<Response> }
  }
}

const isSame = (one: Request, { url, init: { body, headers } }: Request) =>
  one.url === url && one.init.body === body && one.init.headers.TOKEN === headers.TOKEN

let isFirst = true

/** The answer to this request where it is on its way already. */
export const askedAhead = (request: Request) => {
  if (!isFirst || !request.url.endsWith(feed)) return undefined
  isFirst = false
  const { ahead } = window
  delete window.ahead
  if (!isStart()) return undefined
  if (ahead && isSame(ahead, request)) return ahead.answer
  storage.set('ahead', { ...request, page: startedAt })
}
