import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { createServer } from './app'
import { isNoRoom } from './database'
import { servePages, serveSource } from './pages'
import { catchUp } from './today'

const { values: given } = parseArgs({
  options: {
    port: { type: 'string' },
    memory: { type: 'boolean', default: false },
    dev: { type: 'boolean', default: false },
  },
})
const folder = (name: string) => fileURLToPath(new URL(`../${name}`, import.meta.url))

const open = () => {
  const data = given.memory ? undefined : folder('data')
  try {
    return createServer({ folder: data, print: console.log })
  } catch (error) {
    const { code = '', message } = error as NodeJS.ErrnoException
    if (code.startsWith('SQLITE_BUSY')) console.error(`Velmora is running already with the data in ${data}`)
    else if (isNoRoom(error) || /^E[A-Z]+$/.test(code)) console.error(`Velmora can't write its data to ${data}: ${message}`)
    else throw error
    process.exit(1)
  }
}

const core = open()
if (!core.db.one('select 1 from user')) core.transaction(() => core.enter('world'))
else catchUp(core)

if (given.dev) await serveSource(core)
else servePages(core, process.env.DIST ?? folder('dist'))

const listen = (port: number) => core.http.listen({ host: '127.0.0.1', port })
/** The usual port, or any free one where another program has it. */
const listenAnywhere = () =>
  listen(5173).catch((error: NodeJS.ErrnoException) => (error.code === 'EADDRINUSE' ? listen(0) : Promise.reject(error)))
console.log(`Velmora is at ${await (given.port ? listen(Number(given.port)) : listenAnywhere())}`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void core.http.close().then(() => process.exit(0)))
}
