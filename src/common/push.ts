/*
 * Turns a push notice into a page to open. A received payload is parsed, its targetType and action
 * are looked up in a table of rows, and the row's ids are filled from the notice and its extra
 * field to make the query. Where one of these steps finds nothing, no page is opened. Arrival does
 * the navigating, while a tap is just logged or, without a payload, answered with a toast.
 * getuniPush hands both handlers to the push platform.
 */
import type { PushPayload } from '@contracts/chat'
import { onPush, type PushNotice } from '@/platform/push'
import { showToast } from '@/runtime'
import { table } from '@/runtime/table'
import { env } from './config'
import { readRecord } from './json'
import { go } from './navigation'
import { queryParams } from './utils/links'

export interface Target {
  route: string
  /** Where each value of the query comes from: a field of `extra`, or one of the notice itself. */
  ids?: Record<string, string>
  /**
   * A fixed query, used in place of the one built from ids.
   */
  query?: string
  isTab?: boolean
}

/**
 * Maps each name to itself, for ids that are called the same in the query and in the notice:
 * same('partyId') gives { partyId: 'partyId' }.
 */
const same = (...names: string[]) => Object.fromEntries(names.map((name) => [name, name]))

const party: Target = { route: '/pages/party/index', ids: same('partyId') }
const remind: Target = { route: '/pages/message/remind/index' }
const examine: Target = { route: '/pages/message/examine/index' }
/**
 * Here the party's id is the notice's targetId, not a partyId from extra.
 */
const question: Target = { route: '/pages/party/partyQuestionDetail/index', ids: { partyId: 'targetId' } }
const talkSetting: Target = { route: '/pages/message/group/setting/index', ids: same('talkId') }
const audit: Target = { route: '/pages/community/audit/index', ids: same('communityId') }

/**
 * In a row's place for actions it fits whatever happened, so such a row has to come after the
 * narrower ones for the same subject.
 */
const any = undefined

/** What a notice is about, what happened, and the page to open. The first row that fits counts. */
export type Targets = [about: string, actions: string[] | undefined, target: Target][]

const pages: Targets = [
  ['party', ['homepage', 'comment'], party],
  ['party', ['collect', 'forward'], remind],
  ['party', ['question', 'reply'], question],
  ['party', ['enroll-apply', 'quit-apply'], examine],
  ['party', ['enroll-check-ok', 'enroll-check-reject', 'enroll-remove', 'enroll-cancel'], party],
  ['party', ['quit-check-ok', 'quit-check-reject', 'progress', 'complete', 'cancel'], party],
  ['dynamic', ['homepage'], { route: '/pages/dynamic/index', ids: same('dynamicId') }],
  ['dynamic', any, remind],
  ['dynamic-comment', any, remind],
  ['schedule', ['minute5', 'hour1'], { route: '/pages/party/index', ids: { sessionId: 'targetId' } }],
  ['schedule', ['month-end', 'week-end', 'day1'], { route: '/pages/user/schedule/plan/index' }],
  ['user', ['homepage'], { route: '/pages/user/index', ids: same('userId') }],
  ['user', ['follow'], { route: '/pages/user/followFansList/index', query: 'type=fans' }],
  ['user', ['comment'], party],
  ['party-session', ['enroll-apply', 'member-quit-apply'], examine],
  ['party-session', any, { route: '/pages/party/index', ids: same('sessionId', 'partyId') }],
  ['talk-group', ['enroll-apply'], examine],
  ['talk-group', ['enroll-check-ok'], { route: '/pages/message/group/index', ids: { groupId: 'talkId' } }],
  ['talk-group', ['enroll-check-reject', 'member-remove', 'member-quit'], talkSetting],
  ['community', ['enroll-apply'], audit],
  ['community', ['cancel'], remind],
  ['community', any, { route: '/pages/community/index', ids: same('communityId') }],
  ['site', ['match-join', 'invite-join'], audit],
  ['site', ['enroll-apply'], { route: '/pages/site/setting/join/index', ids: same('siteId') }],
  ['site', any, { route: '/pages/station/index', ids: same('siteId'), isTab: true }],
]

/** The page a notice opens and its query; none where its kind is unknown or an id is missing. */
export const findTarget = (targets: Targets, notice: Partial<PushPayload>) => {
  const { targetType, action, extra, ...own } = notice
  // A missing action counts as '', which no list in pages contains, so just the rows open to any
  // action can fit.
  const row = targets.find(([about, actions]) => about === targetType && (!actions || actions.includes(action ?? '')))
  if (!row) return undefined
  const { route, ids = {}, query, isTab = false } = row[2]
  const given = readRecord(extra)
  // Unreadable extra rules out even a page that needs no ids.
  if (!given) return undefined
  // The notice's own fields are spread last and win over fields of the same name in extra.
  const known = table<unknown>({ ...given, ...own })
  // With ids { groupId: 'talkId' } and a talkId of 55 this gives ['groupId', '55']; a null or
  // absent value becomes '', which stops the notice below.
  const values = Object.entries(ids).map(([name, source]) => [name, String(known[source] ?? '')] as const)
  if (values.some(([, value]) => !value)) return undefined
  return { route, query: query ?? queryParams(Object.fromEntries(values), false), isTab }
}

export const pushTarget = (notice: Partial<PushPayload>) => findTarget(pages, notice)

/** A notice opens its page as soon as it arrives. */
export const uniPushReceive = (notice?: PushNotice) => {
  console.info('push received', notice)
  const payload = notice?.payload ? readRecord(notice.payload) : undefined
  const target = payload && pushTarget(payload)
  if (!target) return
  if (target.isTab) void go.switchTab(target.route, target.query)
  else void go.navigateTo(target.route, target.query)
}

export const uniPushClick = (notice: PushNotice) => {
  console.info('push tapped', notice)
}

/**
 * A payload that is there but can't be read is dropped without a word.
 */
const click = (notice: PushNotice) => {
  if (!notice.payload) void showToast('NULL')
  else if (readRecord(notice.payload)) uniPushClick(notice)
}

/** Asked again after each sign-in; there is still one subscription. */
export const getuniPush = () => onPush(env.imUrl, { receive: uniPushReceive, click })
