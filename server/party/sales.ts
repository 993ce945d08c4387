import { myApi } from '@/api/myApi'
import { userApi } from '@/api/userApi'
import { param } from '../config/config'
import type { Family } from '../core'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { paged, portion, text, whole, yuan } from '../values'
import {
  ENDED, findParty, findSession, OPEN, seatsLeft, seatsTaken, sessionsOf, standing, STARTED, stateOf, type Session,
} from './party'
import { checkIn, holderOf, sessionFields, ticketsWhere } from './tickets'

/** The tabs of the sales page. */
const tabs = [OPEN, STARTED, ENDED]

interface Settlement {
  sessionId: string
  amount: number
  fee: number
  createTime: number
}

/** Hosts sell tickets, check them at the door, and follow what comes in. Each sees their own sessions only. */
export const sales: Family = (core) => {
  const { api, db, now } = core

  const hosted = (userId: string, sessionId: unknown) => {
    const session = findSession(db, text(sessionId))
    return findParty(db, session.partyId).userId === userId ? session : refuse('仅局主可查看', { code: 403 })
  }
  /** The tickets of a session; a page that knows none asks too. */
  const soldIn = (userId: string, sessionId: unknown) =>
    sessionId ? ticketsWhere(core, 'sessionId = ?', hosted(userId, sessionId).sessionId) : []

  const soldSession = (session: Session) => {
    const party = findParty(db, session.partyId)
    const left = seatsLeft(db, party, session.sessionId)
    const { endTime: _, ...fields } = sessionFields(party, session)
    return {
      ...fields,
      sessionId: session.sessionId,
      addressType: party.addressType,
      totalSession: sessionsOf(db, session.partyId).length,
      totalNum: Number.isFinite(left) ? left + seatsTaken(db, session.sessionId) : 0,
      remainNum: Number.isFinite(left) ? Math.max(left, 0) : 0,
    }
  }

  api.on(myApi.getMasterTicketSessionList, ({ userId, body }) => {
    const wanted = tabs[whole(body.state, -1)]
    const sessions = db.all<Session>(
      'select partySession.* from partySession join party using (partyId) where userId = ? order by startTime, sessionId', userId)
      .filter((session) => stateOf(session, now()) === wanted)
    return paged(body, wanted === ENDED ? sessions.reverse() : sessions, soldSession)
  })

  api.on(myApi.getMasterTicketSeesionDetail, ({ userId, params }) => {
    const session = hosted(userId, params.id)
    const { latitude, longitude } = findParty(db, session.partyId)
    const sold = soldIn(userId, session.sessionId)
    const good = sold.filter(({ state }) => state >= 0)
    return {
      ...soldSession(session),
      latitude: latitude ?? '',
      longitude: longitude ?? '',
      endTime: session.endTime,
      price: yuan(session.price),
      state: [OPEN, STARTED].includes(stateOf(session, now())) ? '0' : '-1',
      refundNum: sold.length - good.length,
      amount: yuan(good.reduce((sum, { amount }) => sum + amount, 0)),
    }
  })

  api.on(myApi.getMasterTicketList, ({ userId, body }) => {
    const wanted = text(body.state)
    const rows = soldIn(userId, body.sessionId).map((ticket) => ({ ...ticket, state: ticket.state < 0 ? '-1' : '1' }))
    return paged(body, rows.filter(({ state }) => !wanted || state === wanted), ({ userId: holder, createTime, amount, state }) => ({
      ...holderOf(core, holder), tag: findUser(db, holder)!.tag, createTime, price: yuan(amount), state,
    }))
  })

  api.on(userApi.getMasterTicketCheck, ({ userId, body }) => {
    const { sessionId } = hosted(userId, body.sessionId)
    const [ticket] = ticketsWhere(core, 'ticketId = ?', text(body.ticketId))
    const isOwn = ticket && findParty(db, findSession(db, ticket.sessionId).partyId).userId === userId
    return isOwn ? checkIn(core, ticket, text(body.attempt, 50), ticket.sessionId === sessionId) : refuse('该票券不存在!')
  })

  api.on(myApi.getMasterTicketCheckList, ({ userId, body }) =>
    paged(body, soldIn(userId, body.sessionId).filter(({ state }) => state >= 0), ({ userId: holder, state }) => ({
      ...holderOf(core, holder), tag: findUser(db, holder)!.tag, state: String(state),
    })))

  /** With the time of the last sale, and the fee that will be kept. */
  const unsettled = (userId: string) =>
    db.all<Omit<Settlement, 'fee'>>(
      `select sessionId, sum(amount) amount, max(signUp.createTime) createTime
        from party join partySession using (partyId) join signUp using (sessionId)
        where party.userId = ? and not isSettled and cancelled = 0 and signUp.state = ? and amount > 0
        group by sessionId order by startTime`, userId, standing.JOINED)
      .map((row) => ({ ...row, fee: portion(row.amount, param('party.ticket.service.fee.rate')) }))
  const settled = (userId: string) =>
    db.all<Settlement>('select * from settlement where userId = ? order by createTime desc, sessionId desc', userId)
  /** What has reached the wallet. */
  const net = ({ amount, fee }: Settlement) => amount - fee
  const total = (amounts: number[]) => yuan(amounts.reduce((sum, amount) => sum + amount, 0))

  api.on(myApi.getMasterTicketProfit, ({ userId }) => ({
    settled: total(settled(userId).map(net)),
    unsettled: total(unsettled(userId).map(({ amount }) => amount)),
  }))

  const record = ({ sessionId, createTime, fee }: Settlement, amount: number) => {
    const session = findSession(db, sessionId)
    const { subject, multiSession } = findParty(db, session.partyId)
    return { sessionId, subject, multiSession, sessionNum: session.sessionNum, createTime, amount: yuan(amount), fee: yuan(fee) }
  }

  api.on(myApi.getMasterSettleList, ({ userId, body }) =>
    paged(body, settled(userId), (row) => record(row, net(row))))

  api.on(myApi.getMasterUnSettleList, ({ userId, body }) =>
    paged(body, unsettled(userId), (row) => record(row, row.amount)))
}
