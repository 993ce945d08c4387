import type { Core, Family } from './core'
import { people } from './user/people'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** Notes now and then that the server is running. */
export const today: Family = ({ db, now, onTime }) => {
  db.schema('create table if not exists awake (time integer)')
  let noted = 0
  onTime(() => {
    if (Math.abs(now() - noted) < MINUTE) return
    noted = now()
    db.run('delete from awake')
    db.insert('awake', { time: noted })
  })
}

/**
 * For the demo world no day passes while the server is off: what its people had planned is still to come.
 * Whole days only, so that an evening stays an evening.
 */
export const catchUp = ({ db, now, transaction }: Core) => {
  const last = db.one<{ time: number }>('select time from awake')?.time ?? now()
  const missed = Math.floor((now() - last) / DAY) * DAY
  if (missed <= 0) return
  transaction(() => {
    for (const { userId } of people) {
      db.run(`update partySession set startTime = startTime + ?, endTime = endTime + ?
        where partyId in (select partyId from party where userId = ?)`, missed, missed, userId)
    }
  })
}
