/*
 * Serves two local read-only routes that show what is stored about a party or a person, so that a
 * journey's outcome can be checked. Both share signUps, which turns stored rows into readable
 * ones.
 */
import { balance } from '../../wallet/assets'
import type { Family } from '../../core'
import { yuan } from '../../values'
import type { SignUpRow } from '../join'
import { kindsOf, seatsTaken, sessionsOf, ticketsSold } from '../party'

/** What the server holds after a journey. */
export const look: Family = ({ db, local }) => {
  // `where` becomes part of the SQL text, so it must be a column name written in code; `value` is
  // bound. Tickets with a negative state are left out of ticketNum.
  const signUps = (where: string, value: string) =>
    db.all<SignUpRow>(`select * from signUp where ${where} = ? order by joinId`, value)
      .map(({ amount, form, ...signUp }) => ({
        ...signUp,
        amount: yuan(amount),
        form: JSON.parse(form),
        ticketNum: db.all('select 1 from ticket where joinId = ? and state >= 0', signUp.joinId).length,
      }))

  local.get('/local/party/:partyId', ({ params: { partyId } }) => ({
    sessions: sessionsOf(db, partyId).map(({ sessionId }) => ({
      sessionId,
      seatsTaken: seatsTaken(db, sessionId),
      kinds: kindsOf(db, sessionId).map(({ typeId, name }) => ({ typeId, name, sold: ticketsSold(db, typeId) })),
    })),
    signUps: signUps('partyId', partyId),
    groupBuys: db.all('select * from groupBuy where partyId = ?', partyId),
  }))

  local.get('/local/person/:userId', ({ params: { userId } }) => ({
    balance: yuan(balance(db, userId)),
    signUps: signUps('userId', userId),
  }))
}
