/*
 * Builds the lists of parties: the home feed, past parties, search, what a post can recommend, and
 * what somebody hosts or has joined. A handler reads slim party rows, drops those that don't
 * match, pairs each remaining one with its leading session and state, sorts these entries and
 * hands them to `paged` with the function that shapes a row. Sorting needs the entry, since state
 * and start time belong to the session and not to the party.
 */
import { indexApi } from '@/api/indexApi'
import { partyApi } from '@/api/partyApi'
import { userApi } from '@/api/userApi'
import { table } from '@/runtime/table'
import { isCommunityMember } from '../community/community'
import type { Context, Core, Family } from '../core'
import type { Database } from '../database'
import { distance } from '../map/places'
import { missing } from '../refusal'
import { collectNum } from '../user/collected'
import { brief, findUser, isFollowing } from '../user/user'
import { lookingFor, paged, text } from '../values'
import { ENDED, findParty, isVisible, leadingSession, OPEN, priceText, sessionsOf, standing, STARTED, stateOf, type Party, type Session } from './party'

/** As much of a party as lists choose and arrange by. */
const columns = [
  'partyId', 'userId', 'communityId', 'privacy', 'subject', 'brightPoints', 'tag', 'addressType', 'address', 'latitude', 'longitude', 'browseNum',
] as const
type Listed = Pick<Party, typeof columns[number]>

/** Those that meet a condition, for `entries`. */
export const listedParties = (db: Database, where = 'true', ...values: (string | number)[]) =>
  db.all<Listed>(`select ${columns} from party where ${where}`, ...values)

/**
 * A party with what sorting needs: `session` is its leading session, `state` is that session's
 * state when the entry was made, and `total` counts all its sessions.
 */
export interface Entry {
  party: Listed
  session: Session
  total: number
  state: number
}

/** What can still be joined comes first, then what runs, then what is over, the latest first. */
const rank = ({ state }: Entry) => (state === OPEN ? 0 : state === STARTED ? 1 : 2)
/**
 * Time counts only within one rank. Of two open parties starting at 100 and 200, the difference is
 * -100 and the one at 100 comes first; if both are over, the sign turns and the one at 200 does.
 */
export const byTime = (a: Entry, b: Entry) =>
  rank(a) - rank(b) || (a.session.startTime - b.session.startTime) * (rank(a) === 2 ? -1 : 1)

/** How lists show parties, each by the session that speaks for it. */
export const partyRows = (core: Core) => {
  const { db, now } = core

  const entryOf = (party: Listed): Entry => {
    const sessions = sessionsOf(db, party.partyId)
    const session = leadingSession(sessions, now())
    return { party, session, total: sessions.length, state: stateOf(session, now()) }
  }

  // Visibility is tested before `entryOf`, so no sessions are read for parties the viewer may not
  // see.
  const entries = (viewer: string, parties: Listed[]) =>
    parties.filter((party) => isVisible(db, viewer, party)).map(entryOf)

  // Reads the party again in full, because `Listed` lacks columns such as `website` and
  // `resourceList`. The host's fields are spread first, so a party field of the same name wins.
  const row = ({ party: { partyId: id }, session, total, state }: Entry) => {
    const party = findParty(db, id)
    const { partyId, communityId, subject, brightPoints, addressType, address, website, multiSession, browseNum } = party
    const { sessionId, startTime, endTime, price } = session
    return {
      ...brief(findUser(db, party.userId) ?? missing('用户'), now()),
      partyId, sessionId, communityId, subject, brightPoints, addressType, address, website, multiSession, browseNum,
      resourceList: JSON.parse(party.resourceList),
      sessionNum: total,
      partyStartTime: startTime,
      startTime, endTime, state,
      price: priceText(price),
      collectNum: collectNum(db, 'party', partyId),
    }
  }

  const choice = (entry: Entry) => {
    const { partyId, communityId, subject, resourceList, brightPoints, addressType, address, website, partyStartTime } = row(entry)
    return { partyId, targetId: partyId, communityId, subject, resourceList, brightPoints, addressType, address, website, partyStartTime }
  }

  return { entryOf, entries, row, choice }
}

export const feed: Family = (core) => {
  const { api, db } = core
  const { entryOf, entries, row: plain, choice } = partyRows(core)
  // Opened as a party, its page offers sessions, ticket kinds and prices; opened by a session, one button.
  const row = (entry: Entry) => ({ ...plain(entry), targetType: 'party', targetId: entry.party.partyId })

  // Each order is made per request from its context and yields a comparator; all of them keep the
  // rank first, so a party that is over never passes one still open.
  const orders = table<(context: Context) => (a: Entry, b: Entry) => number>({
    recommend: () => {
      // One collector weighs as much as 20 views: 30 views and 2 collectors make 70 and beat 60
      // views with none.
      const liking = ({ party }: Entry) => party.browseNum + 20 * collectNum(db, 'party', party.partyId)
      return (a, b) => rank(a) - rank(b) || liking(b) - liking(a)
    },
    distance: ({ terminal }) => {
      // A party without a known distance goes to the end of its rank, and such parties are then
      // arranged by time among themselves.
      const metres = ({ party }: Entry) => distance(terminal, party) ?? Number.MAX_SAFE_INTEGER
      return (a, b) => rank(a) - rank(b) || metres(a) - metres(b) || byTime(a, b)
    },
  })

  /** A community's parties are passed on by its members only. */
  const mayRecommend = (userId: string) => ({ communityId }: Listed) => !communityId || isCommunityMember(db, communityId, userId)

  api.on(partyApi.getPartyList, { open: true }, (context) => {
    const { body, userId } = context
    const holds = lookingFor(body.keyword)
    // Only who looks for a party to recommend names a role.
    const isOffered = body.role === undefined ? () => true : mayRecommend(userId)
    const parties = listedParties(db).filter((party) => holds(party.subject) && isOffered(party))
    // A missing or unknown `type` falls back to the order by time.
    const order = orders[text(body.type)]?.(context) ?? byTime
    return paged(body, entries(userId, parties).sort(order), row)
  })

  api.on(indexApi.getHistoryList, { open: true }, ({ userId, body }) => {
    const past = entries(userId, listedParties(db)).filter(({ state }) => state === ENDED)
    // Every entry left has rank 2, so the latest start comes first.
    return paged(body, past.sort(byTime), row)
  })

  api.on(indexApi.getSearchPartyList, { open: true }, ({ userId, body }) => {
    const holds = lookingFor(body.keyword)
    const parties = listedParties(db)
      .filter(({ subject, brightPoints, tag }) => holds(subject, brightPoints, tag))
    return paged(body, entries(userId, parties).sort(byTime), choice)
  })

  /** What a post can recommend: the parties hosted or joined, or with neither asked for, one's own and then all others. */
  api.on(partyApi.getMyManagePartyList, ({ userId, body }) => {
    const holds = lookingFor(body.keyword)
    const joined = new Set(db.all<{ partyId: string }>('select partyId from signUp where userId = ? and state = 1', userId)
      .map(({ partyId }) => partyId))
    const isOwn = (party: Listed) => party.userId === userId
    // Only the fallback, for neither role, asks whether the party is visible; `member` leaves out
    // one's own parties even if one has signed up for them.
    const isAsked = table<(party: Listed) => boolean>({
      master: isOwn,
      member: (party) => !isOwn(party) && joined.has(party.partyId),
    })[text(body.role)] ?? ((party: Listed) => isVisible(db, userId, party))
    const parties = listedParties(db).filter((party) => holds(party.subject) && isAsked(party)).filter(mayRecommend(userId))
    // Negative when only `a` is one's own, which puts it ahead; 0 leaves the decision to `byTime`.
    const ownFirst = (a: Entry, b: Entry) => Number(isOwn(b.party)) - Number(isOwn(a.party))
    return paged(body, parties.map(entryOf).sort((a, b) => ownFirst(a, b) || byTime(a, b)), choice)
  })

  /** What somebody hosts, and what they have joined as far as the viewer may know. */
  api.on(userApi.getUserPartyList, { open: true }, ({ body, userId }) => {
    const person = text(body.userId)
    const isNear = userId === person || isFollowing(db, userId, person)
    // The last two values widen what shows of joined parties. A stranger passes 'public' twice,
    // which adds nothing; somebody near also gets those marked 'fans-can'; the person themselves
    // passes 1, which makes the condition true for any privacy. `entries` still applies the
    // party's own visibility afterwards.
    const parties = listedParties(db, `userId = ? or partyId in (
      select partyId from signUp where userId = ? and state = ? and (joinPrivacy = 'public' or joinPrivacy = ? or ?))`,
      person, person, standing.JOINED, isNear ? 'fans-can' : 'public', Number(userId === person))
    return paged(body, entries(userId, parties).sort(byTime), row)
  })
}
