import { expect, it } from 'vitest'
import { serve } from './testing'
import { people } from './user/people'
import { catchUp } from './today'

it('keeps plans of the demo world ahead after days switched off, and leaves everybody else\'s alone', () => {
  const { core } = serve('empty')
  const start = core.now() + 3_600_000
  const plan = (partyId: string, userId: string) => {
    core.db.insert('party', { partyId, userId })
    core.db.insert('partySession', { sessionId: partyId, partyId, startTime: start, endTime: start + 1000 })
  }
  plan('1', people[3].userId)
  plan('2', core.id())
  core.tick()
  const days = 3 * 24 * 3_600_000
  core.setClock(core.now() + days + 7_200_000)
  catchUp(core)
  expect(core.db.all('select startTime, endTime from partySession order by partyId')).toEqual([
    { startTime: start + days, endTime: start + days + 1000 }, { startTime: start, endTime: start + 1000 },
  ])
})
