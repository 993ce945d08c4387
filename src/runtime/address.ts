import { table } from './table'

export type Query = Record<string, string>

const isMark = (character: string | undefined) => character === '?'

/** What follows the address's "?", without further ones before and behind it. */
const queryOf = (address: string, mark: number) => {
  let [start, end] = [mark, address.length]
  while (isMark(address[start])) start++
  while (end > start && isMark(address[end - 1])) end--
  return address.slice(start, end)
}

/**
 * An address is a route and a query, split at the first "?". Callers often write the mark twice or
 * leave one at the end; those say nothing. Values stay as they were written; the items of a list,
 * "ids[]=1&ids[]=2", come as "1,2" under its name.
 */
export const parseAddress = (address: string): { route: string; query: Query } => {
  const mark = address.indexOf('?')
  if (mark < 0) return { route: address, query: table() }
  const query: Query = table()
  for (const pair of queryOf(address, mark).split('&')) {
    if (!pair) continue
    const equals = pair.indexOf('=')
    const name = equals < 0 ? pair : pair.slice(0, equals)
    const value = equals < 0 ? '' : pair.slice(equals + 1)
    const list = name.endsWith('[]') ? name.slice(0, -2) : ''
    if (list) query[list] = list in query ? `${query[list]},${value}` : value
    else query[name] = value
  }
  return { route: address.slice(0, mark), query }
}

/** The address with one "?" before its query and none without one. */
export const tidyAddress = (address: string) => {
  const mark = address.indexOf('?')
  if (mark < 0) return address
  const query = queryOf(address, mark)
  return address.slice(0, mark) + (query && `?${query}`)
}

/** Makes "accountList" or "../title/index" absolute, seen from the page that names it. */
export const resolveRoute = (address: string, from: string) => {
  const mark = address.indexOf('?')
  const route = mark < 0 ? address : address.slice(0, mark)
  const rest = mark < 0 ? '' : address.slice(mark)
  if (route.startsWith('/')) return address
  // Written without its leading slash, a full route still begins with one of the two page folders.
  const base = /^(pages|components)\//.test(route) ? [] : from.split('/').slice(1, -1)
  const parts = [...base]
  for (const part of route.split('/')) {
    if (part === '..') parts.pop()
    else if (part !== '.') parts.push(part)
  }
  return `/${parts.join('/')}${rest}`
}

/** Reads an encoded value; a text that isn't encoded comes back as it is. */
export const decode = (value: string | undefined) => {
  if (!value) return ''
  try {
    return decodeURIComponent(value)
  } catch {
    return value
  }
}
