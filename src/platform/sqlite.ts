import { missed } from '@/runtime/renewal'
import type { Row, SqlValue, Statement, Work } from './sqlite.engine'
import type { WorkerAnswer } from './sqlite.worker'

export type { Row, SqlValue, Statement }

/*
 * Only one tab at a time can hold the database files. The tab with the lock runs the worker and does the other
 * tabs' work too. When it goes, the browser gives the lock to the next one, and what is unanswered is asked again.
 */

type Note =
  | { kind: 'who' }
  | { kind: 'keeper'; keeper: string; durable: boolean }
  | { kind: 'ask'; keeper: string; id: string; work: Work }
  | { kind: 'answer'; answer: WorkerAnswer }

interface Asked {
  work: Work
  resolve: (rows: Row[]) => void
  reject: (error: Error) => void
}

const me = `${Date.now()}-${Math.random()}`
const unanswered = new Map<string, Asked>()
const opened = new Map<string, string>()

let count = 0
let channel: BroadcastChannel | undefined
let worker: Worker | undefined
let isWaiting = false
/** The tab that works for all; none until one has said so. */
let keeper = ''
let isDurable = true

const note = (what: Note) => channel?.postMessage(what)

const hand = (id: string, work: Work) => {
  if (keeper === me) worker?.postMessage({ id, ...work })
  else if (keeper) note({ kind: 'ask', keeper, id, work })
}

const follow = (next: string, durable: boolean) => {
  if (next === keeper) return
  keeper = next
  isDurable = durable
  for (const [id, { work }] of unanswered) hand(id, work)
}

const settle = ({ id, rows, error }: WorkerAnswer) => {
  const asked = unanswered.get(id)
  unanswered.delete(id)
  if (rows) asked?.resolve(rows)
  else asked?.reject(new Error(error))
}

/** Works for all tabs until this one closes, or until the worker fails to start. */
const keep = () =>
  new Promise<void>((release) => {
    const own = new Worker(new URL('./sqlite.worker.ts', import.meta.url), { type: 'module' })
    worker = own
    own.onmessage = ({ data }: MessageEvent<{ durable: boolean } | WorkerAnswer>) => {
      if ('durable' in data) {
        follow(me, data.durable)
        note({ kind: 'keeper', keeper: me, durable: data.durable })
      } else if (unanswered.has(data.id)) settle(data)
      else note({ kind: 'answer', answer: data })
    }
    own.onerror = (event) => {
      own.terminate()
      keeper = ''
      isWaiting = false
      for (const id of [...unanswered.keys()]) settle({ id, error: event.message || 'the database did not start' })
      release()
      missed()
    }
  })

const listen = () => {
  channel = new BroadcastChannel('velmora-sqlite')
  channel.onmessage = ({ data }: MessageEvent<Note>) => {
    if (data.kind === 'keeper') follow(data.keeper, data.durable)
    else if (data.kind === 'answer') settle(data.answer)
    else if (keeper !== me) return
    else if (data.kind === 'who') note({ kind: 'keeper', keeper: me, durable: isDurable })
    else if (data.keeper === me) worker?.postMessage({ id: data.id, ...data.work })
  }
}

const join = () => {
  if (isWaiting) return
  isWaiting = true
  // Browsers offer locks, like durable files, to secure pages only; elsewhere each tab works for itself.
  if (!navigator.locks) return void keep()
  if (!channel) listen()
  void navigator.locks.request('velmora-sqlite', keep)
  note({ kind: 'who' })
}

const ask = (work: Work) =>
  new Promise<Row[]>((resolve, reject) => {
    const id = `${me}-${++count}`
    unanswered.set(id, { work, resolve, reject })
    join()
    hand(id, work)
  })

const pathOf = (name: string) => {
  const path = opened.get(name)
  if (!path) throw new Error(`the database ${name} is not open`)
  return path
}

/** SQLite files in the app's own folder, each opened under a name. */
export const sqlite = {
  /** Resolves with whether what is stored will outlast this page. */
  async open(name: string, path: string) {
    await ask({ path, statements: [] })
    opened.set(name, path)
    return isDurable
  },

  async close(name: string) {
    const path = pathOf(name)
    opened.delete(name)
    await ask({ path })
  },

  isOpen: (name: string, path: string) => opened.get(name) === path,

  /** Resolves with the rows, an empty list where a statement gives none. */
  execute: async (name: string, sql: string, values?: SqlValue[]) =>
    ask({ path: pathOf(name), statements: [{ sql, values }] }),

  /** Keeps all of the statements or none, with nobody else's in between; resolves with the last one's rows. */
  transaction: async (name: string, statements: Statement[]) => ask({ path: pathOf(name), statements }),
}
