/*
 * Remembers which parties a person has looked at and shows them, the latest first. The table holds
 * one row per person and party, so looking again replaces the session and the time instead of
 * adding a row. Reading filters through `seeParty`, which means that a party hidden later vanishes
 * from the list while its row stays.
 */
import { myApi } from '@/api/myApi'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { collectNum } from '../user/collected'
import { people } from '../user/people'
import { paged, text } from '../values'
import { leadingSession, seeParty, sessionsOf, type Session } from './party'
import { commentNum } from './reviews'

interface View {
  partyId: string
  sessionId: string
  createTime: number
}

/** Notes that somebody has looked at a party, and at which session. */
export const noteView = ({ db, now }: Core, userId: string, { partyId, sessionId }: Session, createTime = now()) =>
  db.run('insert or replace into browse values (?, ?, ?, ?)', userId, partyId, sessionId, createTime)

/** Without what the person may no longer see. */
export const viewsOf = (db: Database, userId: string) =>
  db.all<View>('select * from browse where userId = ? order by createTime desc, partyId', userId)
    .filter(({ partyId }) => seeParty(db, userId, partyId))

/** The parties that people have looked at. */
export const history: Family = (core) => {
  const { api, db, now, seed } = core
  db.schema(`
    create table if not exists browse (
      userId text, partyId text, sessionId text, createTime integer, primary key (userId, partyId)
    );
  `)

  api.on(myApi.getUserBrowseList, ({ userId, body }) =>
    paged(body, viewsOf(db, userId), ({ partyId, sessionId, createTime }) => {
      // The assertion holds because `viewsOf` has just dropped the views whose party this person
      // cannot see.
      const { subject, multiSession, address, forwardNum, resourceList } = seeParty(db, userId, partyId)!
      const sessions = sessionsOf(db, partyId)
      // The host may have taken it out of the schedule.
      const { sessionNum } = sessions.find((session) => session.sessionId === sessionId) ?? leadingSession(sessions, now())
      return {
        partyId, subject, multiSession, address, forwardNum, createTime, sessionNum,
        collectNum: collectNum(db, 'party', partyId),
        commentNum: commentNum(core, partyId),
        resourceList: JSON.parse(resourceList),
      }
    }))

  api.on(myApi.setUserBrowseDelete, ({ userId, body }) => {
    db.run('delete from browse where userId = ? and partyId = ?', userId, text(body.id))
  })

  api.on(myApi.setUserBrowseEmpty, ({ userId }) => {
    db.run('delete from browse where userId = ?', userId)
  })

  // Needs stored parties: with none, the remainder below is NaN and the destructuring fails.
  seed(() => {
    const parties = db.all<{ partyId: string }>('select partyId from party order by partyId')
    people.forEach(({ userId }, number) => {
      for (let step = 0; step < 14; step++) {
        // Spreads the views over the parties: with 20 of them, person 2 at step 3 gets (6 + 15) %
        // 20 = 1. Views lie 7 hours apart, from 7 to 98 hours back; where two steps meet the same
        // party, the later step and its older time remain.
        const { partyId } = parties[(number * 3 + step * 5) % parties.length]
        noteView(core, userId, leadingSession(sessionsOf(db, partyId), now()), now() - (step + 1) * 7 * 3_600_000)
      }
    })
  })
}
