import { missed } from '@/runtime/renewal'
import type { Row, SqlValue, Statement, Work } from './sqlite.engine'
import type { WindowState, WorkerAnswer } from './sqlite.worker'

export type { Row, SqlValue, Statement }

interface Asked {
  work: Work
  resolve: (rows: Row[]) => void
  reject: (error: Error) => void
}

const unanswered = new Map<number, Asked>()
const opened = new Map<string, string>()

let count = 0
let worker: Worker | undefined
let isLasting = true

const settle = ({ id, rows, error }: WorkerAnswer) => {
  const asked = unanswered.get(id)
  unanswered.delete(id)
  if (rows) asked?.resolve(rows)
  else asked?.reject(new Error(error))
}

const stop = () => {
  worker?.terminate()
  worker = undefined
}

const start = () => {
  worker = new Worker(new URL('./sqlite.worker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = ({ data }: MessageEvent<{ isLasting: false } | WorkerAnswer>) => {
    if ('isLasting' in data) isLasting = false
    else settle(data)
  }
  worker.onerror = ({ message }) => {
    stop()
    for (const id of [...unanswered.keys()]) settle({ id, error: message || 'the database did not start' })
    void missed()
  }
  tellState()
  for (const [id, { work }] of unanswered) worker.postMessage({ id, ...work })
}

const tellState = () => worker?.postMessage({ isHidden: document.hidden } satisfies WindowState)
globalThis.document?.addEventListener('visibilitychange', tellState)

/**
 * Safari puts a page that one leaves aside together with its worker, which would keep the files from every other
 * page. Should this page come back, another worker does what was left.
 */
globalThis.addEventListener?.('pagehide', ({ persisted }) => persisted && isLasting && stop())
globalThis.addEventListener?.('pageshow', () => !worker && unanswered.size && start())

const ask = (work: Work) =>
  new Promise<Row[]>((resolve, reject) => {
    const id = ++count
    unanswered.set(id, { work, resolve, reject })
    if (worker) worker.postMessage({ id, ...work })
    else start()
  })

const pathOf = (name: string) => {
  const path = opened.get(name)
  if (!path) throw new Error(`the database ${name} is not open`)
  return path
}

/** SQLite files in the app's own folder, each opened under a name. */
export const sqlite = {
  async open(name: string, path: string) {
    await ask({ path, statements: [] })
    opened.set(name, path)
  },

  async close(name: string) {
    const path = pathOf(name)
    opened.delete(name)
    await ask({ path })
  },

  /** Whether what has been stored outlasts this page. */
  isLasting: () => isLasting,

  isOpen: (name: string, path: string) => opened.get(name) === path,

  /** Resolves with the rows, an empty list where a statement gives none. */
  execute: async (name: string, sql: string, values?: SqlValue[]) =>
    ask({ path: pathOf(name), statements: [{ sql, values }] }),

  /** Keeps all of the statements or none, with nobody else's in between; resolves with the last one's rows. */
  transaction: async (name: string, statements: Statement[]) => ask({ path: pathOf(name), statements }),
}
