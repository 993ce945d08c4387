import { existsSync } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { extname, join, normalize, sep } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { table } from '@/runtime/table'
import type { Core } from './core'

const types = table<string>({
  '.html': 'text/html; charset=utf-8', '.js': 'text/javascript; charset=utf-8', '.css': 'text/css; charset=utf-8',
  '.json': 'application/json', '.svg': 'image/svg+xml', '.wasm': 'application/wasm', '.png': 'image/png',
  '.jpg': 'image/jpeg', '.gif': 'image/gif', '.webp': 'image/webp', '.ico': 'image/x-icon', '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg', '.txt': 'text/plain; charset=utf-8',
})
const compressed = new Set(['.html', '.js', '.css', '.json', '.svg', '.wasm', '.txt'])

const squeeze = {
  br: (data: Buffer) => promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: (data: Buffer) => promisify(gzip)(data, { level: 9 }),
}

/** The built app: page addresses lead to index.html, and each file is compressed once. */
export const servePages = ({ http }: Core, folder: string) => {
  const kept = new Map<string, Promise<Buffer>>()

  http.get<{ Params: { '*': string } }>('/*', async (request, reply) => {
    const asked = normalize(join(folder, request.params['*']))
    const isFile = asked.startsWith(folder + sep) && (await stat(asked).catch(() => undefined))?.isFile()
    if (!isFile && extname(asked)) return reply.status(404).type('text/plain').send('not found')
    const file = isFile ? asked : join(folder, 'index.html')
    if (!existsSync(file)) return reply.status(404).type('text/plain').send('The app is not built yet: npm run build')

    const kind = extname(file)
    const { mtimeMs } = await stat(file)
    const accepted = String(request.headers['accept-encoding'] ?? '')
    const encoding = compressed.has(kind) ? (['br', 'gzip'] as const).find((name) => accepted.includes(name)) : undefined
    const name = `${file} ${mtimeMs} ${encoding}`
    const found = kept.get(name) ?? readFile(file).then((data) => (encoding ? squeeze[encoding](data) : data))
    kept.set(name, found)

    if (encoding) reply.header('content-encoding', encoding)
    // The build puts a digest of its content into the name of each asset.
    const isLasting = request.params['*'].startsWith('assets/')
    return reply
      .header('vary', 'accept-encoding')
      .header('cache-control', isLasting ? 'public, max-age=31536000, immutable' : 'no-cache')
      .type(types[kind] ?? 'application/octet-stream')
      .send(await found)
  })
}

/** The app straight from its source, with its changes shown at once. */
export const serveSource = async ({ http, server }: Core) => {
  const { createServer } = await import('vite')
  const vite = await createServer({ server: { middlewareMode: true, hmr: { server } }, appType: 'spa' })
  http.addHook('onClose', () => vite.close())
  http.get('/*', (request, reply) => {
    reply.hijack()
    vite.middlewares(request.raw, reply.raw)
  })
}
