/*
 * Registers the requests by which a guest leaves a session, sets who may see a sign-up, or removes
 * a record from their own list. The way out depends on the sign-up: a pending one is cancelled, a
 * free one needs the host's consent, and a paid one returns its ticket. Cancelling and refunding
 * end in release from join.ts, while quitting only files an application.
 */
import { partyApi } from '@/api/partyApi'
import { userApi } from '@/api/userApi'
import { table } from '@/runtime/table'
import { longest } from '@contracts/lengths'
import type { JoinPrivacy } from '@contracts/party'
import { param } from '../config/config'
import type { Family } from '../core'
import { missing, refuse } from '../refusal'
import { portion, text } from '../values'
import { apply, quitReasons } from './applications'
import { findSignUp, release } from './join'
import { ENDED, findParty, findSession, OPEN, standing, stateOf } from './party'

const REFUND_UNTIL = 24 * 3_600_000

const reasons = table<string[]>({
  'party-quit': quitReasons,
  'party-cancel': ['报名人数不足', '天气原因', '场地有变', '时间有冲突'],
})

const isPrivacy = (value: string): value is JoinPrivacy => ['public', 'private', 'fans-can'].includes(value)

/** A guest's ways out of a session, and what becomes of the record. */
export const leaving: Family = (core) => {
  const { api, db, now } = core

  // Someone else's sign-up gets the same answer as one that does not exist.
  const own = (userId: string, joinId: unknown) => {
    const signUp = findSignUp(core, text(joinId))
    return signUp.userId === userId ? signUp : missing('报名记录')
  }
  const isOpen = (sessionId: string) => stateOf(findSession(db, sessionId), now()) === OPEN
  // Passes over returned tickets, whose state is -1. An unused ticket has state 0, so the caller
  // can test the state for truth.
  const ticketOf = (joinId: string) =>
    db.one<{ state: number }>('select state from ticket where joinId = ? and state >= 0', joinId)

  api.on(partyApi.getReasonList, { open: true }, ({ params }) =>
    (reasons[params.id] ?? []).map((name, index) => ({ id: String(index + 1), name })))

  /** By a party's id, for all of one's sign-ups there. */
  api.on(partyApi.setSessionPrivacy, ({ userId, body }) => {
    const [id, privacy] = [text(body.joinId), text(body.privacy)]
    if (!isPrivacy(privacy)) return refuse('可见范围不正确')
    // The id may be a sign-up's or a party's; the userId condition keeps the change to the
    // caller's own rows.
    const sql = 'update signUp set joinPrivacy = ? where userId = ? and ? in (joinId, partyId)'
    if (!db.run(sql, privacy, userId, id)) missing('报名记录')
  })

  api.on(partyApi.setCancelJoin, ({ userId, body }) => {
    const { joinId, state } = own(userId, body.id)
    if (state === standing.JOINED) refuse('局主已通过您的报名')
    if (state !== standing.PENDING) refuse('报名记录已失效')
    release(core, joinId, standing.CANCELLED)
  })

  api.on(partyApi.setSessionQuit, ({ userId, body }) => {
    const { joinId, sessionId, state, amount } = own(userId, body.joinId)
    if (state !== standing.JOINED) refuse('您未参加该场次')
    if (amount) refuse('请在我的票券中申请退票')
    if (!isOpen(sessionId)) refuse('局已开始,无法退出')
    if (ticketOf(joinId)?.state) refuse('已验票,无法退出')
    // One open application at a time; once it is decided, the guest may ask again.
    if (db.one("select 1 from application where joinId = ? and checkType = 'party-quit' and state = 0", joinId)) {
      refuse('您已提交申请,请等待局主审核')
    }
    apply(core, joinId, 'party-quit', { reasonId: text(body.reasonId, 20), reason: text(body.reason, longest.reason) })
  })

  api.on(userApi.setUserTicketRefund, ({ userId, body }) => {
    const ticket = db.one<{ joinId: string; state: number }>('select joinId, state from ticket where ticketId = ?', text(body.id))
    // Ownership is checked before the ticket's state, so an unknown ticket and another person's
    // fail alike.
    const { joinId, sessionId, amount } = own(userId, ticket?.joinId)
    if (ticket?.state === 1) refuse('已验票')
    if (ticket?.state === -1) refuse('您已退票,请勿重复操作')
    if (!amount) refuse('免费票请申请退出')
    const session = findSession(db, sessionId)
    // Exactly 24 hours before the start is still in time.
    if (stateOf(session, now()) !== OPEN || session.startTime - now() < REFUND_UNTIL) refuse('活动开始前24小时内不可退票')
    release(core, joinId, standing.QUIT, { fee: portion(amount, param('party.refund.ticket.fee.rate')) })
  })

  /** Only the viewer's list forgets it. A host's record has the session's id. */
  api.on(partyApi.setDeleteRecord, ({ userId, body }) => {
    const id = text(body.id)
    const hosted = db.one<{ partyId: string }>('select partyId from partySession where sessionId = ?', id)
    const isHost = !!hosted && findParty(db, hosted.partyId).userId === userId
    // A host has no sign-up to look up, so JOINED stands in for one and the session's state alone
    // decides.
    const { sessionId, state } = isHost ? { sessionId: id, state: standing.JOINED } : own(userId, id)
    const sessionState = stateOf(findSession(db, sessionId), now())
    const isSeated = state >= 0 || state === standing.GROUPING
    // A seated person cannot hide a session that is still ahead or running. An ended or cancelled
    // one can go, and so can a record whose seat was given up.
    if (isSeated && sessionState !== ENDED && sessionState > 0) refuse('该记录暂不可删除')
    // Deleting twice does no harm, and the sign-up itself stays as it is.
    db.run('insert or ignore into hiddenRecord values (?, ?)', userId, id)
  })
}
