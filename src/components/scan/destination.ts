import type { ConfigParams } from '@contracts/config'
import { readExact } from '@/common/json'
import { getTwoSubString, getUrlKey, isValidJSON, queryParams } from '@/common/utils'

/** 1: a host checks tickets of the session `source`. 2: a member signs in at a party or opens a link. */
export type ScanKind = 1 | 2 | '1' | '2'

/** Where a scanned text leads. */
export interface Destination {
  page: string
  query: string
}

/** Pages of shared links by the parameter that holds how the link begins; the first that fits wins. */
const links: [prefix: string, page: string, ...keys: string[]][] = [
  ['party.homepage.h5.url', '/pages/party/index', 'sessionId', 'partyId'],
  ['party.session.homepage.h5.url', '/pages/party/index', 'sessionId'],
  ['talk.group.homepage.h5.url', '/pages/partyWish/view', 'groupId'],
  ['dynamic.homepage.h5.url', '/pages/dynamic/index', 'dynamicId'],
  ['user.homepage.h5.url', '/pages/user/index', 'userId'],
  ['community.homepage.h5.url', '/pages/community/index', 'communityId'],
  ['site.homepage.h5.url', '/pages/site/index', 'siteId'],
]

/** An id of the code's record. The check pages know the word for none; a code can hold anything, or be a bare number. */
const idOf = (record: unknown, key: string) => {
  const id: unknown = typeof record === 'object' && record !== null ? Reflect.get(record, key) : undefined
  return encodeURIComponent(typeof id === 'string' ? id : 'undefined')
}

const ofLink = (text: string, params: ConfigParams): Destination | undefined => {
  const link = links.find(([prefix]) => getTwoSubString(params[prefix], text))
  if (!link) return undefined
  const [, page, ...keys] = link
  const key = keys.find((each) => getUrlKey(each, text))
  // A value may hold marks that would add to the query.
  const valueOf = (name: string) => encodeURIComponent(getUrlKey(name, text) ?? '')
  // Whoever shared a party earns by what is bought there.
  return { page, query: key ? queryParams({ [key]: valueOf(key), inviteCode: valueOf('inviteCode') }, false) : '' }
}

/** Ticket and session codes are records in JSON; any other text counts only as one of our own links. */
export const destinationOf = (
  text: string,
  { source, kind, params }: { source: string; kind: ScanKind; params: ConfigParams },
): Destination | undefined => {
  if (!isValidJSON(text)) return ofLink(text, params)
  const record = readExact(text)
  return Number(kind) === 1
    ? { page: '/pages/user/ticket/check/master', query: `sessionId=${source}&ticketId=${idOf(record, 'ticketId')}` }
    : { page: '/pages/user/ticket/check/user', query: `sessionId=${idOf(record, 'sessionId')}` }
}
