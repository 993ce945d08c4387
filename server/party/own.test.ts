/*
 * Checks three things a person has of their own: the browsing history, the schedule by day and the
 * reminders before a start. meet builds a fresh server with one host, one guest and a party whose
 * sessions start at the given times. Its join writes sign-ups straight into the table, so a test
 * can choose any standing without going through payment or approval. The reminder test moves the
 * clock itself and collects the pushes as they are sent out.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { BrowseRow, DayMark, ScheduleEntry, UserCounts } from '@contracts/user'
import { createUser } from '../user/user'
import { as, serve } from '../testing'
import { createParty, standing } from './party'

const HOUR = 3_600_000

/** A host with sessions at these times, and a guest. */
const meet = (times: number[]) => {
  const { core } = serve('empty')
  const made = core.transaction(() => {
    const [host, guest] = ['局主', '客人'].map((nickname) => createUser(core, { nickname }).userId)
    // Each session lasts an hour, and createParty numbers them from 1 in the order given.
    const sessions = times.map((startTime) => ({ startTime, endTime: startTime + HOUR }))
    return { host: host!, guest: guest!, ...createParty(core, { userId: host!, subject: '夜跑' }, sessions) }
  })
  // Without a standing the guest counts as let in; a test passes PENDING to leave them waiting.
  const join = (sessionId: string, state: number = standing.JOINED) => core.transaction(() =>
    core.db.insert('signUp', { joinId: core.id(), userId: made.guest, partyId: made.partyId, sessionId, state }))
  return { core, ...made, join, as: (userId: string) => as(core, userId) }
}

it('keeps what somebody has looked at, once for each party and with the session seen', async () => {
  const start = Date.now() + HOUR
  const { core, partyId, sessionIds, guest, as: by } = meet([start, start + HOUR])
  const person = by(guest)
  const seen = async () => ((await person.post('/api/v2/user/party/browse', { pageNum: 1, pageSize: 10 })).data as PageResult<BrowseRow>).list
  // A visit without a signed-in user must leave nothing in the guest's history.
  await as(core).get(`/api/home-page/party/${partyId}`)
  expect(await seen()).toEqual([])
  await person.get(`/api/home-page/party/${partyId}`)
  // The second visit concerns the same party, so it changes the one entry to session 2 instead of
  // adding another.
  await person.get(`/api/home-page/session/${sessionIds[1]}`)
  expect(await seen()).toMatchObject([{ partyId, sessionNum: 2 }])
  // With the seen session gone the entry survives and names the remaining session 1.
  core.db.run('delete from partySession where sessionId = ?', sessionIds[1]!)
  expect(await seen()).toMatchObject([{ partyId, sessionNum: 1 }])
  expect(((await person.get('/api/user/count-info')).data as UserCounts).browsePartyNum).toBe(1)
  await person.post('/api/v2/user/party/delete-browse', { id: partyId })
  expect(await seen()).toEqual([])
})

it('plans what one hosts or has joined, and names the asked day first', async () => {
  // Noon keeps the days apart: the session two hours later still falls on the same date.
  const noon = dayjs().startOf('day').hour(12)
  const days = [noon, noon.add(1, 'day'), noon.add(1, 'day').add(2, 'hour'), noon.add(2, 'day')]
  const { core, host, guest, sessionIds, join, as: by } = meet(days.map((day) => day.valueOf()))
  // One sign-up for each case: waiting for the host today, let in for tomorrow's second session,
  // and let in for a later session that is then cancelled.
  join(sessionIds[0]!, standing.PENDING)
  join(sessionIds[2]!)
  join(sessionIds[3]!)
  core.db.run('update partySession set cancelled = -2 where sessionId = ?', sessionIds[3]!)

  const plan = async (userId: string, day: dayjs.Dayjs) => {
    const written = day.format('YYYY-MM-DD')
    const { data } = await by(userId).post('/api/user/schedule/list', { day: written, pageNum: 1, pageSize: 10 })
    const marks = (await by(userId).get(`/api/user/schedule/count-day/${written}`)).data as DayMark[]
    const { list } = data as PageResult<ScheduleEntry>
    // The asked day has to be the first mark; if another day stands there, the result is 0 and the
    // comparison fails for a day with sessions.
    return { roles: list.map(({ role }) => role), first: marks[0]?.day === written ? marks[0].num : 0 }
  }
  // Tomorrow holds two sessions for the host but only the 14:00 one for the guest, who never
  // signed up for noon.
  expect(await plan(host, days[1]!)).toEqual({ roles: ['master', 'master'], first: 2 })
  expect(await plan(guest, days[1]!)).toEqual({ roles: ['join'], first: 1 })
  // An application still waiting for an answer isn't planned, and below a cancelled session is
  // missing even for its host.
  expect(await plan(guest, days[0]!)).toEqual({ roles: [], first: 0 })
  expect(await plan(host, days[3]!)).toEqual({ roles: [], first: 0 })
  // Four sessions of one party count as 1 created.
  expect((await by(host).get('/api/user/schedule/count-role')).data).toEqual({ createNum: 1, joinNum: 0 })
})

it('reminds of a party when it is time, once, never late, and not who has turned that off', async () => {
  const start = dayjs().add(3, 'day').startOf('day').hour(12).valueOf()
  const { core, host, guest, sessionIds, join, as: by } = meet([start])
  join(sessionIds[0]!)
  // The rule named here is switched off for the host alone, so one hour before the start only the
  // guest may be reminded.
  await by(host).post('/api/user/update-info-setting', { ruleId: 'hour1' })

  const pushes: string[] = []
  core.onNotice(({ userId, kind, payload }) => {
    if (kind === 'push-receive') pushes.push(`${userId === host ? 'host' : 'guest'} ${JSON.parse(String(payload)).action}`)
  })
  const pass = (time: number) => {
    // Three ticks surround the due moment. One push in the end shows that the later tick doesn't
    // repeat it.
    for (const moment of [time - 1000, time, time + 1000]) {
      core.setClock(moment)
      core.tick()
    }
  }
  // The day before passes while nobody is awake.
  pass(start - 20 * HOUR)
  // The list also proves that the reminder missed the day before isn't made up for now.
  pass(start - HOUR)
  expect(pushes).toEqual(['guest hour1'])
  // The host hears of this one, as only the other rule was turned off.
  pass(start - 5 * 60_000)
  expect(pushes).toEqual(['guest hour1', 'host minute5', 'guest minute5'])
  const { data } = await by(guest).post('/api/info/remind-list', { pageNum: 1, pageSize: 10 })
  // The newest stands first, and the list must have exactly these two entries, so the missed
  // reminder wasn't stored either.
  expect(data).toMatchObject({ list: [{ action: 'minute5', targetId: sessionIds[0] }, { action: 'hour1' }] })
})
