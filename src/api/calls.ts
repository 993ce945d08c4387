import type { PageQuery, PageResult } from '@contracts/common'
import { http, type RequestOptions } from '@/common/http'

/** The body of a call that nobody makes yet. */
export type Unfixed = Record<string, unknown>

/** Reads a fixed path. */
export const get = <Answer>(path: string) => (options?: RequestOptions) => http.get<Answer>(path, options)

/** Reads what the id behind the path names; it goes into the path as it stands, "/" and "," included. */
export const getBy = <Answer>(path: string) => (id: string | number) => http.get<Answer>(`${path}${id}`)

/** Reads what two ids behind the path name. */
export const getByTwo = <Answer>(path: string) => (first: string | number, second: string | number) =>
  http.get<Answer>(`${path}${first}/${second}`)

/** Posts a record; most answers say no more than that it went well. */
export const post = <Body extends object, Answer = void>(path: string) => (body: Body) =>
  http.post<Answer>(path, body)

/** Posts without a body. */
export const postBare = (path: string) => () => http.post<void>(path)

/** Reads one page of rows, narrowed by the list's own filters. */
export const list = <Row, Filters extends object = object>(path: string) => (query: PageQuery & Filters) =>
  http.post<PageResult<Row>>(path, query)
