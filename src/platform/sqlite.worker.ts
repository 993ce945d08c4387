import start, { type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'
import { createEngine, type Row, type Work } from './sqlite.engine'

export interface WorkerAnswer {
  id: string
  rows?: Row[]
  error?: string
}

/** Rows, journals and temporary files take a slot each. */
const SPARE_SLOTS = 4

const post = (message: { durable: boolean } | WorkerAnswer) => postMessage(message)

const sqlite = start()
// Whoever waits for the database hears of it, and may begin anew.
sqlite.catch(reportError)

/** The tab that held the files before may need a moment to let go of them. */
const openPool = async (attempts = 10): Promise<SAHPoolUtil | undefined> => {
  try {
    return await (
      await sqlite
    ).installOpfsSAHPoolVfs({
      directory: '/velmora',
      // Without this a failed start would delete every stored conversation.
      preserveOnInitFailure: true,
      ...{ forceReinitIfPreviouslyFailed: true },
    })
  } catch (error) {
    const isHeld = error instanceof DOMException && error.name === 'NoModificationAllowedError'
    if (!isHeld || attempts <= 1) return undefined
    await new Promise((resolve) => setTimeout(resolve, 200))
    return openPool(attempts - 1)
  }
}

const pool = openPool()
void pool.then((found) => post({ durable: !!found }))

const run = createEngine(async (path) => {
  const store = await pool
  if (!store) return new (await sqlite).oo1.DB(':memory:')
  await store.reserveMinimumCapacity(Number(store.getFileCount()) + SPARE_SLOTS)
  const file = new store.OpfsSAHPoolDb(`/${path}`)
  // Only this worker opens the file, which allows the log that makes writing several times faster.
  file.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
  return file
})

let queue: Promise<unknown> = pool

onmessage = ({ data }: MessageEvent<Work & { id: string }>) => {
  queue = queue.then(() =>
    run(data).then(
      (rows) => post({ id: data.id, rows }),
      (error: unknown) => post({ id: data.id, error: error instanceof Error ? error.message : String(error) }),
    ),
  )
}
