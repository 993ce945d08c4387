import { partyApi } from '@/api/partyApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type { SessionInfo } from '@contracts/party'
import type { Context, Core, Family } from '../core'
import { distance } from '../map/places'
import { missing } from '../refusal'
import { complain } from '../user/blocks'
import { collectNum, hasCollected } from '../user/collected'
import { brief, findUser, relationship } from '../user/user'
import { dayOf, list, needed, paged, text } from '../values'
import { noteView } from './history'
import {
  findParty, findSession, isParticipant, kindsOf, leadingSession, OPEN, priceText, memberNum, seatsLeft,
  sessionsOf, shownKind, standing, stateOf, type Party, type Session,
  visitParty,
} from './party'
import { favorableRate } from './ratings'

const count = ({ db }: Core, sql: string, ...values: string[]) => db.one<{ n: number }>(sql, ...values)!.n

export const joinPartyNum = (core: Core, userId: string) =>
  count(core, 'select count(*) n from signUp where userId = ? and state = 1', userId)

/** What a host has done so far, under the name. */
const hostRecord = (core: Core, userId: string) => ({
  createPartyNum: count(core, 'select count(*) n from party where userId = ?', userId),
  joinPartyNum: joinPartyNum(core, userId),
  favorableRate: favorableRate(core.db, userId),
})

/** What somebody will go to or has been to: a cancelled session is neither. */
const joinedSessions = ({ db }: Core, userId: string, party: Party) =>
  sessionsOf(db, party.partyId).filter(({ sessionId, cancelled }) => !cancelled && isParticipant(db, userId, party, sessionId))

type Viewing = Pick<Context, 'userId' | 'terminal'>

/** One session of a party with the party's own fields; what depends on the viewer is worked out here. */
const partyInfo = (core: Core, { userId, terminal }: Viewing, party: Party, session: Session) => {
  const { db, now } = core
  const state = stateOf(session, now())
  const { formItem: _formItem, rebate: _rebate, createTime: _createTime, privacy: _privacy, browseNum: _browseNum, ...shown } = party
  return {
    ...shown,
    ...brief(findUser(db, party.userId) ?? missing('用户'), now()),
    ...hostRecord(core, party.userId),
    resourceList: JSON.parse(party.resourceList),
    latitude: party.latitude ?? '',
    longitude: party.longitude ?? '',
    distance: distance(terminal, party) ?? '',
    sessionId: session.sessionId,
    sessionNum: session.sessionNum,
    startTime: session.startTime,
    endTime: session.endTime,
    partyStartTime: sessionsOf(db, party.partyId)[0].startTime,
    state,
    sessionState: state,
    priceType: kindsOf(db, session.sessionId).length ? 'ticket-type' : '',
    price: priceText(session.price),
    joinPlayer: memberNum(db, session.sessionId),
    join: Number(isParticipant(db, userId, party, session.sessionId)),
    joinSessionNum: joinedSessions(core, userId, party).length,
    collect: Number(hasCollected(db, userId, 'party', party.partyId)),
    collectNum: collectNum(db, 'party', party.partyId),
  }
}

/** The party page's reads, and what a visitor does there without signing up. */
export const record: Family = (core) => {
  const { api, db, now } = core
  const view = (context: Viewing, partyId: string, session?: Session) => {
    const party = visitParty(db, context.userId, partyId)
    const shown = session ?? leadingSession(sessionsOf(db, partyId), now())
    db.run('update party set browseNum = browseNum + 1 where partyId = ?', party.partyId)
    if (context.userId) noteView(core, context.userId, shown)
    return partyInfo(core, context, party, shown)
  }

  api.on(partyDetailApi.getPartyDetail, { open: true }, (context) => view(context, context.params.id))

  api.on(partyDetailApi.getSessionDetail, { open: true }, (context) => {
    const session = findSession(db, context.params.id)
    return view(context, session.partyId, session)
  })

  api.on(partyDetailApi.getSessionId, { open: true }, ({ params }) =>
    leadingSession(sessionsOf(db, params.id), now()).sessionId)
  api.on(partyDetailApi.getPartyId, { open: true }, ({ params }) =>
    findSession(db, params.id).partyId)

  const isGrouping = (userId: string, sessionId: string) =>
    !!db.one('select 1 from signUp where userId = ? and sessionId = ? and state = ?', userId, sessionId, standing.GROUPING)

  const sessionInfo = (userId: string, party: Party) => ({ sessionId, sessionNum, startTime, endTime, price }: Session): SessionInfo => ({
    sessionId, sessionNum, startTime, endTime,
    price: priceText(price),
    tips: isParticipant(db, userId, party, sessionId) ? 'join'
      : isGrouping(userId, sessionId) ? 'group'
      : seatsLeft(db, party, sessionId) > 0 ? 'can-join' : 'full',
  })

  /** The calendar offers what is still to come. */
  const comingSessions = (partyId: string) => sessionsOf(db, partyId).filter((session) => stateOf(session, now()) === OPEN)

  api.on(partyDetailApi.getSessionList, { open: true }, ({ userId, body }) => {
    const party = visitParty(db, userId, text(body.partyId))
    const days = new Set(list(body.dayList).map((day) => text(day)))
    const sessions = comingSessions(party.partyId)
    if (!days.size) return paged(body, sessions, sessionInfo(userId, party))
    const chosen = sessions.filter(({ startTime }) => days.has(dayOf(startTime)))
    return { list: chosen.map(sessionInfo(userId, party)), total: chosen.length, pages: 1 }
  })

  api.on(partyDetailApi.getSessionDayList, { open: true }, ({ userId, params }) =>
    [...new Set(comingSessions(visitParty(db, userId, params.id).partyId).map(({ startTime }) => dayOf(startTime)))])

  api.on(partyDetailApi.getJoinSessionList, ({ userId, body }) => {
    const party = findParty(db, text(body.partyId))
    return paged(body, joinedSessions(core, userId, party), sessionInfo(userId, party))
  })

  api.on(partyApi.getSessionUserList, { open: true }, ({ userId: viewer, body }) => {
    const { sessionId, partyId } = findSession(db, text(body.sessionId))
    const party = visitParty(db, viewer, partyId)
    const members = db.all<{ userId: string }>(
      'select userId from signUp where sessionId = ? and state = ? order by joinId', sessionId, standing.JOINED)
    return paged(body, [{ userId: party.userId }, ...members], ({ userId }) => {
      const user = findUser(db, userId) ?? missing('用户')
      const { age: _, ...person } = brief(user, now())
      return { ...person, relationship: relationship(db, viewer, userId) }
    })
  })

  api.on(partyDetailApi.getSessionCheckMember, { open: true }, ({ userId, params }) => {
    const { sessionId, partyId } = findSession(db, params.id)
    return Number(isParticipant(db, userId, findParty(db, partyId), sessionId))
  })

  api.on(partyDetailApi.getFormItem, { open: true }, ({ userId, params }) =>
    JSON.parse(visitParty(db, userId, params.id).formItem))

  api.on(partyDetailApi.getTicketList, { open: true }, ({ userId, params }) => {
    const { sessionId, partyId } = findSession(db, params.id)
    visitParty(db, userId, partyId)
    return kindsOf(db, sessionId).map((kind) => shownKind(db, kind))
  })

  api.on(partyDetailApi.complainParty, ({ userId, body }) => {
    const { partyId } = findParty(db, needed(body.partyId, '局不存在'))
    complain(core, userId, partyId)
  })
}
