/*
 * Carries the host's answer to an application over to the sign-up behind it, be it a request to
 * join or one to leave. It checks the host, then the application's state, stores the answer, moves
 * the sign-up and tells the applicant.
 */
import type { Core } from '../core'
import { missing, refuse } from '../refusal'
import { checked, tellApplicant, type Application } from './applications'
import { admit, findSignUp, release } from './join'
import { findParty, findSession, OPEN, standing, stateOf } from './party'

/** The host's word on an application; it is given once. */
export const decide = (core: Core, host: string, recordId: string, isPassed: boolean) => {
  const { db, now } = core
  const found = db.one<Application>('select * from application where recordId = ?', recordId) ?? missing('申请')
  const { joinId, checkType, state } = found
  const { partyId, sessionId } = findSignUp(core, joinId)
  if (findParty(db, partyId).userId !== host) refuse('仅局主可审核', { code: 403 })
  // A waiting application runs out once its session is no longer open; one already answered falls
  // to the next line, whatever its session's state.
  if (state === checked.LAPSED || (state === checked.WAITING && stateOf(findSession(db, sessionId), now()) !== OPEN)) refuse('申请已过期')
  if (state !== checked.WAITING) refuse('申请已处理')
  db.run('update application set state = ? where recordId = ?', isPassed ? checked.PASSED : checked.REFUSED, recordId)
  if (checkType === 'party-enroll') {
    if (isPassed) admit(core, joinId)
    else release(core, joinId, standing.REFUSED, { by: host })
    return tellApplicant(core, joinId, isPassed ? 'enroll-check-ok' : 'enroll-check-reject')
  }
  // Passing means giving up the seat here; a refusal leaves the sign-up as it was.
  if (isPassed) release(core, joinId, standing.QUIT)
  tellApplicant(core, joinId, isPassed ? 'member-quit-check-ok' : 'member-quit-check-reject')
}
