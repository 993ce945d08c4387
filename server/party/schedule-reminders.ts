import dayjs from 'dayjs'
import type { Core, Family } from '../core'
import { notify } from '../message/notice'
import type { Rule } from '../message/rules'
import { standing, type Party, type Session } from './party'
import { planOf } from './schedule'

const MINUTE = 60_000

/** How long before a party each one goes out. */
const ahead = [
  ['day1', 24 * 60 * MINUTE, '将于明天开始'],
  ['hour1', 60 * MINUTE, '将在1小时后开始'],
  ['minute5', 5 * MINUTE, '将在5分钟后开始'],
] as const

/** In the evening before a new week or month, if it holds anything. */
const before = [
  ['week-end', 'week', '下周'],
  ['month-end', 'month', '下月'],
] as const
const EVENING = 20

interface Told {
  userId: string
  targetId: string
  content: string
  targetCover?: string
  extra?: Record<string, string>
}

/** Tells people of their coming parties at the right moment. What was due while the server was off is not told late. */
export const scheduleReminders: Family = (core: Core) => {
  const { db, now, onTime } = core

  const tell = (action: Rule, told: Told) =>
    notify(core, { ...told, senderId: '-1', targetType: 'schedule', action })

  const beforeParties = (from: number, until: number) => {
    for (const [action, time, words] of ahead) {
      const sessions = db.all<Party & Session>(`select * from partySession join party using (partyId)
        where startTime > ? and startTime <= ? and cancelled = 0`, from + time, until + time)
      for (const { userId: host, sessionId, partyId, subject, resourceList } of sessions) {
        const guests = db.all<{ userId: string }>(
          'select userId from signUp where sessionId = ? and state = ?', sessionId, standing.JOINED)
        for (const userId of new Set([host, ...guests.map((guest) => guest.userId)])) {
          tell(action, {
            userId, targetId: sessionId, content: `「${subject}」${words}`,
            targetCover: JSON.parse(resourceList)[0]?.url, extra: { partyId, sessionId },
          })
        }
      }
    }
  }

  const beforePeriods = (from: number, until: number) => {
    const evening = dayjs(until).startOf('day').hour(EVENING)
    if (evening.valueOf() <= from || evening.valueOf() > until) return
    const tomorrow = evening.add(1, 'day').startOf('day')
    for (const [action, unit, name] of before) {
      // Weeks begin on Monday.
      if (unit === 'week' ? tomorrow.day() !== 1 : tomorrow.date() !== 1) continue
      for (const { userId } of db.all<{ userId: string }>('select userId from user')) {
        const { length } = planOf(db, userId, tomorrow.valueOf(), tomorrow.add(1, unit).valueOf())
        if (length) tell(action, { userId, targetId: tomorrow.format('YYYY-MM-DD'), content: `${name}有${length}场活动等你参加` })
      }
    }
  }

  let checked = now()
  onTime(() => {
    const [from, until] = [checked, now()]
    checked = until
    if (until <= from || until - from > MINUTE) return
    beforeParties(from, until)
    beforePeriods(from, until)
  })
}
