import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as filters from './filters'

// A Wednesday in the 18th week.
const now = new Date('2025-04-30T08:15:00+08:00').getTime()
const [minute, hour, day] = [60_000, 3_600_000, 86_400_000]

beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

const check = (name: keyof typeof filters, cases: [args: unknown[], result: unknown][]) =>
  test.each(cases)(`${name}(%j) is %j`, (args, result) => {
    expect((filters[name] as (...args: unknown[]) => unknown)(...args)).toBe(result)
  })

check('toPoint', [[['7%'], 0.07]])
check('getWeekDay', [[['2025-05-04'], '周日']])
check('titleLast', [[['张三'], '*三'], [['张'], '张'], [[null], ''], [['😀张三'], '**三']])
check('mobileHidden', [[['13800138000'], '138****8000'], [['1380013800'], '1380013800']])
check('idNumber', [[['11010519491231002X'], '110105********002X'], [['110105491231002'], '110105********1002'], [[''], '']])
check('number', [[[0], 0], [[''], 0], [[undefined], 0], [[1234567], '1,234,567']])
check('formatTel', [[['13800138000'], '138 0013 8000'], [[undefined], '']])
check('formatDate', [[[`${now - 5 * minute}.9`], '5分钟前'], [[undefined], '']])
check('transitionTimestamp', [
  [[now], '2025-04-30 08:15'],
  [[String(now), 'MM-DD'], '04月30 '],
  [[now, 'YYYY MM月DD日'], '2025 04月30日'],
  [[now, 'MM-DD HH:MM'], '04-30 08:15'],
  [['', 'HH:MM'], ''],
])
check('timeDate', [[[], '2025-04-30'], [[1], '2025-05-01']])
check('getWeek', [
  [['2024-01-01'], 1],
  [['2024-01-07 18:00'], 1],
  [['2024-01-08'], 2],
  [['2023-01-01'], 0],
])
check('timediff', [
  [['2025-05-04 10:00'], '05/04 周末'],
  [[now + 12 * hour, 'day'], '1 天'],
  [[now - 36 * hour, 'day'], '-1 天'],
])
check('timediffGet', [
  [[now + 2 * day + 3 * hour], '遮蔽剩余2天3小时'],
  [[now + 5 * hour], '遮蔽剩余5小时'],
  [[now + hour - 1], '遮蔽剩余时间小于1小时'],
  [[now - day], '遮蔽剩余时间小于1小时'],
])
check('timediffWeek', [
  [[now + minute], '今天'],
  [['2025-05-01 23:00'], '明天'],
  [['2025-05-02'], '后天'],
  [['2025-05-04 20:00'], '本周日'],
  [['2025-04-28'], '本周一'],
  [['2025-05-05'], '下周一'],
  [['2025-05-11'], '下周日'],
  [['2025-05-14 08:00'], '下下周三'],
  [[now + 15 * day], '15 天后'],
  [[now - 3 * day], '3 天前'],
  // The same week of last year, and the one after it.
  [['2024-05-01 08:15'], '364 天前'],
  [['2024-05-08 08:15'], '357 天前'],
])

test('timediffWeek counts days across the turn of the year', () => {
  vi.setSystemTime(new Date('2024-12-26T12:00:00+08:00'))
  expect(filters.timediffWeek('2025-01-02 12:00')).toBe('7 天后')
})
