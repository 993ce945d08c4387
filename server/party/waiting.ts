/*
 * Lists the applications to join or leave a host's parties, newest first. One query finds the
 * rows, and each becomes a creation time with a show function, which looks up the person, party
 * and session only when it is called.
 */
import type { ExamineInfo } from '@contracts/check'
import type { Core } from '../core'
import { missing } from '../refusal'
import { brief, findUser } from '../user/user'
import { stateNow, type Application } from './applications'
import { aboutParty, findParty, findSession, memberNum, sessionsOf } from './party'

/** Only the rows of the page that is asked for are worked out. */
interface Waiting {
  createTime: number
  show: () => ExamineInfo
}

/**
 * The join adds the applicant and where they applied to what an application holds itself.
 */
type Row = Application & { userId: string; partyId: string; sessionId: string }

/** Who wants to come to a host's parties, or to leave them, and who did. */
export const partyApplications = (core: Core, host: string): Waiting[] => {
  const { db, now } = core
  // Both signUp and party have a userId: the one selected is the applicant's, the one compared is
  // the host's.
  const rows = db.all<Row>(`select application.*, signUp.userId, partyId, sessionId from application join signUp using (joinId)
    join party using (partyId) where party.userId = ? order by recordId desc`, host)

  return rows.map((row) => ({
    createTime: row.createTime,
    // State and member count are read at the time of the call, not when the list was made.
    show: () => {
      const party = findParty(db, row.partyId)
      const session = findSession(db, row.sessionId)
      const { recordId, createTime, checkType } = row
      return {
        ...brief(findUser(db, row.userId) ?? missing('用户'), now()),
        recordId, createTime, checkType,
        state: stateNow(core, row, session),
        cover: aboutParty(party).targetCover,
        subject: party.subject,
        sessionNum: session.sessionNum,
        totalSession: sessionsOf(db, row.partyId).length,
        joinPlayer: memberNum(db, row.sessionId),
        canPlayer: party.canPlayer,
        formState: party.formState,
      }
    },
  }))
}
