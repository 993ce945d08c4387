import { afterEach, describe, expect, test, vi } from 'vitest'
import { dayjs, readTime } from './calendar'

afterEach(() => void vi.unstubAllEnvs())

// Shanghai had a summer time until 1991; New York's clocks go forward on 14 March 2027, Santiago's at a midnight.
describe.each(['UTC', 'Asia/Shanghai', 'Asia/Tokyo', 'Europe/London', 'America/New_York', 'America/Santiago'])('on a phone in %s', (name) => {
  test.each([
    ['2027-03-14 02:30', '2027-03-14T02:30+08:00'],
    ['2027-03-14', '2027-03-14T00:00+08:00'],
    ['2026-09-06 00:15:20', '2026-09-06T00:15:20+08:00'],
    ['1988-07-01', '1988-07-01T00:00+08:00'],
  ])('%s is a time in China', (text, moment) => {
    vi.stubEnv('TZ', name)
    const read = readTime(text)
    expect(read.valueOf()).toBe(Date.parse(moment))
    expect(read.toISOString()).toBe(new Date(moment).toISOString())
    for (const same of [moment, Date.parse(moment), new Date(moment), read]) {
      expect(dayjs(same).format('YYYY-MM-DD HH:mm:ss')).toBe(text.length < 11 ? `${text} 00:00:00` : text.padEnd(19, ':00'))
    }
  })

  test('hours, days and months are reckoned by its clocks', () => {
    vi.stubEnv('TZ', name)
    const start = readTime('2027-03-13 19:00')
    const times = [
      start.add(1, 'day'), start.add(24, 'hour'), start.add(1, 'month'), start.startOf('day'), start.endOf('month'),
      start.startOf('week'), start.hour(2).add(1, 'day'), start.year(2028),
    ]
    expect(times.map((time) => time.format('MM-DD HH:mm ddd'))).toEqual([
      '03-14 19:00 周日', '03-14 19:00 周日', '04-13 19:00 周二', '03-13 00:00 周六', '03-31 23:59 周三',
      '03-08 00:00 周一', '03-14 02:00 周日', '03-13 19:00 周一',
    ])
    expect(readTime('2027-12-31').diff('2027-01-01', 'day')).toBe(364)
    expect(start.isSame('2027-03-13T23:59+08:00', 'day')).toBe(true)
    expect(start.isSame('2027-03-14T00:00+08:00', 'day')).toBe(false)
    expect([start.week(), start.utcOffset(), start.valueOf()]).toEqual([10, 480, Date.parse('2027-03-13T11:00Z')])
  })
})
