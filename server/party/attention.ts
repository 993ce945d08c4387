import { partyApi } from '@/api/partyApi'
import type { Family } from '../core'
import { standing } from './party'

const waitingForHost = `
  select count(distinct party.partyId) n from party join partySession using (partyId) join signUp using (sessionId)
  where party.userId = ? and state = ${standing.PENDING} and cancelled = 0 and startTime > ?`
const toBeRated = `
  select count(distinct signUp.partyId) n from signUp join partySession using (sessionId)
  where userId = ? and state = ${standing.JOINED} and cancelled = 0 and endTime <= ?`

/** How many parties wait for somebody: as host for an answer to who wants to join, as guest for a rating. */
export const attention: Family = ({ api, db, now }) => {
  api.on(partyApi.getPartyBadgeRemind, ({ userId }) => ({
    notHandle: db.one<{ n: number }>(waitingForHost, userId, now())!.n,
    notRecommend: db.one<{ n: number }>(toBeRated, userId, now())!.n,
  }))
}
