/*
 * Builds the HTTP server around one core: body parsing, error answers, local helper routes, then
 * the routes of each family. Failures reach the client as a code and message in the body under
 * HTTP status 200. The database is built after the families have registered, and a clock then
 * ticks each second until the server closes.
 */
import fastify, { type FastifyError, type FastifyRequest } from 'fastify'
import { isSafeNumber, parse } from 'lossless-json'
import { Core, type Options } from './core'
import { families } from './families'
import { Refusal } from './refusal'
import { text } from './values'

/** Paths can carry passwords and codes: a log line shows the route, or the path with its figures hidden. */
const shownPath = ({ routeOptions, url }: FastifyRequest) =>
  routeOptions.url && !routeOptions.url.endsWith('*')
    ? routeOptions.url
    : url.replace(/\?.*/, '').replace(/\d{3,}/g, '…')

export const createServer = (options: Options = {}) => {
  const http = fastify({
    bodyLimit: 20 * 1024 * 1024,
    forceCloseConnections: true,
    routerOptions: { maxParamLength: 8000, ignoreDuplicateSlashes: true },
  })
  const core = new Core(http, options)

  // Only JSON counts: another site's form can't send it.
  http.removeContentTypeParser('text/plain')
  http.addContentTypeParser('application/json', { parseAs: 'string' }, (_request, raw, done) => {
    try {
      // A number that would lose digits stays text: 9007199254740993 arrives as a string, 42 as a
      // number.
      const value = parse(String(raw) || '{}', null, (digits) => (isSafeNumber(digits) ? Number(digits) : digits))
      const isRecord = value && typeof value === 'object' && !Array.isArray(value)
      // Handlers can read fields without a check, because an array, a bare value or null becomes
      // an empty record. The raw text travels beside it.
      done(null, { raw: String(raw), value: isRecord ? value : {} })
    } catch {
      done(new Refusal('请求内容不是有效的JSON', 400))
    }
  })

  http.setErrorHandler((error: FastifyError | Refusal, request, reply) => {
    reply.status(200)
    if (error instanceof Refusal) return { code: error.code, msg: error.message, data: null }
    // Fastify's own errors, such as 413 for a body over the limit, keep their code but not their
    // message. Only what falls through is logged with its stack.
    if (error.statusCode && error.statusCode < 500) return { code: error.statusCode, msg: '请求错误', data: null }
    core.print(`${request.method} ${shownPath(request)} failed: ${error.stack}`)
    return { code: 500, msg: '服务器内部错误', data: null }
  })

  // The router prefers a more specific route to this wildcard, so the families registered later
  // still get their requests.
  http.all('/api/*', async (request) => {
    core.print(`${request.method} ${shownPath(request)}: the local server has no such endpoint`)
    return { code: 404, msg: '本地服务没有这个接口', data: null }
  })

  // A parser added inside a registered scope holds only there, so plain text stays refused on the
  // other routes.
  void http.register(async (scope) => {
    // Sent as plain text when a page breaks. It may hold what somebody was typing, so only its arrival is told.
    scope.addContentTypeParser('text/plain', { parseAs: 'string' }, (_request, _raw, done) => done(null, undefined))
    scope.post('/local/crash', async () => {
      core.print('A page has sent a report of an uncaught error.')
      return ''
    })
  })

  // The app goes by this time.
  http.addHook('onSend', async (_request, reply) => void reply.header('date', new Date(core.now()).toUTCString()))

  core.local.post('/local/state', ({ body }) => core.enter(text(body.name), Number(body.now)))
  core.local.post('/local/clock', ({ body }) => {
    core.setClock(Number(body.now ?? Date.now()))
    return { now: core.now() }
  })

  // Families hand in their table definitions while they run, so `build` has to wait for the last
  // of them.
  for (const family of families) family(core)
  const former = core.db.build()
  if (former) core.print(`The data are brought to this version. As they were before, they lie in ${former} beside.`)

  const clock = setInterval(core.tick, 1000)
  // The timer alone doesn't keep the process alive.
  clock.unref()
  http.addHook('onClose', async () => {
    // Stopped before the database closes, so that no tick meets a closed one.
    clearInterval(clock)
    core.db.close()
  })

  return core
}
