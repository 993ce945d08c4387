/*
 * Builds the lists of sessions that somebody hosts or has signed up for, with their filters, order
 * and badges. ownSessions reads both kinds from the database and brings them into one shape, Own,
 * on which the filters, the sorting and the row builders work. The main list groups these by party
 * and shows a party of several sessions as one row, while the list of a single party shows each
 * session. States are worked out from the clock at each request rather than stored. Records named
 * in hiddenRecord are left out of ownSessions, so the counts made from it ignore them too.
 */
import { myApi } from '@/api/myApi'
import { partyApi } from '@/api/partyApi'
import { table } from '@/runtime/table'
import type { MyPartyInfo } from '@contracts/party'
import type { Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { paged, text } from '../values'
import type { SignUpRow } from './join'
import {
  ENDED, findParty, leadingSession, memberNum, OPEN, priceText, sessionsOf, standing, STARTED, stateOf, type Party, type Session,
} from './party'
import { hasRatedAll } from './ratings'

type Seat = Pick<SignUpRow, 'joinId' | 'amount' | 'groupId' | 'joinPrivacy'> & { joinState: number }

/** A session that somebody hosts or has signed up for. */
export interface Own extends Session, Seat {
  role: 'master' | 'member'
  sessionState: number
  /** They have been or will be there with others, and haven't rated it. */
  isUnrated: boolean
}

/**
 * The negative keys are the values of a session's cancelled field, which stateOf hands on
 * unchanged.
 */
const sessionStates: Record<number, string> = {
  [OPEN]: '未开始', [STARTED]: '进行中', [ENDED]: '完成', [-2]: '局主取消', [-3]: '已取消', [-4]: '已过期',
}
const standings: Record<number, string> = {
  [standing.PENDING]: '待审核', [standing.JOINED]: '已参加', [standing.REFUSED]: '未通过', [standing.CANCELLED]: '取消报名',
  [standing.QUIT]: '已退出', [standing.LAPSED]: '已失效', [standing.REMOVED]: '已请出', [standing.GROUPING]: '拼团中',
}

/**
 * This can only hold for an ended session, though isUnrated may already be true while it runs.
 */
const isToRate = ({ sessionState, isUnrated }: Own) => sessionState === ENDED && isUnrated
/**
 * Standings below 0 are out, except GROUPING: at -10 it is negative too, but it still holds a seat
 * while waiting for a second buyer.
 */
const isOut = ({ joinState }: Seat) => joinState < 0 && joinState !== standing.GROUPING

/** By the number of the filter that the pages send; without one, all. */
const filters = table<(own: Own) => boolean>({
  // Filters 0 to 3 divide the sessions without overlap: a session that isn't cancelled and whose
  // person isn't out falls under its state, everything else under 3. Filter 4 picks from those
  // under 2, so a session to be rated appears in both.
  0: (own) => own.sessionState === OPEN && !isOut(own),
  1: (own) => own.sessionState === STARTED && !isOut(own),
  2: (own) => own.sessionState === ENDED && !isOut(own),
  // An application that was refused for a session still to come belongs here and not under 0,
  // because isOut counts as much as the session's own state.
  3: (own) => own.sessionState < 0 || isOut(own),
  4: isToRate,
})

/**
 * The id is put into the SQL as text, so it must be a column name and never a value from a
 * request. Each use adds one placeholder for the user id, which the parameter list has to supply
 * in the same position.
 */
const unhidden = (id: string) => `not exists (select 1 from hiddenRecord where hiddenRecord.userId = ? and recordId = ${id})`

/** All sessions of somebody's own, or those of one party; of several sign-ups for one session, the latest. */
export const ownSessions = ({ db, now }: Core, userId: string, partyId = ''): Own[] => {
  // Stands in the select list, so its user id comes before the parameters of the where clause in
  // both queries.
  const isRated = "exists (select 1 from rating where rating.sessionId = s.sessionId and rating.userId = ? and targetId = '') isRated"
  const hasGuests = `exists (select 1 from signUp where signUp.sessionId = s.sessionId and state = ${standing.JOINED}) hasGuests`
  // Both forms hold exactly one placeholder, which keeps the parameter lists below the same with
  // and without a party.
  const which = partyId ? 's.partyId = ?' : "'' = ?"
  // A host can hide a single session or the whole party, and either one removes the row. The five
  // parameters follow the text: the rating's user, the host, the party and the two hidden checks.
  const hosted = db.all<Session & { isRated: number; hasGuests: number }>(`
    select s.*, ${isRated}, ${hasGuests} from partySession s join party on party.partyId = s.partyId
    where party.userId = ? and ${which} and ${unhidden('s.sessionId')} and ${unhidden('s.partyId')}`,
    userId, userId, partyId, userId, userId)
  // The latest sign-up is chosen before the hidden ones are dropped. Hiding the latest therefore
  // doesn't bring back an earlier one for the same session. Choosing by max(joinId) relies on
  // later sign-ups having greater ids.
  const joined = db.all<Session & Seat & { isRated: number }>(`
    select s.*, joinId, amount, groupId, joinPrivacy, signUp.state joinState, ${isRated}
    from signUp join partySession s on s.sessionId = signUp.sessionId
    where joinId in (select max(joinId) from signUp where userId = ? group by sessionId) and ${which} and ${unhidden('joinId')}`,
    userId, userId, partyId, userId)
  // A hosted session takes its own id as joinId and counts as joined, at the full price. There is
  // something to rate for a host only if a guest was let in, and for a guest only if they were let
  // in themselves.
  return [
    ...hosted.map(({ isRated, hasGuests, ...session }): Own => ({
      ...session, sessionState: stateOf(session, now()), role: 'master', joinId: session.sessionId, joinState: standing.JOINED,
      amount: session.price, groupId: '', joinPrivacy: 'public', isUnrated: !isRated && !!hasGuests,
    })),
    ...joined.map(({ isRated, ...own }): Own => ({
      ...own, sessionState: stateOf(own, now()), role: 'member', isUnrated: !isRated && own.joinState === standing.JOINED,
    })),
  ]
}

/** Applications that wait for the host of a party, or of any session. */
export const waiting = ({ db, now }: Core, host: string, { partyId = '', sessionId = '' } = {}) =>
  db.one<{ n: number }>(`select count(*) n from application join signUp using (joinId)
    join partySession s on s.sessionId = signUp.sessionId join party on party.partyId = s.partyId
    where application.state = 0 and party.userId = ? and cancelled = 0 and startTime > ?
    and ? in ('', s.partyId) and ? in ('', s.sessionId)`, host, now(), partyId, sessionId)!.n

/** What is to come or runs first, the next at the top; then what is over, the latest first. */
const byTime = (a: Own[], b: Own[]) => {
  // Gives a group of sessions one place in the list. With sessions to come at 10 and 20 the time
  // is 10, so the nearest leads. For groups that are over the time is negated: starts of 50 and 30
  // become -50 and -30, which puts 50 first under the same ascending sort.
  const at = (own: Own[]) => {
    // A session that the person is out of counts as over, even if it hasn't started.
    const coming = own.filter((session) => (session.sessionState === OPEN || session.sessionState === STARTED) && !isOut(session))
    return coming.length
      ? { isOver: 0, time: Math.min(...coming.map(({ startTime }) => startTime)) }
      : { isOver: 1, time: -Math.max(...own.map(({ startTime }) => startTime)) }
  }
  const [first, second] = [at(a), at(b)]
  // The difference of isOver decides first; when it is 0, the times do.
  return first.isOver - second.isOver || first.time - second.time
}

/** One's own sessions as one's lists show them. */
export const mine: Family = (core) => {
  const { api, db, now } = core
  // The key allows one entry for each person and record. recordId holds the id of a session, a
  // party or a sign-up, as the queries here compare it with all three.
  db.schema(`
    create table if not exists hiddenRecord (userId text, recordId text, primary key (userId, recordId));
  `)

  // The columns that rows of sessions and of parties have in common; resourceList is stored as
  // JSON and has to be parsed for the page.
  const cardOf = ({ partyId, subject, resourceList, partyType, addressType, address, multiSession, brightPoints }: Party) => ({
    partyId, subject, partyType, addressType, address, multiSession, brightPoints, resourceList: JSON.parse(resourceList),
  })

  const groupOf = ({ joinState, groupId }: Own) => {
    // Other standings have no group to show. For this one the groupBuy row must exist, as its end
    // time is read without a check.
    if (joinState !== standing.GROUPING) return undefined
    const { groupEndTime } = db.one<{ groupEndTime: number }>('select groupEndTime from groupBuy where groupId = ?', groupId)!
    return { groupId, groupEndTime, memberSize: 1 }
  }

  const sessionRow = (userId: string, own: Own): MyPartyInfo => {
    const party = findParty(db, own.partyId)
    const { sessionId, sessionNum, startTime, endTime, sessionState, joinState, joinId, role, cancelTime } = own
    // Rating everybody is asked of those who were let in. Hosts pass this test too, since
    // ownSessions gives them the standing JOINED.
    const isMissing = joinState === standing.JOINED && !hasRatedAll(db, userId, sessionId, party.userId)
    return {
      ...cardOf(party),
      joinId, sessionId, sessionNum, startTime, endTime, role, cancelTime,
      // Hosts have signed up for nothing: whoever sees the party knows that they are there.
      joinPrivacy: role === 'master' && party.privacy === 'private' ? 'private' : own.joinPrivacy,
      partyStartTime: startTime,
      totalJoinRecord: 1,
      sessionPrivacy: party.privacy,
      price: priceText(own.amount),
      joinPlayer: memberNum(db, sessionId),
      sessionState: String(sessionState),
      sessionStateDesc: sessionStates[sessionState] ?? '已取消',
      joinState: String(joinState),
      joinStateDesc: standings[joinState] ?? '',
      unHandleNum: role === 'master' ? waiting(core, userId, { sessionId }) : 0,
      // Told before the end too: a host who ends a session rates it from the same row.
      commentState: own.isUnrated ? '0' : '1',
      commentAllMember: isMissing ? '0' : '1',
      group: groupOf(own),
    }
  }

  /** All of somebody's sessions of one party: nothing can be done to them together, so no state offers it. */
  const partyRow = (party: Party, own: Own[]): MyPartyInfo => {
    // The times span all sessions of the party, while sessionId and the count come from the
    // person's own. A guest who joined only the fourth of four sees the start of the first, but
    // totalJoinRecord 1. The query sorts by start, so the first entry is the earliest; the latest
    // end has to be searched for.
    const sessions = sessionsOf(db, party.partyId)
    // If the own sessions differ in joinPrivacy, the row says private for all of them. own must
    // not be empty, because role and privacy are read from its first entry.
    return {
      ...cardOf(party),
      joinId: party.partyId,
      sessionId: leadingSession(own, now()).sessionId,
      sessionNum: 1,
      startTime: sessions[0].startTime,
      endTime: Math.max(...sessions.map(({ endTime }) => endTime)),
      partyStartTime: sessions[0].startTime,
      role: own[0].role,
      joinPrivacy: own.every(({ joinPrivacy }) => joinPrivacy === own[0].joinPrivacy) ? own[0].joinPrivacy : 'private',
      totalJoinRecord: own.length,
      sessionPrivacy: party.privacy,
      price: '0', joinPlayer: 0, unHandleNum: 0, cancelTime: 0,
      sessionState: '', sessionStateDesc: '', joinState: '1', joinStateDesc: '', commentState: '1', commentAllMember: '1',
    }
  }

  api.on(partyApi.getMyPartyList, ({ userId, body }) => {
    const [role, multi, state] = [text(body.role), text(body.multiSession), text(body.state)]
    const parties = new Map<string, { party: Party; own: Own[] }>()
    for (const own of ownSessions(core, userId)) {
      // Role and kind of party are tested before the grouping, so sessions dropped here don't
      // count in totalJoinRecord.
      if (role && own.role !== role) continue
      // Takes the party from the group if an earlier session has already loaded it, instead of
      // reading it again for each session.
      const party = parties.get(own.partyId)?.party ?? findParty(db, own.partyId)
      if (multi && party.multiSession !== multi) continue
      const entry = parties.get(own.partyId) ?? { party, own: [] }
      entry.own.push(own)
      parties.set(own.partyId, entry)
    }
    // The state is tested on the finished groups. A party with one open and one ended session is
    // found under both 0 and 2, and each time its row counts 2 sessions. An unknown or missing
    // state lets everything through.
    const entries = [...parties.values()].filter(({ own }) => own.some(filters[state] ?? (() => true)))
    return paged(body, entries.sort((a, b) => byTime(a.own, b.own)), ({ party, own }) =>
      (party.multiSession === '1' ? partyRow(party, own) : sessionRow(userId, own[0])))
  })

  api.on(partyApi.getSessionmore, ({ userId, body }) => {
    const [role, state] = [text(body.role), text(body.state)]
    // The id is required, since ownSessions without one isn't limited to a party. Here the state
    // is tested on each session, so others of the same party drop out.
    const own = ownSessions(core, userId, text(body.partyId) || missing('局'))
      .filter((session) => (!role || session.role === role) && (filters[state]?.(session) ?? true))
      .sort((a, b) => (a.startTime - b.startTime) * (text(body.sort) === 'desc' ? -1 : 1))
    return paged(body, own, (session) => sessionRow(userId, session))
  })

  api.on(partyApi.getmaster, ({ userId, params }) => {
    const party = findParty(db, params.id)
    const own = ownSessions(core, userId, party.partyId)
    const isHost = party.userId === userId
    // Any sign-up found by ownSessions is enough, also one that was refused or cancelled; hidden
    // ones aren't found.
    if (!isHost && !own.length) refuse('您未参加该局')
    const sessions = sessionsOf(db, party.partyId)
    // The state comes from all sessions of the party and not only from the person's own, so host
    // and guest read the same text.
    const state = stateOf(leadingSession(sessions, now()), now())
    const { brightPoints: _, ...card } = cardOf(party)
    // The host's total counts every session, hidden ones included, a guest's only their own. For a
    // guest notHandle comes out as 0, because waiting counts only applications to parties that the
    // given user hosts.
    return {
      ...card,
      role: isHost ? 'master' as const : 'member' as const,
      totalJoinRecord: isHost ? sessions.length : own.length,
      partyStartTime: sessions[0].startTime,
      partyEndTime: Math.max(...sessions.map(({ endTime }) => endTime)),
      sessionStateDesc: sessionStates[state] ?? '',
      joinState: '1',
      joinStateDesc: '',
      notHandle: waiting(core, userId, { partyId: party.partyId }),
      notRecommend: own.filter(isToRate).length,
    }
  })

  /** How many applications wait for the host, and how many parties for a rating. */
  api.on(partyApi.getPartyBadgeRemind, ({ userId }) => ({
    notHandle: waiting(core, userId),
    notRecommend: new Set(ownSessions(core, userId).filter(isToRate).map(({ partyId }) => partyId)).size,
  }))

  api.on(myApi.getMyPartyMultiList, ({ userId, body }) => {
    // One session that is open or under way is enough; a party whose sessions have all ended or
    // been cancelled is closed.
    const isRunning = ({ sessions }: { sessions: Session[] }) =>
      sessions.some((session) => [OPEN, STARTED].includes(stateOf(session, now())))
    // Only hiding the whole party matters here: a single hidden session still counts in the total
    // and can still be the leading one.
    const own = db.all<Party>(`select * from party where userId = ? and multiSession = '1' and ${unhidden('partyId')}
      order by createTime desc, partyId desc`, userId, userId)
      .map((party) => ({ party, sessions: sessionsOf(db, party.partyId) }))
      .filter((entry) => isRunning(entry) === (text(body.type) !== 'close'))
    // sessionNum names the session that speaks for the party now, so with the first of three over
    // and the second to come it is 2, while totalSession stays 3.
    return paged(body, own, (entry) => ({
      partyId: entry.party.partyId,
      subject: entry.party.subject,
      resourceList: JSON.parse(entry.party.resourceList),
      sessionNum: leadingSession(entry.sessions, now()).sessionNum,
      totalSession: entry.sessions.length,
      partyState: isRunning(entry) ? '2' : '-2',
    }))
  })
}
