import type { Context, Core, Family } from '../core'
import { distance } from '../map/places'
import { refuse } from '../refusal'
import { complain } from '../user/blocks'
import { avatarInfo, findUser, relationship } from '../user/user'
import { list, needed, paged, text } from '../values'
import {
  ENDED, findParty, findSession, isParticipant, kindsOf, leadingSession, OPEN, priceText, seatsLeft, seatsTaken,
  sessionsOf, standing, stateOf, ticketsSold, type Party, type Session,
} from './party'

const count = ({ db }: Core, sql: string, ...values: string[]) => db.one<{ n: number }>(sql, ...values)!.n

export const collectNum = (core: Core, partyId: string) =>
  count(core, "select count(*) n from collect where sourceType = 'party' and sourceId = ?", partyId)

/** What a host has done so far, under the name. */
const hostRecord = (core: Core, userId: string) => ({
  createPartyNum: count(core, 'select count(*) n from party where userId = ?', userId),
  joinPartyNum: count(core, 'select count(*) n from signUp where userId = ? and state = 1', userId),
  favorableRate: core.db.one<{ rate: string }>('select rate from favorableRate where userId = ?', userId)?.rate ?? '',
})

/** One session of a party with the party's own fields; what depends on the viewer is worked out here. */
const partyInfo = (core: Core, { userId, terminal }: Context, party: Party, session: Session) => {
  const { db, now } = core
  const sessions = sessionsOf(db, party.partyId)
  const state = stateOf(session, now())
  const isCollected = "select 1 from collect where userId = ? and sourceType = 'party' and sourceId = ?"
  return {
    ...party,
    ...avatarInfo(findUser(db, party.userId) ?? refuse('用户不存在'), now()),
    ...hostRecord(core, party.userId),
    resourceList: JSON.parse(party.resourceList),
    formItem: undefined,
    distance: distance(terminal, party) ?? '',
    sessionId: session.sessionId,
    sessionNum: session.sessionNum,
    totalSession: sessions.length,
    startTime: session.startTime,
    endTime: session.endTime,
    partyStartTime: sessions[0].startTime,
    state,
    sessionState: state,
    price: priceText(session.price),
    joinPlayer: seatsTaken(db, session.sessionId),
    join: Number(isParticipant(db, userId, party, session.sessionId)),
    joinSessionNum: sessions.filter(({ sessionId }) => isParticipant(db, userId, party, sessionId)).length,
    collect: Number(!!db.one(isCollected, userId, party.partyId)),
    collectNum: collectNum(core, party.partyId),
  }
}

const dayOf = (time: number) => {
  const date = new Date(time)
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].map((part) => String(part).padStart(2, '0')).join('-')
}

/** The party page's reads, and what a visitor does there without signing up. */
export const record: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists favorableRate (userId text primary key, rate text);
  `)

  const view = (context: Context, party: Party, session: Session) => {
    db.run('update party set browseNum = browseNum + 1 where partyId = ?', party.partyId)
    return partyInfo(core, context, { ...party, browseNum: party.browseNum + 1 }, session)
  }

  api.get('/api/home-page/party/:partyId', { open: true }, (context) => {
    const party = findParty(db, context.params.partyId)
    return view(context, party, leadingSession(sessionsOf(db, party.partyId), now()))
  })

  api.get('/api/home-page/session/:sessionId', { open: true }, (context) => {
    const session = findSession(db, context.params.sessionId)
    return view(context, findParty(db, session.partyId), session)
  })

  api.get('/api/home-page/party/session-id/:partyId', { open: true }, ({ params }) =>
    leadingSession(sessionsOf(db, params.partyId), now()).sessionId)
  api.get('/api/home-page/session/party-id/:sessionId', { open: true }, ({ params }) =>
    findSession(db, params.sessionId).partyId)

  // Opened by a session's id, the party page asks before it knows the party.
  api.get('/api/home-page/party/promote-rebate/', { open: true }, () => 0)
  api.get('/api/home-page/party/promote-rebate/:partyId', { open: true }, ({ params }) =>
    findParty(db, params.partyId).rebate)

  api.get('/api/party/comment/:partyId', { open: true }, ({ params: { partyId } }) => ({
    partyId,
    completeSession: sessionsOf(db, partyId).some((session) => stateOf(session, now()) === ENDED) ? '1' : '0',
  }))

  const sessionInfo = (userId: string, party: Party) => ({ sessionId, sessionNum, startTime, endTime, price }: Session) => ({
    sessionId, sessionNum, startTime, endTime,
    price: priceText(price),
    tips: isParticipant(db, userId, party, sessionId) ? 'join'
      : seatsLeft(db, party, sessionId) > 0 ? 'can-join' : 'full',
  })

  /** The calendar offers what is still to come. */
  const comingSessions = (partyId: string) => sessionsOf(db, partyId).filter((session) => stateOf(session, now()) === OPEN)

  api.post('/api/home-page/party/session-list', { open: true }, ({ userId, body }) => {
    const party = findParty(db, text(body.partyId))
    const days = list(body.dayList).map((day) => text(day))
    const sessions = comingSessions(party.partyId)
    if (!days.length) return paged(body, sessions, sessionInfo(userId, party))
    const chosen = sessions.filter(({ startTime }) => days.includes(dayOf(startTime)))
    return { list: chosen.map(sessionInfo(userId, party)), total: chosen.length, pages: 1 }
  })

  api.get('/api/home-page/party/session-day-list/:partyId', { open: true }, ({ params }) =>
    [...new Set(comingSessions(params.partyId).map(({ startTime }) => dayOf(startTime)))])

  api.post('/api/v2/party/join-session-list', ({ userId, body }) => {
    const party = findParty(db, text(body.partyId))
    const own = sessionsOf(db, party.partyId).filter(({ sessionId }) => isParticipant(db, userId, party, sessionId))
    return paged(body, own, sessionInfo(userId, party))
  })

  api.post('/api/home-page/session/member-list', { open: true }, ({ userId: viewer, body }) => {
    const { sessionId, partyId } = findSession(db, text(body.sessionId))
    const members = db.all<{ userId: string }>(
      'select userId from signUp where sessionId = ? and state = ? order by joinId', sessionId, standing.JOINED)
    return paged(body, [{ userId: findParty(db, partyId).userId }, ...members], ({ userId }) => {
      const user = findUser(db, userId) ?? refuse('用户不存在')
      return { ...avatarInfo(user, now()), tag: user.tag, relationship: relationship(db, viewer, userId) }
    })
  })

  api.get('/api/session/check-member/:sessionId', { open: true }, ({ userId, params }) => {
    const { sessionId, partyId } = findSession(db, params.sessionId)
    return Number(isParticipant(db, userId, findParty(db, partyId), sessionId))
  })

  api.get('/api/v2/party/form-item/:partyId', { open: true }, ({ params }) =>
    JSON.parse(findParty(db, params.partyId).formItem))

  api.get('/api/v3/session/list-ticket-type/:sessionId', { open: true }, ({ params }) =>
    kindsOf(db, params.sessionId).map((kind) => ({
      ...kind,
      price: priceText(kind.price),
      communityMemberPrice: priceText(kind.communityMemberPrice),
      groupPrice: priceText(kind.groupPrice),
      groupSize: 2,
      useQuantity: ticketsSold(db, kind.typeId),
    })))

  api.post('/api/complain/party-create', ({ userId, body }) => {
    const { partyId } = findParty(db, needed(body.partyId, '局不存在'))
    complain(core, userId, partyId)
  })
}
