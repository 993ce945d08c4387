/*
 * Serves what a host does with the people of a session: listing applications, reading sign-up
 * forms and removing members. The listing and the removal first pass through hosted, which turns a
 * session id into the session or refuses whoever isn't the host. Both form routes end in formOf,
 * which also lets the writer of the form in. Seats and money are left to release, and the reminder
 * to tellApplicant.
 */
import { messageApi } from '@/api/messageApi'
import { partyApi } from '@/api/partyApi'
import type { Core, Family } from '../core'
import { regionName } from '../map/regions'
import { missing, refuse } from '../refusal'
import { brief, fansNum, findUser, followNum, isOnline } from '../user/user'
import { paged, text } from '../values'
import { stateNow, tellApplicant, type Application } from './applications'
import { findSignUp, release, type SignUpRow } from './join'
import { findParty, findSession, OPEN, standing, stateOf } from './party'
import { favorableRate } from './ratings'
import { joinPartyNum } from './record'

/** What somebody wrote when signing up: for the host and for themselves. */
const formOf = ({ db }: Core, viewer: string, { userId, partyId, form }: SignUpRow) => {
  // The party is looked up only when the viewer isn't the writer, since writers may read their own
  // form in any case.
  if (viewer !== userId && viewer !== findParty(db, partyId).userId) refuse('仅局主可查看', { code: 403 })
  const { avatar = '', textIntroduce = '' } = findUser(db, userId) ?? {}
  // Name and phone get defaults, and the rest of the form is passed on as it is. The fields listed
  // after the spread win over an answer of the same name, so a form can't replace userId or
  // avatar.
  const { realName = '', phone = '', ...answers } = JSON.parse(form) as Record<string, string>
  return { ...answers, userId, avatar, textIntroduce, realName, phone }
}

/** What a host decides about the people of a session. */
export const members: Family = (core) => {
  const { api, db, now } = core

  const hosted = (userId: string, sessionId: unknown) => {
    // An unknown session ends here as missing, before the question of who hosts it.
    const session = findSession(db, text(sessionId))
    return findParty(db, session.partyId).userId === userId ? session : refuse('仅局主可操作', { code: 403 })
  }

  api.on(partyApi.getPartyCheckUserList, ({ userId: host, body }) => {
    const session = hosted(host, body.sessionId)
    // The session is known only to the sign-up, hence the join. Applications made at the same
    // moment are ordered by recordId, which keeps the pages stable.
    const rows = db.all<Application & { userId: string }>(
      `select application.*, userId from application join signUp using (joinId) where sessionId = ?
        order by application.createTime desc, recordId desc`, session.sessionId)
    return paged(body, rows, (row) => {
      const { recordId, createTime, checkType, userId } = row
      const user = findUser(db, userId) ?? missing('用户')
      return {
        ...brief(user, now()),
        recordId, createTime, checkType,
        state: stateNow(core, row, session),
        fansNum: fansNum(db, userId),
        followNum: followNum(db, userId),
        joinPartyNum: joinPartyNum(core, userId),
        favorableRate: favorableRate(db, userId),
        online: isOnline(user, now()),
        regionName: regionName(user.regionId),
      }
    })
  })

  api.on(messageApi.getFormInfo, ({ userId, params }) => {
    // This route gets the id of an application, while the one below gets the id of the sign-up
    // itself.
    const found = db.one<Application>('select joinId from application where recordId = ?', params.id) ?? missing('申请')
    return formOf(core, userId, findSignUp(core, found.joinId))
  })
  api.on(partyApi.getMemberFormInfo, ({ userId, params }) => formOf(core, userId, findSignUp(core, params.id)))

  /** Who has left meanwhile, or was removed without an answer, needs no removing. */
  api.on(partyApi.setRemoveUser, ({ userId: host, body }) => {
    const session = hosted(host, body.sessionId)
    // Cancelled sessions are turned down here too, because stateOf then gives a negative number
    // instead of OPEN.
    if (stateOf(session, now()) !== OPEN) refuse('仅可在局开始前请出成员')
    const chosen = text(body.userIds).split(',')
    // Only people who have been let in are taken: applicants, strangers and the host among the
    // given ids are skipped silently, and so is a repeated id.
    const joined = db.all<SignUpRow>('select * from signUp where sessionId = ? and state = ?', session.sessionId, standing.JOINED)
      .filter(({ userId }) => chosen.includes(userId))
    for (const { joinId } of joined) {
      release(core, joinId, standing.REMOVED, { by: host })
      tellApplicant(core, joinId, 'member-remove')
    }
  })
}
