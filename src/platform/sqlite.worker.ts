import start, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'
import { openChannel } from './channel'
import { createEngine, type Row, type Work } from './sqlite.engine'

export interface WorkerAnswer {
  id: number
  rows?: Row[]
  error?: string
}
/** What the window tells besides its work. */
export interface WindowState {
  isHidden: boolean
}

/*
 * Only one window at a time can hold the database files, and taking them costs some 50 ms. So a window keeps them
 * until another one needs them, or until nobody looks at it: phones stop such a window at any moment, with all it holds.
 */

const lock = 'velmora-sqlite'
/** How long one waits without a word from the window that has the files, should it be stopped all the same. */
const PATIENCE = 5000
/** The same for whoever has just waited in vain. */
const LITTLE_PATIENCE = 500
const ASK_EVERY = 100
/** What is asked right after an answer belongs to the same work: the files would only go to and fro between windows. */
const LINGER = 30
const LONGEST_TURN = 1000
/** Rows, journals and temporary files take a slot each. */
const SPARE_SLOTS = 4

const post = (message: { isLasting: false } | WorkerAnswer) => postMessage(message)

const sqlite = start()
// Whoever waits for the database hears of it, and may begin anew.
sqlite.catch(reportError)
const waiting: (Work & { id: number })[] = []
let isHidden = false
/** Since when another window has waited for the files. */
let wantedAt = Infinity
/** Ends the wait for more work. */
let wake = () => {}

let hasFiles = false
/** The window that has the files is at work. */
let onWord = () => {}

const windows = openChannel(lock)
windows.onmessage = ({ data }) => {
  if (data === 'working') return onWord()
  if (!hasFiles) return
  windows.postMessage('working')
  wantedAt = Math.min(wantedAt, performance.now())
  wake()
}

type Run = ReturnType<typeof createEngine>

const answerAll = async (run: Run) => {
  for (let next = waiting.shift(); next; next = waiting.shift()) {
    const { id, ...work } = next
    await run(work).then(
      (rows) => post({ id, rows }),
      (error: unknown) => post({ id, error: error instanceof Error ? error.message : String(error) }),
    )
  }
}

let pool: SAHPoolUtil | undefined

/** Another window has the files. Safari names it by the second; the third says that one has waited long enough. */
const isHeld = (error: unknown) =>
  error instanceof DOMException && ['NoModificationAllowedError', 'InvalidStateError', 'TimeoutError'].includes(error.name)

/** The worker that had them before may need a moment to let go of them. */
const takeFiles = async (attempts = 10): Promise<SAHPoolUtil> => {
  try {
    if (pool) return await pool.unpauseVfs()
    return (pool = await (await sqlite).installOpfsSAHPoolVfs({
      directory: '/velmora',
      // Without this a failed start would delete every stored conversation.
      preserveOnInitFailure: true,
      ...{ forceReinitIfPreviouslyFailed: true },
    }))
  } catch (error) {
    if (!isHeld(error) || attempts <= 1) throw error
    await new Promise((resolve) => setTimeout(resolve, 200))
    return takeFiles(attempts - 1)
  }
}

const mayStay = () => !isHidden && wantedAt === Infinity

/** Works as long as the files may stay here. */
const turn = async () => {
  wantedAt = Infinity
  const store = await takeFiles()
  const files: Database[] = []
  const run = createEngine(async (path) => {
    await store.reserveMinimumCapacity(Number(store.getFileCount()) + SPARE_SLOTS)
    const file = new store.OpfsSAHPoolDb(`/${path}`)
    files.push(file)
    // Only this worker opens the file, which allows the log that makes writing several times faster.
    file.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
    return file
  })
  do {
    await answerAll(run)
    await new Promise<void>((resolve) => {
      wake = resolve
      if (!mayStay()) setTimeout(resolve, LINGER)
    })
  } while (mayStay() || (waiting.length && performance.now() - wantedAt < LONGEST_TURN))
  for (const file of files) file.close()
  store.pauseVfs()
}

let patience = PATIENCE

const waitForTurn = async () => {
  const wait = new AbortController()
  const longest = patience
  patience = LITTLE_PATIENCE
  let silence = 0
  onWord = () => (silence = 0)
  const ask = () => {
    if (silence >= longest) wait.abort(new DOMException('another window keeps the files', 'TimeoutError'))
    silence += ASK_EVERY
    windows.postMessage('')
  }
  const asking = setInterval(ask, ASK_EVERY)
  ask()
  try {
    await navigator.locks.request(lock, { signal: wait.signal }, async () => {
      clearInterval(asking)
      patience = PATIENCE
      hasFiles = true
      await turn()
    })
  } finally {
    hasFiles = false
    clearInterval(asking)
  }
}

/** Where the browser keeps no files, as in a private window, the rows last as long as this worker. */
let inMemory: Run | undefined

const serve = async () => {
  while (waiting.length) {
    try {
      await (inMemory ? answerAll(inMemory) : waitForTurn())
    } catch (error) {
      // Other files than those stored so far would be worse than none.
      if (pool || isHeld(error)) await answerAll(() => Promise.reject(error as Error))
      else {
        inMemory = createEngine(async () => new (await sqlite).oo1.DB(':memory:'))
        post({ isLasting: false })
      }
    }
  }
}

let serving: Promise<void> | undefined

onmessage = ({ data }: MessageEvent<(Work & { id: number }) | WindowState>) => {
  if ('isHidden' in data) isHidden = data.isHidden
  else waiting.push(data)
  wake()
  serving ??= serve().finally(() => (serving = undefined))
}
