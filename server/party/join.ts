/*
 * Sells seats in party sessions, gives them back, and pays the host once a session is over. Both
 * join routes find a price and pass it to takeSeat, which checks, charges and writes the signUp
 * row; confirm then admits the person or leaves the row pending with an application. release
 * undoes a seated row, changing its state before it moves money. A timed job releases pending rows
 * whose session has started and settles ended sessions from the rows still joined. The state
 * column of signUp ties these steps together, so it has to be written before whatever depends on
 * it.
 */
import { partyDetailApi } from '@/api/partyDetailApi'
import type { JoinPrivacy, SignUp } from '@contracts/party'
import { move } from '../wallet/assets'
import { joinGroup, leaveGroup } from '../chat/chat'
import { param } from '../config/config'
import { answersIn } from '../answers'
import type { Context, Core, Family } from '../core'
import { useApproval } from '../identity/pay-password'
import { missing, refuse } from '../refusal'
import { cents, portion, text } from '../values'
import { isCommunityMember } from '../community/community'
import { earn } from '../promote/team'
import { apply, checked, closeApplications, tellApplicant } from './applications'
import {
  ENDED, findParty, findSession, isParticipant, isVisible, kindsOf, OPEN, openChat, priceText, seated, seatsLeft, sessionsOf, standing,
  STARTED, stateOf, ticketsSold, type Party, type Session, type TicketKind,
} from './party'
import { payRebates, promisedTo } from './promotion'

export interface SignUpRow {
  joinId: string
  userId: string
  partyId: string
  sessionId: string
  /** Empty where the session has one price. */
  typeId: string
  /** Empty outside a group-buy. */
  groupId: string
  /** As JSON. */
  form: string
  inviteCode: string
  /** What its owner was promised for this sale: a fraction of the price. */
  rebate: number
  /** What was paid, in cents. */
  amount: number
  /**
   * A value of standing. A released row stays in the table with its new state, so one person can
   * have several rows for a session, of which the oneSeat index lets at most one be seated.
   */
  state: number
  joinPrivacy: JoinPrivacy
  createTime: number
}

interface Order {
  userId: string
  party: Party
  session: Session
  kind?: TicketKind
  price: number
  groupId?: string
  /** What the request brought: the form and the promoter's code. */
  body: Context['body']
}

export const findKind = ({ db }: Core, typeId: string) =>
  db.one<TicketKind>('select * from ticketKind where typeId = ?', typeId) ?? missing('票种')

export const findSignUp = ({ db }: Core, joinId: string) =>
  db.one<SignUpRow>('select * from signUp where joinId = ?', joinId) ?? missing('报名记录')

/**
 * A state that is neither open nor listed here falls back to the message for a cancelled session
 * in takeSeat.
 */
const closed: Record<number, string> = { [STARTED]: '局已开始', [ENDED]: '局已结束' }

/** Takes a seat and its price, or refuses and takes nothing. Whoever calls says how the sign-up stands then. */
export const takeSeat = (core: Core, { userId, party, session, kind, price, groupId = '', body }: Order) => {
  const { db, now } = core
  const { partyId, subject } = party
  const { sessionId } = session
  const state = stateOf(session, now())
  if (state !== OPEN) refuse(closed[state] ?? '局已取消')
  if (party.privacy === 'community-can' && !isVisible(db, userId, party)) refuse('仅社群成员可报名')
  if (kind?.isGone) refuse('该票种已停售')
  if (isParticipant(db, userId, party, sessionId)) refuse('您已参加该活动场次,请勿重复报名')
  // Uses the same condition as the oneSeat index, so a second sign-up gets a readable refusal here
  // instead of a constraint error at the insert.
  if (db.one(`select 1 from signUp where userId = ? and sessionId = ? and ${seated}`, userId, sessionId)) {
    refuse('您正在拼团中,请等待成团')
  }
  // The price is compared only if the request sends one. If it differs from the price worked out
  // here, the person has to confirm again rather than be charged an amount they did not see.
  if (text(body.price) && cents(body.price) !== price) refuse('价格已更新,请确认后重新报名')
  // The questions are parsed only when formState is a nonzero number; otherwise answersIn gets
  // undefined in their place.
  const form = JSON.stringify(answersIn(body.form, Number(party.formState) ? JSON.parse(party.formItem) : undefined))
  // An empty or zero quantity means that this kind has no limit of its own. With a quantity of 30,
  // the sale is refused once 30 are sold. The session's own limit is checked separately below.
  if (kind?.quantity && ticketsSold(db, kind.typeId) >= kind.quantity) refuse('该票种已售罄')
  if (seatsLeft(db, party, sessionId, []) <= 0) refuse('该场次已满员')

  const inviteCode = text(body.inviteCode, 50)
  // Made before the payment, because the wallet entry refers to the sign-up by this id and the row
  // is written afterwards.
  const joinId = core.id()
  // A free seat skips both the wallet entry and the payment approval.
  if (price > 0) {
    move(core, userId, { amount: -price, comment: `购票-${subject}`, refId: joinId })
    useApproval(core, userId)
  }
  // The rebate is fixed with the sale, as promised at that moment. The row starts as GROUPING,
  // which already holds the seat; joinSession and buyTicket move it on at once through confirm.
  db.insert('signUp', {
    joinId, userId, partyId, sessionId, typeId: kind?.typeId ?? '', groupId, form,
    inviteCode, rebate: promisedTo(db, inviteCode, party), amount: price, state: standing.GROUPING, createTime: now(),
  })
  return joinId
}

/** The sign-up is good: a ticket, and a place in the session's chat. */
export const admit = (core: Core, joinId: string) => {
  const { db, id, now } = core
  const { userId, sessionId } = findSignUp(core, joinId)
  db.run('update signUp set state = ? where joinId = ?', standing.JOINED, joinId)
  closeApplications(core, joinId, checked.PASSED)
  db.insert('ticket', { ticketId: id(), joinId, state: 0, createTime: now() })
  // The chat is keyed by the session's id and is opened first, so that there is a group for the
  // person to join.
  openChat(core, sessionId)
  joinGroup(core, sessionId, userId)
}

/** Paid or free, a seat is the person's at once, unless the host wants to decide. */
export const confirm = (core: Core, { enableCheck }: Party, joinId: string) => {
  if (enableCheck === '0') return admit(core, joinId)
  // While the row is pending the price stays paid and the seat stays taken, but there is no ticket
  // yet; admit creates that.
  core.db.run('update signUp set state = ? where joinId = ?', standing.PENDING, joinId)
  apply(core, joinId, 'party-enroll')
}

interface WayOut {
  /** What is kept of the price, in cents. */
  fee?: number
  /** Who sent the person away, where it was not their own wish. */
  by?: string
}

/** Gives a seat and its price back; `state` says why. */
export const release = (core: Core, joinId: string, state: number, { fee = 0, by }: WayOut = {}) => {
  // The row is read before the update, and its stored amount decides the refund, so a later change
  // of the session's price has no effect.
  const { db } = core
  const signUp = findSignUp(core, joinId)
  // The update matches only a row that is still seated. When two ways out compete, the second
  // changes nothing and is refused here, before any money moves; without this condition the price
  // could be paid back twice.
  if (!db.run(`update signUp set state = ? where joinId = ? and ${seated}`, state, joinId)) refuse('报名记录已失效')
  const { userId, partyId, sessionId } = signUp
  // With 4999 cents paid and a fee of 250, 4749 go back. A free seat, or a fee as high as the
  // price, moves no money.
  const amount = signUp.amount - fee
  if (amount > 0) move(core, userId, { amount, comment: `退款-${findParty(db, partyId).subject}`, refId: joinId })
  // A pending sign-up has no ticket, so this may change no row.
  db.run('update ticket set state = -1 where joinId = ?', joinId)
  // Only a refusal closes open applications as refused. Leaving, removal and lapsing close them as
  // lapsed.
  closeApplications(core, joinId, state === standing.REFUSED ? checked.REFUSED : checked.LAPSED)
  leaveGroup(core, sessionId, userId, by)
}

/** What the success popup shows. */
const shown = (core: Core, joinId: string): SignUp => {
  // Read after confirm has run, so the ticket count tells the two outcomes apart: 1 for a person
  // admitted at once, 0 for one who waits for the host.
  const { db } = core
  const { partyId, sessionId, amount } = findSignUp(core, joinId)
  const { enableCheck, resourceList, subject, addressType, address, multiSession } = findParty(db, partyId)
  return {
    enableCheck, subject, address, multiSession, addressType,
    ticketNum: db.one<{ n: number }>('select count(*) n from ticket where joinId = ?', joinId)!.n,
    resourceList: JSON.parse(resourceList),
    startTime: findSession(db, sessionId).startTime,
    totalSession: sessionsOf(db, partyId).length,
    amount: priceText(amount),
  }
}

/**
 * The member price needs both the kind's discount switch and membership of the party's community;
 * otherwise the normal price applies.
 */
const memberPrice = (core: Core, userId: string, { communityId }: Party, kind: TicketKind) =>
  kind.communityMemberDiscount && isCommunityMember(core.db, communityId, userId) ? kind.communityMemberPrice : kind.price

/** Signs up for a session that has one price. */
export const joinSession = (core: Core, userId: string, body: Context['body']) => {
  const session = findSession(core.db, text(body.sessionId))
  const party = findParty(core.db, session.partyId)
  // A session sold by ticket kind has to go through buyTicket, since session.price would bypass
  // the kind's price and quantity.
  if (kindsOf(core.db, session.sessionId).length) refuse('请先选择票种')
  const joinId = takeSeat(core, { userId, party, session, price: session.price, body })
  confirm(core, party, joinId)
  return joinId
}

/** Signs up by ticket kind, which names the session. */
export const buyTicket = (core: Core, userId: string, body: Context['body']) => {
  const kind = findKind(core, text(body.typeId))
  // The session comes from the kind and not from the request, so the two cannot disagree.
  const session = findSession(core.db, kind.sessionId)
  const party = findParty(core.db, session.partyId)
  const joinId = takeSeat(core, { userId, party, session, kind, price: memberPrice(core, userId, party, kind), body })
  confirm(core, party, joinId)
  return joinId
}

/** Hosts get their income some minutes after the end, as the app tells them. */
const SETTLEMENT = 5 * 60_000

export const join: Family = (core) => {
  const { api, db, now } = core
  // oneSeat covers seated rows only, which lets a person sign up again after a release. In
  // settlement the session's id is the primary key, so a session cannot be recorded as settled
  // twice.
  db.schema(`
    create table if not exists signUp (
      joinId text primary key, userId text, partyId text, sessionId text, typeId text, groupId text, form text,
      inviteCode text, rebate real default 0, amount integer, state integer, joinPrivacy text default 'public', createTime integer
    );
    create unique index if not exists oneSeat on signUp (userId, sessionId) where ${seated};
    create index if not exists signUpOf on signUp (userId, partyId);
    create index if not exists signUpParty on signUp (partyId, state, createTime);
    create index if not exists signUpPending on signUp (sessionId) where state = ${standing.PENDING};
    create index if not exists signUpSession on signUp (sessionId, state);
    create index if not exists signUpKind on signUp (typeId);
    create index if not exists signUpGroup on signUp (groupId);
    create table if not exists ticket (
      ticketId text primary key, joinId text, state integer, attempt text default '', createTime integer
    );
    create index if not exists ticketOf on ticket (joinId);
    create table if not exists settlement (
      sessionId text primary key, userId text, amount integer, fee integer, createTime integer
    );
  `)

  // It used to be worked out only when the session was settled.
  db.since('signUp.rebate', () => {
    // Rows without a code keep the column's default of 0.
    for (const { joinId, partyId, inviteCode } of db.all<SignUpRow>("select * from signUp where inviteCode <> ''")) {
      db.run('update signUp set rebate = ? where joinId = ?', promisedTo(db, inviteCode, findParty(db, partyId)), joinId)
    }
  })

  api.on(partyDetailApi.joinSession, ({ userId, body }) => shown(core, joinSession(core, userId, body)))
  api.on(partyDetailApi.setJoinGroup, ({ userId, body }) => shown(core, buyTicket(core, userId, body)))

  const settle = ({ sessionId, partyId }: Session) => {
    // Marked before the income is looked at, so that a session without any is not picked up again
    // on each tick.
    db.run('update partySession set isSettled = 1 where sessionId = ?', sessionId)
    const sql = 'select coalesce(sum(amount), 0) amount from signUp where sessionId = ? and state = ?'
    const { amount } = db.one<{ amount: number }>(sql, sessionId, standing.JOINED)!
    if (!amount) return
    const party = findParty(db, partyId)
    const { userId, subject } = party
    // The host gets the rest: 4999 cents less a fee of 250 make 4749. The rebates are worked out
    // from that net amount too.
    const fee = portion(amount, param('party.ticket.service.fee.rate'))
    db.insert('settlement', { sessionId, userId, amount, fee, createTime: now() })
    earn(core, userId, { amount: amount - fee, comment: `售票收益-${subject}`, refId: sessionId }, fee)
    payRebates(core, party, sessionId, amount - fee)
  }

  core.onTime(() => {
    // Whom the host has not let in by the start gets the money back.
    const late = `select joinId from signUp join partySession using (sessionId) where state = ${standing.PENDING} and startTime <= ?`
    for (const { joinId } of db.all<{ joinId: string }>(late, now())) {
      // No fee is passed, so the whole price goes back.
      release(core, joinId, standing.LAPSED)
      tellApplicant(core, joinId, 'enroll-check-timeout')
    }
    // Compares with the time five minutes ago: a session that ended at 20:00 is settled by the
    // first tick from 20:05 on. Cancelled sessions are left out.
    db.all<Session>('select * from partySession where not isSettled and cancelled = 0 and endTime <= ?', now() - SETTLEMENT)
      .forEach(settle)
  })
}
