import { parseArgs } from 'node:util'
import { createServer } from './app'

const { values: given } = parseArgs({
  options: {
    port: { type: 'string', default: '5173' },
    memory: { type: 'boolean', default: false },
    dev: { type: 'boolean', default: false },
  },
})

const core = createServer({ folder: given.memory ? undefined : 'data', print: console.log })
if (!core.db.one('select 1 from user')) core.transaction(() => core.enter('world'))
console.log(`Velmora is at ${await core.http.listen({ host: '127.0.0.1', port: Number(given.port) })}`)

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void core.http.close().then(() => process.exit(0)))
}
