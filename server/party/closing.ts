/*
 * Lets a host cancel a session nobody has joined, end a running one early, or close or hide a
 * whole party. Each handler first checks through the party's owner that the caller is the host,
 * then judges sessions by their state at the current time, and writes last. Cancelling has one
 * path, which ends waiting group-buys, marks the row and closes the chat; closing one session and
 * closing many both go through it.
 */
import { partyApi } from '@/api/partyApi'
import { dismissGroup } from '../chat/chat'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'
import { text } from '../values'
import { endGroupBuys } from './group-buy'
import { ENDED, findParty, findSession, guestNum, OPEN, sessionsOf, STARTED, stateOf, type Session } from './party'

/** There is nothing more to talk about. */
export const closeChat = (core: Core, host: string, sessionId: string) => {
  if (core.db.one('select 1 from chatGroup where groupId = ?', sessionId)) dismissGroup(core, sessionId, host)
}

/** For a session without guests. */
export const cancelSession = (core: Core, host: string, { sessionId }: Session) => {
  const { db, now } = core
  // A group-buy that still waits does not count as a guest, so its session can get this far, and
  // its opener is paid back here.
  endGroupBuys(core, 'sessionId', sessionId)
  db.run('update partySession set cancelled = -2, cancelTime = ? where sessionId = ?', now(), sessionId)
  closeChat(core, host, sessionId)
}

/** A host's ways to end a session, or all of a party. */
export const closing: Family = (core) => {
  const { api, db, now } = core

  const hostedParty = (userId: string, partyId: unknown) => {
    const party = findParty(db, text(partyId))
    return party.userId === userId ? party : refuse('仅局主可操作', { code: 403 })
  }
  const hostedSession = (userId: string, sessionId: unknown) => {
    const session = findSession(db, text(sessionId))
    hostedParty(userId, session.partyId)
    return session
  }

  // The host's page may not know yet of whoever has just signed up.
  api.on(partyApi.setSessionClose, ({ userId, body }) => {
    const session = hostedSession(userId, body.sessionId)
    const state = stateOf(session, now())
    if (state !== OPEN) refuse(state === STARTED ? '局已开始' : state === ENDED ? '局已结束' : '局已取消')
    if (guestNum(db, session.sessionId)) refuse('当前组局中已有成员报名,请先与成员协调退出')
    cancelSession(core, userId, session)
  })

  /** Ended now, it is settled some minutes later like any other. */
  api.on(partyApi.setSessionConfirm, ({ userId, body }) => {
    const session = hostedSession(userId, body.id)
    const state = stateOf(session, now())
    if (state !== STARTED) refuse(state === OPEN ? '局未开始' : state === ENDED ? '局已结束' : '局已取消')
    db.run('update partySession set endTime = ? where sessionId = ?', now(), session.sessionId)
  })

  api.on(partyApi.setPartyMultiClose, ({ userId, body }) => {
    const { partyId } = hostedParty(userId, body.id)
    // The filter also acts: it cancels an open session without guests, for which the callback
    // returns undefined, so that session drops out. Ended and cancelled ones drop out too. With
    // one empty open session, one open with two guests and one ended, the answer is 1.
    const left = sessionsOf(db, partyId).filter((session) => {
      const state = stateOf(session, now())
      if (state === OPEN && !guestNum(db, session.sessionId)) cancelSession(core, userId, session)
      else return state === OPEN || state === STARTED
    })
    return left.length
  })

  /** Only the host's lists forget it. */
  api.on(partyApi.setPartyMultiDelete, ({ userId, body }) => {
    const { partyId } = hostedParty(userId, body.id)
    if (sessionsOf(db, partyId).some((session) => [OPEN, STARTED].includes(stateOf(session, now())))) refuse('请先关闭该组局')
    db.run('insert or ignore into hiddenRecord values (?, ?)', userId, partyId)
  })
}
