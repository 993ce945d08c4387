import { userApi } from '@/api/userApi'
import type { Resource } from '@contracts/common'
import type { Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { brief, findUser } from '../user/user'
import { paged, text, yuan } from '../values'
import { checked, closeApplications } from './applications'
import { findParty, findSession, OPEN, STARTED, stateOf, type Party, type Session } from './party'

/** A ticket with the sign-up that it belongs to. */
export interface Ticket {
  ticketId: string
  joinId: string
  sessionId: string
  /** Who holds it. */
  userId: string
  /** What was paid, in cents. */
  amount: number
  /** 0 unused, 1 checked in, -1 given back. */
  state: number
  /** The check that has let its holder in. */
  attempt: string
  /** When it was bought. */
  createTime: number
}

const EXPIRED = -2

export const ticketsWhere = ({ db }: Core, condition: string, ...values: string[]) =>
  db.all<Ticket>(
    `select ticketId, joinId, sessionId, userId, amount, ticket.state, attempt, signUp.createTime
      from ticket join signUp using (joinId) where ${condition} order by ticketId desc`, ...values)

const isOver = (session: Session, now: number) => ![OPEN, STARTED].includes(stateOf(session, now))

/** One that nobody has used lapses with its session. */
const standingOf = ({ state }: Ticket, session: Session, now: number) =>
  state === 0 && isOver(session, now) ? EXPIRED : state

/** What tickets, checks and sales tell of a session. */
export const sessionFields = (party: Party, { sessionNum, startTime, endTime }: Session) => ({
  subject: party.subject,
  resourceList: JSON.parse(party.resourceList) as Resource[],
  multiSession: party.multiSession,
  address: party.address,
  sessionNum, startTime, endTime,
})

export const holderOf = ({ db, now }: Core, userId: string) => brief(findUser(db, userId) ?? missing('用户'), now())

/** Lets a ticket's holder in, and answers how the ticket stood before; the same attempt gets the same answer. */
export const checkIn = (core: Core, ticket: Ticket, attempt: string, isFor = true) => {
  const { db, now } = core
  const session = findSession(db, ticket.sessionId)
  const isAgain = ticket.state === 1 && attempt !== '' && attempt === ticket.attempt
  const state = !isFor ? -1 : isAgain ? 0 : standingOf(ticket, session, now())
  if (state === 0) {
    db.run('update ticket set state = 1, attempt = ? where ticketId = ?', attempt, ticket.ticketId)
    // Who has come isn't leaving any more.
    closeApplications(core, ticket.joinId, checked.LAPSED)
  }
  return {
    ...holderOf(core, ticket.userId),
    ...sessionFields(findParty(db, session.partyId), session),
    price: yuan(ticket.amount),
    state: String(Math.max(state, -1)),
  }
}

/** A guest's tickets, and the way in by the session's own code. */
export const tickets: Family = (core) => {
  const { api, db, now } = core

  const shown = (ticket: Ticket) => {
    const session = findSession(db, ticket.sessionId)
    const party = findParty(db, session.partyId)
    const { ticketId, joinId, sessionId, amount } = ticket
    return {
      ...holderOf(core, party.userId),
      ...sessionFields(party, session),
      ticketId, joinId, sessionId,
      addressType: party.addressType,
      latitude: party.latitude ?? '',
      longitude: party.longitude ?? '',
      price: yuan(amount),
      state: String(standingOf(ticket, session, now())),
    }
  }

  // Of those still to be used, what comes next is looked for; of the others, the latest.
  api.on(userApi.getUserTicketList, ({ userId, body }) => {
    const state = text(body.state)
    const own = ticketsWhere(core, 'userId = ?', userId)
      .map((ticket) => ({ ticket, session: findSession(db, ticket.sessionId) }))
      .filter(({ ticket, session }) => !state || String(standingOf(ticket, session, now())) === state)
    if (state === '0') own.sort((one, other) => one.session.startTime - other.session.startTime)
    return paged(body, own, ({ ticket }) => shown(ticket))
  })

  api.on(userApi.getUserTicketDetail, ({ userId, params }) => {
    const [ticket] = ticketsWhere(core, 'ticketId = ? and userId = ?', params.id, userId)
    return shown(ticket ?? missing('票券'))
  })

  // Who has come back after a refund has two; the later one counts.
  api.on(userApi.getUserTicketCheck, ({ userId, body }) => {
    const [ticket] = ticketsWhere(core, 'sessionId = ? and userId = ?', text(body.id), userId)
    return checkIn(core, ticket ?? refuse('您没有该场次的票券'), text(body.attempt, 50))
  })
}
