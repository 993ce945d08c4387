import dayjs from 'dayjs'
import { myApi } from '@/api/myApi'
import type { ScheduleEntry } from '@contracts/user'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { distance } from '../map/places'
import { dayOf, paged, text } from '../values'
import { standing, type Party, type Session } from './party'

export type Planned = Party & Session & { role: ScheduleEntry['role'] }

/** What somebody hosts or has joined and that starts from one time until before another. */
export const planOf = (db: Database, userId: string, from: number, until: number) =>
  db.all<Planned>(`
    select *, case when party.userId = ? then 'master' else 'join' end role
    from partySession join party using (partyId)
    where startTime >= ? and startTime < ? and cancelled = 0 and (party.userId = ? or exists
      (select 1 from signUp where signUp.sessionId = partySession.sessionId and userId = ? and state = ${standing.JOINED}))
    order by startTime, sessionId`, userId, from, until, userId, userId)

/** One's parties by the day on which they start. */
export const schedule: Family = (core: Core) => {
  const { api, db, now } = core

  const on = (userId: string, day: dayjs.ConfigType) => {
    const start = dayjs(day).startOf('day')
    return start.isValid() ? planOf(db, userId, start.valueOf(), start.add(1, 'day').valueOf()) : []
  }

  const entry = (terminal: Parameters<typeof distance>[0]) => (planned: Planned): ScheduleEntry => {
    const { partyId, sessionId, startTime, role, subject, addressType, address, website, multiSession, sessionNum } = planned
    return {
      partyId, role, subject, addressType, multiSession, sessionNum,
      targetId: sessionId,
      scheduleTime: startTime,
      content: planned.brightPoints,
      address: addressType === 'online' ? website : address,
      distance: distance(terminal, planned) ?? '',
      cover: JSON.parse(planned.resourceList)[0]?.url ?? '',
    }
  }

  api.on(myApi.getSchedulePlanList, ({ userId, body, terminal }) => paged(body, on(userId, text(body.day)), entry(terminal)))
  api.on(myApi.getScheduleTodayList, ({ userId, body, terminal }) => paged(body, on(userId, now()), entry(terminal)))

  api.on(myApi.getScheduleCount, ({ userId }) => ({
    todayNum: on(userId, now()).length,
    planNum: planOf(db, userId, now(), Number.MAX_SAFE_INTEGER).length,
  }))

  api.on(myApi.getScheduleRoleCount, ({ userId }) => {
    const today = on(userId, now())
    const createNum = today.filter(({ role }) => role === 'master').length
    return { createNum, joinNum: today.length - createNum }
  })

  // The month and its neighbours, of which a calendar shows some days. The page reads from the first mark whether the asked day holds anything.
  api.on(myApi.getScheduleDayCount, ({ userId, params }) => {
    const asked = dayjs(params.id)
    if (!asked.isValid()) return []
    const month = asked.startOf('month')
    const counts = new Map<string, number>()
    for (const { startTime } of planOf(db, userId, month.subtract(1, 'month').valueOf(), month.add(2, 'month').valueOf())) {
      counts.set(dayOf(startTime), (counts.get(dayOf(startTime)) ?? 0) + 1)
    }
    const first = asked.format('YYYY-MM-DD')
    return [...counts]
      .map(([day, num]) => ({ day, num }))
      .sort((one, other) => Number(other.day === first) - Number(one.day === first))
  })
}
