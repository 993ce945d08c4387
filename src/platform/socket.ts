import { ChatError, LONGEST_REQUEST } from '@contracts/chat'
import { storage } from './storage'

/*
 * The one connection on which chat, push notices and the local server's own notices arrive. It is made when
 * somebody first needs it, and made again whenever it breaks.
 */

export interface SocketError {
  code: number
  message: string
}

type Answer = { id: number; data?: unknown; error?: SocketError }
type Notice = { kind: string; [field: string]: unknown }

const ANSWER_TIME = 10_000
const LONGEST_PAUSE = 30_000
const lost: SocketError = { code: ChatError.LOST, message: 'the connection is gone' }
const tooLong: SocketError = { code: ChatError.REFUSED, message: 'too long' }

const listeners = new Map<string, Set<(notice: never) => void>>()
const unanswered = new Map<number, (answer: Answer) => void>()

let address = ''
let live: Promise<WebSocket> | undefined
let asked = 0
let pause = 1000
let retry: ReturnType<typeof setTimeout> | undefined
/** When the other side was last heard of. */
let heard = 0
/** Ends the present connection, if there is one; who waits for an answer learns that it is lost. */
let giveUp = () => {}

export const newId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), (byte) => byte.toString(16).padStart(2, '0')).join('')

/** Names this installation of the app to the push service. */
export const clientId = () => {
  const known = storage.get<string>('push_clientid')
  if (known) return known
  const fresh = newId()
  storage.set('push_clientid', fresh)
  return fresh
}

const tell = (notice: Notice) => {
  for (const listener of [...(listeners.get(notice.kind) ?? [])]) listener(notice as never)
}

const receive = (text: string) => {
  heard = Date.now()
  const message = JSON.parse(text) as Answer | Notice
  if ('kind' in message) return tell(message)
  unanswered.get(message.id)?.(message)
}

const connect = () =>
  (live ??= new Promise<WebSocket>((resolve, reject) => {
    clearTimeout(retry)
    const url = new URL(address, location.href)
    url.protocol = url.protocol.replace('http', 'ws')
    url.searchParams.set('clientId', clientId())
    const socket = new WebSocket(url)
    const end = () => {
      giveUp = () => {}
      // Closing a dead connection takes its time; whatever it still says comes too late.
      socket.onopen = socket.onmessage = socket.onclose = null
      socket.close()
      live = undefined
      reject(lost)
      for (const answer of [...unanswered.values()]) answer({ id: 0, error: lost })
      tell({ kind: 'close' })
      retry = setTimeout(reconnect, pause)
      pause = Math.min(pause * 2, LONGEST_PAUSE)
    }
    giveUp = end
    socket.onopen = () => {
      pause = 1000
      resolve(socket)
      tell({ kind: 'open' })
    }
    socket.onmessage = ({ data }) => receive(String(data))
    socket.onclose = end
  }))

const reconnect = () => void connect().catch(() => {})

/** A connection doesn't outlive the network on which it was made, but may not notice for minutes. */
const renew = () => {
  giveUp()
  reconnect()
}

export const socket = {
  /** The first address holds. */
  open(url: string) {
    if (address) return
    address = url
    addEventListener('online', renew)
    addEventListener('offline', renew)
    reconnect()
  },

  /** Rejects with a `SocketError`, 30001 where the service can't be reached. */
  async ask<T>(name: string, data: object = {}): Promise<T> {
    const id = ++asked
    const text = JSON.stringify({ id, ask: name, data })
    if (new Blob([text]).size > LONGEST_REQUEST) throw tooLong
    const began = Date.now()
    const answer = await new Promise<Answer>((resolve) => {
      const timer = setTimeout(() => {
        if (heard < began) giveUp()
        resolve({ id, error: lost })
      }, ANSWER_TIME)
      unanswered.set(id, (found) => {
        clearTimeout(timer)
        resolve(found)
      })
      connect().then(
        (open) => open.send(text),
        () => {},
      )
    })
    unanswered.delete(id)
    if (answer.error) throw answer.error
    return answer.data as T
  },

  /** Besides the server's notices there are `open` and `close`. */
  on<T extends object>(kind: string, listener: (notice: T) => void) {
    const list = listeners.get(kind) ?? new Set()
    listeners.set(kind, list.add(listener))
    return () => void list.delete(listener)
  },
}
