import { createHash, randomBytes } from 'node:crypto'
import type { Server } from 'node:http'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Endpoint } from '@/api/calls'
import { Database } from './database'
import type { Exact, KeysOf } from './exact'
import { once } from './once'
import { Refusal } from './refusal'
import { signatureFits } from './signature'

// Written times are China's wherever this runs. Without the summer time of 1986 to 1991, as the app reads them.
process.env.TZ = 'Etc/GMT-8'

export interface Terminal {
  system: string
  version: string
  /** By what the push service knows this installation; nobody else learns of it. */
  device: string
  latitude?: number
  longitude?: number
}

/** What a request brought; a body's values are whatever the caller liked to send. */
export type Given<Body> = { [Field in KeysOf<Body>]?: unknown }

/** What a handler gets. It runs synchronously, in one transaction. */
export interface Context<Body = Record<string, unknown>, Ids extends string = string> {
  db: Database
  /** The signed-in person; empty only where an endpoint is open. */
  userId: string
  token: string
  /** The ids from the path; endpoints under `/local/` find their query here as well. */
  params: Record<Ids, string>
  body: Given<Body>
  /** For what the request makes: the same again where a form corrects that. */
  newId: () => string
  isAgain: boolean
  terminal: Terminal
  /** Where the app's pages are, such as http://127.0.0.1:5173 */
  origin: string
  now: () => number
}

/** Answers the envelope's `data`, or calls `refuse`. */
export type Handler = (context: Context) => unknown

interface Access {
  /** Answers strangers too. */
  open?: boolean
  /** Whether what it has made under this id is still there. Once deleted, it is made again for whoever asks again. */
  stands?: (id: string) => unknown
}

type Route = Pick<Endpoint, 'verb' | 'path' | 'corrects'>

/**
 * Takes the app's own line for an endpoint (`src/api/`), so that address, body and answer are those
 * that the pages know.
 */
export interface Api {
  on<Answer, Body, Ids extends string, Found extends Answer>(
    endpoint: Endpoint<never, Answer, Body, Ids>,
    handler: (context: Context<Body, Ids>) => Found & Exact<Found, Answer>,
  ): void
  on<Answer, Body, Ids extends string, Found extends Answer>(
    endpoint: Endpoint<never, Answer, Body, Ids>,
    access: Access,
    handler: (context: Context<Body, Ids>) => Found & Exact<Found, Answer>,
  ): void
}

export interface Local {
  get(path: string, handler: Handler): void
  post(path: string, handler: Handler): void
}

/** Something for the pages of one person, or of everybody where `userId` is missing. */
export interface Notice {
  userId?: string
  kind: string
  [field: string]: unknown
}

export interface Options {
  /** Where data and uploaded files live; without it the data live in memory, the files in a temporary folder. */
  folder?: string
  /** Silent servers are for tests. */
  print?: (line: string) => void
}

const hash = (token: string) => createHash('sha256').update(token).digest('hex')

/** The chat service has its own token, which ends with the session. */
export const chatTokenOf = (token: string) => hash(`chat ${token}`).slice(0, 48)

const coordinate = (value: unknown) => (value === '' || !Number.isFinite(Number(value)) ? undefined : Number(value))

/**
 * What every family builds on: its endpoints, the data, the clock, notices, starting states.
 * Its members can be taken apart: `({ api, db, seed }) => …`.
 */
export class Core {
  readonly db: Database
  readonly print: (line: string) => void
  /** The app's endpoints: signed, and with a token unless `open`. */
  readonly api: Api = {
    on: (endpoint: Endpoint, ...rest: [Handler] | [Access, Handler]) => {
      const [access, handler] = rest.length === 1 ? [{}, rest[0]] : rest
      this.route(endpoint, handler, access)
    },
  } as Api
  /** The local server's own endpoints under `/local/`, for tests and stand-ins: neither signed nor signed in. */
  readonly local: Local = {
    get: (path, handler) => this.route({ verb: 'GET', path }, handler),
    post: (path, handler) => this.route({ verb: 'POST', path }, handler),
  }

  private shift = 0
  private lastId = 0n
  private readonly waiting: Notice[] = []
  private readonly listeners: ((notice: Notice) => void)[] = []
  private readonly timed: (() => void)[] = []
  private readonly seeds: (() => void)[] = []
  private readonly states = new Map<string, () => object | void>()

  constructor(
    readonly http: FastifyInstance,
    readonly options: Options,
  ) {
    this.db = new Database(options.folder, this.now)
    this.print = options.print ?? (() => {})
    this.db.schema(`
      create table if not exists session (token text primary key, chatToken text, userId text, createTime integer);
      create index if not exists chatSession on session (chatToken);
    `)
    this.state('empty', () => {})
    this.state('world', () => this.seeds.forEach((seed) => seed()))
  }

  get server(): Server {
    return this.http.server
  }

  /** The time for everything but ids; tests may shift it. */
  readonly now = () => Date.now() + this.shift

  readonly setClock = (time: number) => {
    this.shift = time - Date.now()
  }

  /** 19 digits, ascending and odd, so that a double can never hold one exactly. */
  readonly id = () => {
    const next = BigInt(Date.now()) * 1_000_000n + 1n
    this.lastId = next > this.lastId ? next : this.lastId + 2n
    return String(this.lastId)
  }

  readonly signIn = (userId: string) => {
    const token = randomBytes(24).toString('hex')
    this.db.insert('session', {
      token: hash(token), chatToken: hash(chatTokenOf(token)), userId, createTime: this.now(),
    })
    return token
  }

  readonly signOut = (token: string) => {
    this.db.run('delete from session where token = ?', hash(token))
  }

  /** The person behind a token, or an empty text. */
  readonly whose = (token: string) => {
    const sql = 'select userId from session where token = ?'
    return (token && this.db.one<{ userId: string }>(sql, hash(token))?.userId) || ''
  }

  /** The same for the chat service's token (`rong-cloud-token`). */
  readonly whoseChat = (token: string) => {
    const sql = 'select userId from session where chatToken = ?'
    return (token && this.db.one<{ userId: string }>(sql, hash(token))?.userId) || ''
  }

  /** Sent once the transaction has been kept; a refused request sends nothing. */
  readonly send = (notice: Notice) => {
    this.waiting.push(notice)
    this.deliver()
  }

  readonly onNotice = (listener: (notice: Notice) => void) => {
    this.listeners.push(listener)
  }

  /** Work that time alone brings due (a lapse, a late payment): runs before each request and every second. */
  readonly onTime = (work: () => void) => {
    this.timed.push(work)
  }

  readonly tick = () => this.timed.forEach(this.aside)

  /** What nobody has asked for: where it fails, as on a full disk, everything else goes on. */
  readonly aside = (work: () => void) => {
    try {
      this.transaction(work)
    } catch (error) {
      this.print(`work aside failed: ${(error as Error).stack}`)
    }
  }

  /** Adds to the demo world, in the order of the families; also to one from before the table named. */
  readonly seed = (work: () => void, table?: string) => {
    this.seeds.push(work)
    if (table) this.db.since(table, work)
  }

  /** A named starting state for tests; what it answers is what the test needs to go on. */
  readonly state = (name: string, build: () => object | void) => {
    this.states.set(name, build)
  }

  readonly enter = (name: string, time?: number) => {
    const build = this.states.get(name)
    if (!build) throw new Refusal(`no state is called ${name}`)
    this.shift = time ? time - Date.now() : 0
    this.db.clear()
    return build() ?? {}
  }

  readonly transaction = <T>(work: () => T): T => {
    const before = this.waiting.length
    try {
      return this.db.transaction(work)
    } catch (error) {
      this.waiting.length = before
      throw error
    } finally {
      this.deliver()
    }
  }

  private deliver() {
    if (this.db.isBusy) return
    for (const notice of this.waiting.splice(0)) this.listeners.forEach((listener) => listener(notice))
  }

  private answer(request: FastifyRequest, { path, corrects }: Route, handler: Handler, access?: Access) {
    if (access && !signatureFits(request)) return { code: 403, msg: '签名错误', data: null }
    this.tick()
    const token = String(request.headers.token ?? '')
    const userId = this.whose(token)
    if (!userId && access && !access.open) return { code: 401, msg: '请先登录', data: null }
    const { requestKey, ...body } = (request.body as { value: Record<string, unknown> } | undefined)?.value ?? {}
    const key = userId && typeof requestKey === 'string' ? requestKey.slice(0, 100) : ''
    const context: Context = {
      db: this.db,
      userId,
      token,
      params: { ...(request.query as Record<string, string>), ...(request.params as Record<string, string>) },
      body,
      newId: this.id,
      isAgain: false,
      terminal: {
        system: String(request.headers.terminal ?? ''),
        version: String(request.headers['app-version'] ?? ''),
        device: String(request.headers['terminal-imei'] ?? ''),
        latitude: coordinate(request.headers['terminal-latitude'] ?? ''),
        longitude: coordinate(request.headers['terminal-longitude'] ?? ''),
      },
      origin: `${request.protocol}://${request.host}`,
      now: this.now,
    }
    // A refusal that keeps its changes has to leave the transaction as a value.
    const result = this.transaction(() => {
      try {
        if (!key) return handler(context)
        return once(this, { userId, key, path, body, corrects, stands: access?.stands }, (newId, isAgain) => handler({ ...context, newId, isAgain }))
      } catch (error) {
        if (error instanceof Refusal && error.keep) return error
        throw error
      }
    })
    if (result instanceof Refusal) throw result
    return { code: 200, msg: 'success', data: result ?? null }
  }

  /** Without `access` it is one of the local server's own. */
  private route(endpoint: Route, handler: Handler, access?: Access) {
    const { verb: method, path: url } = endpoint
    this.http.route({ method, url, handler: async (request) => this.answer(request, endpoint, handler, access) })
  }
}

/** One family of endpoints: makes its tables, registers its endpoints, seeds its part of the world. */
export type Family = (core: Core) => void
