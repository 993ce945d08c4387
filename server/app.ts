import fastify, { type FastifyError, type FastifyRequest } from 'fastify'
import { isSafeNumber, parse } from 'lossless-json'
import { art } from './art'
import { assets } from './wallet/assets'
import { blocks } from './user/blocks'
import { cashier } from './wallet/cashier'
import { chat } from './chat/chat'
import { communityLists } from './community/lists'
import { configuration } from './config/config'
import { contacts } from './user/contacts'
import { Core, type Family, type Options } from './core'
import { dynamic } from './dynamic'
import { favourites } from './user/favourites'
import { found } from './user/found'
import { login } from './account/login'
import { map } from './map'
import { membership } from './community/membership'
import { party } from './party'
import { payPassword } from './account/pay-password'
import { promote } from './promote/promote'
import { Refusal } from './refusal'
import { rights } from './community/rights'
import { reminders } from './message/reminders'
import { site } from './site/site'
import { sms } from './account/sms'
import { summaries } from './community/summary'
import { storage } from './storage/storage'
import { talk } from './talk/talk'
import { user } from './user/user'
import { text } from './values'
import { wallet } from './wallet/wallet'
import { today } from './today'

/**
 * The local server stands in for everything outside the app. How to add to it:
 *
 *   export const cards: Family = ({ api, db, seed }) => {
 *     db.schema('create table if not exists card (cardId text primary key, userId text, name text)')
 *     api.on(cardApi.getCard, { open: true }, ({ params }) =>
 *       db.one<Card>('select cardId, name from card where cardId = ?', params.id) ?? refuse('名片不存在'))
 *     api.on(cardApi.setName, ({ userId, body }) => { … text(body.name) … })
 *     seed(() => db.insert('card', { … }))
 *   }
 *
 * `cardApi.getCard` is the line in `src/api/` that the pages call: it says where the endpoint is, what comes
 * and what is answered. A field that the answer's type lacks fails the type check. Without `open`
 * strangers get a 401. Two ids in the path are `params.first` and `params.second`.
 *
 * and name it in `families` below; the order is that of the seeds.
 *
 * A socket takes the upgrade event of `core.server` for its own path, finds the person behind a
 * chat token with `core.whoseChat(token)`, and passes on what families say with `core.send({ userId, kind, … })`
 * by listening with `core.onNotice(notice => …)`; a notice without a userId is for every open page.
 */
const families: Family[] = [sms, configuration, contacts, user, blocks, found, login, payPassword, assets, cashier, wallet, storage, map, art, chat, party, promote, membership, communityLists, rights, summaries, reminders, favourites, site, talk, dynamic, today]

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
      const value = parse(String(raw) || '{}', null, (digits) => (isSafeNumber(digits) ? Number(digits) : digits))
      const isRecord = value && typeof value === 'object' && !Array.isArray(value)
      done(null, { raw: String(raw), value: isRecord ? value : {} })
    } catch {
      done(new Refusal('请求内容不是有效的JSON', 400))
    }
  })

  http.setErrorHandler((error: FastifyError | Refusal, request, reply) => {
    reply.status(200)
    if (error instanceof Refusal) return { code: error.code, msg: error.message, data: null }
    if (error.statusCode && error.statusCode < 500) return { code: error.statusCode, msg: '请求错误', data: null }
    core.print(`${request.method} ${shownPath(request)} failed: ${error.stack}`)
    return { code: 500, msg: '服务器内部错误', data: null }
  })

  http.all('/api/*', async (request) => {
    core.print(`${request.method} ${shownPath(request)}: the local server has no such endpoint`)
    return { code: 404, msg: '本地服务没有这个接口', data: null }
  })

  void http.register(async (scope) => {
    // Sent as plain text when a page breaks. It may hold what somebody was typing, so only its arrival is told.
    scope.addContentTypeParser('text/plain', { parseAs: 'string' }, (_request, _raw, done) => done(null, undefined))
    scope.post('/local/crash', async () => {
      core.print('A page has sent a report of an uncaught error.')
      return ''
    })
  })

  core.local.post('/local/state', ({ body }) => core.enter(text(body.name)))
  core.local.post('/local/clock', ({ body }) => {
    core.setClock(Number(body.now ?? Date.now()))
    return { now: core.now() }
  })

  for (const family of families) family(core)
  if (core.db.build()) core.print('The data were of an older version: the demo starts anew, the old file is kept beside.')

  const clock = setInterval(() => {
    try {
      core.tick()
    } catch (error) {
      core.print(`timed work failed: ${(error as Error).stack}`)
    }
  }, 1000)
  clock.unref()
  http.addHook('onClose', async () => {
    clearInterval(clock)
    core.db.close()
  })

  return core
}
