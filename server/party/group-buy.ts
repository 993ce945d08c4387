/*
 * Runs group-buys, in which two people buy one ticket kind at its lower price. Opening one takes a
 * paid seat and stores a waiting group; a second buyer takes another seat at the same price, and
 * both sign-ups are confirmed. A group that doesn't fill ends through `close`, whether its opener
 * cancels, the host changes something or its time runs out. Sign-ups carry the `groupId`, which is
 * how a group finds its buyers and the price they paid.
 */
import { partyApi } from '@/api/partyApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type { Context, Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { findUser } from '../user/user'
import { paged, text } from '../values'
import { tellApplicant } from './applications'
import { confirm, findKind, findSignUp, release, takeSeat } from './join'
import { findParty, findSession, priceText, seated, seatsLeft, standing, ticketsSold, type TicketKind, visitParty } from './party'

const SIZE = 2
const DEADLINE = 24 * 3_600_000

/**
 * These numbers are stored in rows and `listed` selects 0 and 1 literally, so the negative ones
 * are the groups that have ended without a second buyer.
 */
const state = { WAITING: 0, FORMED: 1, CANCELLED: -1, LAPSED: -2 } as const

interface GroupBuy {
  groupId: string
  typeId: string
  sessionId: string
  partyId: string
  /** The opener. */
  userId: string
  state: number
  groupEndTime: number
}

/**
 * Opener and second buyer both pass through here; only the price and the group differ, so the
 * rules of `takeSeat` hold for both alike.
 */
const seatFor = (core: Core, userId: string, kind: TicketKind, price: number, groupId: string, body: Context['body']) => {
  const session = findSession(core.db, kind.sessionId)
  const party = findParty(core.db, session.partyId)
  takeSeat(core, { userId, party, session, kind, price, groupId, body })
  return { party, session }
}

export const openGroupBuy = (core: Core, userId: string, body: Context['body']) => {
  const { db, id, now } = core
  const kind = findKind(core, text(body.typeId))
  if (!kind.groupDiscount) refuse('该票种不支持拼团')
  const groupId = id()
  const { party, session: { sessionId, partyId, startTime } } = seatFor(core, userId, kind, kind.groupPrice, groupId, body)
  // Counted after the opener's seat is taken: with a quantity of 10 and 10 now sold, nothing is
  // left for a second buyer. A quantity of 0 or null skips this test, and the session's own seats
  // decide.
  const isLast = kind.quantity && ticketsSold(db, kind.typeId) >= kind.quantity
  if (isLast || seatsLeft(db, party, sessionId, []) < SIZE - 1) refuse('剩余名额不足2人,无法发起拼团')
  // The group never outlives the start of its session: opened 5 hours before, it waits 5 hours,
  // and opened three days before, it waits 24.
  const groupEndTime = Math.min(now() + DEADLINE, startTime)
  db.insert('groupBuy', { groupId, typeId: kind.typeId, sessionId, partyId, userId, state: state.WAITING, groupEndTime })
  return groupId
}

/** Gives its buyers their money back; `word` tells them why, where it wasn't their own wish. */
const close = (core: Core, { groupId }: GroupBuy, reason: number, standingThen: number, word?: 'cancel' | 'group-timeout') => {
  const { db } = core
  db.run('update groupBuy set state = ? where groupId = ?', reason, groupId)
  // Only sign-ups that still hold a seat are released. They are read into a list first, so
  // releasing them cannot disturb the query.
  const held = `select joinId from signUp where groupId = ? and ${seated}`
  for (const { joinId } of db.all<{ joinId: string }>(held, groupId)) {
    release(core, joinId, standingThen)
    if (word) tellApplicant(core, joinId, word)
  }
}

/** What the host does to a session, or to a kind of its tickets, ends the group-buys that wait there: nobody can talk to their openers. */
export const endGroupBuys = (core: Core, of: 'sessionId' | 'typeId', id: string) => {
  // A column name cannot be bound as a value, so `of` is written into the statement; its type
  // admits just these two names.
  const waiting = `select * from groupBuy where ${of} = ? and state = ?`
  for (const group of core.db.all<GroupBuy>(waiting, id, state.WAITING)) {
    // The group counts as cancelled but its sign-ups as lapsed; where the opener cancels, the
    // sign-up is marked cancelled instead and no word is sent.
    close(core, group, state.CANCELLED, standing.LAPSED, 'cancel')
  }
}

/** Two people buy one ticket kind at its lower price; who opened it alone gets the money back. */
export const groupBuy: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists groupBuy (
      groupId text primary key, typeId text, sessionId text, partyId text, userId text, state integer, groupEndTime integer
    );
    create index if not exists groupBuyOf on groupBuy (partyId);
    create index if not exists groupBuyWaiting on groupBuy (groupEndTime) where state = ${state.WAITING};
  `)

  const find = (groupId: string) =>
    db.one<GroupBuy>('select * from groupBuy where groupId = ?', groupId) ?? missing('拼团')

  /** The opener first. */
  const buyers = (groupId: string) =>
    db.all<{ userId: string; joinId: string }>('select userId, joinId from signUp where groupId = ? order by joinId', groupId)

  /** Both pay the same, whatever the host charges by now. */
  const priceIn = ({ groupId, userId }: GroupBuy) =>
    db.one<{ amount: number }>('select amount from signUp where groupId = ? and userId = ?', groupId, userId)!.amount

  api.on(partyDetailApi.setNewGroup, ({ userId, body }) => ({ groupId: openGroupBuy(core, userId, body) }))

  api.on(partyDetailApi.setGroup, ({ userId, body }) => {
    const group = find(text(body.groupId))
    if (group.state === state.FORMED) refuse('拼团已完成')
    if (group.state === state.CANCELLED) refuse('拼团已取消')
    if (group.state === state.LAPSED) refuse('拼团已失效')
    if (group.userId === userId) refuse('不能参与自己发起的拼团')
    // Whoever brought the first buyer has brought the second too, unless somebody else did.
    const [opener] = buyers(group.groupId)
    // A code sent by the second buyer wins; an empty one falls back to the opener's. The opener is
    // the first row because buyers are sorted by `joinId`, which needs later ids to sort higher.
    const inviteCode = text(body.inviteCode) || findSignUp(core, opener!.joinId).inviteCode
    const { party } = seatFor(core, userId, findKind(core, group.typeId), priceIn(group), group.groupId, { ...body, inviteCode })
    db.run('update groupBuy set state = ? where groupId = ?', state.FORMED, group.groupId)
    // The buyers are read again after `seatFor`, so the list now holds the newcomer as well and
    // both get confirmed.
    for (const { joinId } of buyers(group.groupId)) confirm(core, party, joinId)
  })

  api.on(partyApi.setCancelGroup, ({ userId, body }) => {
    const group = find(text(body.id))
    if (group.userId !== userId || group.state !== state.WAITING) refuse('拼团无法取消')
    close(core, group, state.CANCELLED, standing.CANCELLED)
  })

  // The `state` taken from the group hides the table of states above, so the names in that table
  // cannot be used inside this function.
  const rowOf = ({ groupId, state, groupEndTime }: GroupBuy) => {
    const members = buyers(groupId).map(({ userId }) => {
      const user = findUser(db, userId)
      return { userId, nickname: user?.nickname ?? '', avatar: user?.avatar ?? '', sex: user?.sex ?? '' }
    })
    return { groupId, state, groupEndTime, memberSize: members.length, members }
  }

  api.on(partyDetailApi.getGroupDetail, { open: true }, ({ userId, params }) => {
    const group = find(params.id)
    const { members, ...row } = rowOf(group)
    const { subject, resourceList, addressType, address } = visitParty(db, userId, group.partyId)
    // The normal price is what the kind costs now, while the group price below is what the opener
    // paid. The two can drift apart once the host changes prices.
    const { price } = findKind(core, group.typeId)
    return {
      ...row, subject, addressType, address,
      partyId: group.partyId,
      resourceList: JSON.parse(resourceList),
      startTime: findSession(db, group.sessionId).startTime,
      price: priceText(price),
      groupPrice: priceText(priceIn(group)),
      memberList: members,
    }
  })

  /** Those of a party, or of one of its sessions. */
  const listed = ({ userId, body: { partyId, sessionId, excludeGroupId } }: Context) =>
    db.all<GroupBuy>('select * from groupBuy where partyId = ? and state in (0, 1) order by groupId',
      visitParty(db, userId, text(partyId)).partyId)
      .filter((group) => !sessionId || group.sessionId === sessionId)
      .filter(({ groupId }) => groupId !== excludeGroupId)

  api.on(partyDetailApi.getGroupList, { open: true }, (context) =>
    paged(context.body, listed(context), (group) => {
      // A list row shows the opener's name and picture at its top level. The opener's `userId` is
      // taken out on the way and so does not appear there.
      const { members: [{ userId: _, ...opener }], ...row } = rowOf(group)
      return { ...opener, ...row }
    }))

  // Formed groups are listed but not counted, as nobody can join them any more.
  api.on(partyDetailApi.getGroupTotal, { open: true }, (context) =>
    listed(context).filter((group) => group.state === state.WAITING).length)

  core.onTime(() => {
    // Closing moves a group out of WAITING, so the next run doesn't find it and pays nobody back
    // twice.
    const due = `select * from groupBuy where state = ${state.WAITING} and groupEndTime <= ?`
    db.all<GroupBuy>(due, now()).forEach((group) => close(core, group, state.LAPSED, standing.LAPSED, 'group-timeout'))
  })
}
