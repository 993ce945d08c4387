import type { Database } from '../database'
import type { Family } from '../core'
import { standing } from './party'

/** Whether somebody has rated the session as such. */
export const hasRated = (db: Database, userId: string, sessionId: string) =>
  !!db.one("select 1 from rating where sessionId = ? and userId = ? and targetId = ''", sessionId, userId)

/** Whether somebody has rated each of the others who were there; `host` was there without a sign-up. */
export const hasRatedAll = (db: Database, userId: string, sessionId: string, host: string) => {
  const rated = 'select targetId from rating where sessionId = ? and userId = ?'
  const missing = `select userId from signUp where sessionId = ? and state = ${standing.JOINED} union select ?
    except select ? except ${rated} limit 1`
  return !db.one(missing, sessionId, host, userId, sessionId, userId)
}

/** Who has rated what: `targetId` is the person rated, or empty for the session as such. */
export const ratings: Family = ({ db }) => db.schema(`
  create table if not exists rating (
    ratingId text primary key, sessionId text, userId text, targetId text, createTime integer
  );
  create unique index if not exists ratedOnce on rating (sessionId, userId, targetId);
`)
