import type { PageQuery, PageResult } from '@contracts/common'
import type { Keyed } from '@contracts/wallet'

export interface RequestOptions {
  custom?: {
    loading?: boolean
    /** Nobody asked for it by a tap, so nobody is told when it fails. */
    silent?: boolean
    /** Asks in the name of a session that isn't the window's own yet. */
    token?: string
  }
  timeout?: number
}

interface Client {
  get<Answer>(path: string, options?: RequestOptions): Promise<Answer>
  post<Answer>(path: string, body?: object, options?: RequestOptions): Promise<Answer>
  make<Answer>(path: string, body: object): Promise<Answer>
}

interface Settings {
  mapWebUrl: string
  mapWebKey: string
}

let http: Client
let settings: Settings

/** Says what sends the calls. The local server reads the endpoints too, and sends nothing. */
export const connect = (client: Client, given: Settings = { mapWebUrl: '', mapWebKey: '' }) => {
  http = client
  settings = given
}

/** Reads from an outside service, which must not see the session's headers. */
export const outside = (address: (settings: Settings) => string) => (options?: RequestInit) =>
  fetch(address(settings), options)

/** The body of a call that nobody makes yet. */
export type Unfixed = Record<string, unknown>

/**
 * Where the backend is asked something, and how: what a page calls and the local server answers.
 * Ids behind the fixed path have their names in `path`, as in "/api/home-page/party/:id".
 */
export interface Endpoint<Args extends unknown[] = never, Answer = unknown, Body = unknown, Ids extends string = string> {
  (...args: Args): Promise<Answer>
  readonly verb: 'GET' | 'POST'
  readonly path: string
  /** Other contents under the key of a request that has been done correct that. Else they are refused, so that money never moves twice. */
  readonly corrects?: boolean
  /** Only types: what travels in the body, and the names of the ids. */
  readonly sent?: Body
  readonly ids?: Ids
}

const endpoint = <Body, Ids extends string, Args extends unknown[], Answer>(
  verb: 'GET' | 'POST',
  path: string,
  call: (...args: Args) => Promise<Answer>,
): Endpoint<Args, Answer, Body, Ids> => Object.assign(call, { verb, path })

/** Reads a fixed path. */
export const get = <Answer>(path: string) =>
  endpoint<object, never, [options?: RequestOptions], Answer>('GET', path, (options) => http.get(path, options))

/** Reads what the id behind the path names; it goes into the path as it stands, "," included. */
export const getBy = <Answer>(path: string) =>
  endpoint<object, 'id', [id: string | number, options?: RequestOptions], Answer>(
    'GET', `${path}:id`, (id, options) => http.get(path + id, options))

/** Reads what two ids behind the path name. */
export const getByTwo = <Answer>(path: string) =>
  endpoint<object, 'first' | 'second', [first: string | number, second: string | number], Answer>(
    'GET', `${path}:first/:second`, (first, second) => http.get(`${path}${first}/${second}`))

/** The same for callers that join the two ids by "/" themselves. */
export const getByPair = <Answer>(path: string) =>
  endpoint<object, 'first' | 'second', [pair: string], Answer>(
    'GET', `${path}:first/:second`, (pair) => http.get(path + pair))

/** Posts a record; most answers say no more than that it went well. */
export const post = <Body extends object, Answer = void>(path: string) =>
  endpoint<Body, never, [body: Body, options?: RequestOptions], Answer>('POST', path, (...sent) => http.post(path, ...sent))

/**
 * Posts what makes or sends something. Whoever gets no answer tries again: the backend knows the request by its key and
 * makes nothing twice. Another text is another one.
 */
export const make = <Body extends object, Answer = void>(path: string) =>
  endpoint<Body, never, [body: Body], Answer>('POST', path, (body) => http.make(path, body))

/**
 * The same for a form that makes something with a page of its own, or something of which there is only one, as
 * somebody's rating of a party. What it sends takes the place of what it has made: its key is the form's own.
 */
export const publish = <Body extends object, Answer = void>(path: string) =>
  Object.assign(post<Body & Keyed, Answer>(path), { corrects: true })

/** Posts without a body. */
export const postBare = (path: string) => endpoint<object, never, [], void>('POST', path, () => http.post(path))

/** Posts a record to the path that ends in the given word. */
export const postTo = <Body extends object, Word extends string>(path: string) =>
  endpoint<Body, 'id', [body: Body, word: Word], void>('POST', `${path}:id`, (body, word) => http.post(path + word, body))

/** Reads one page of rows, narrowed by the list's own filters. */
export const list = <Row, Filters extends object = object>(path: string) =>
  post<PageQuery & Filters, PageResult<Row>>(path)
