import { afterEach, describe, expect, test, vi } from 'vitest'
import { addDays, addMonths, monthGrid, move, pageAt, readDay, today, viewOf } from './dates'

const count = (day: string, type: string) => monthGrid(day).flat().filter((cell) => cell.type === type).length

describe('months', () => {
  test.each([
    ['2024-02-10', 4, 29, '2024-01-28'],
    ['2000-02-10', 2, 29, '2000-01-30'],
    ['2023-02-10', 3, 28, '2023-01-29'],
    ['2100-02-10', 1, 28, '2100-01-31'],
    // Begins on a Sunday and leaves two whole rows to the next month.
    ['2026-02-10', 0, 28, '2026-02-01'],
    // Begins on a Saturday and reaches into the sixth row.
    ['2024-08-10', 4, 31, '2024-07-28'],
    ['2022-10-31', 6, 31, '2022-09-25'],
    ['2025-01-31', 3, 31, '2024-12-29'],
  ])('the grid of %s', (day, before, length, first) => {
    const grid = monthGrid(day)
    expect(grid.map((week) => week.length)).toEqual([7, 7, 7, 7, 7, 7])
    expect([count(day, 'prev'), count(day, 'month')]).toEqual([before, length])
    expect(grid[0]![0]!.date).toBe(first)
    expect(grid.flat().at(-1)!.date).toBe(addDays(first, 41))
  })

  test('a step keeps the day where the month has it, and the lowered day from then on', () => {
    expect(move(viewOf('2024-01-31'), 1, false).day).toBe('2024-02-29')
    const february = move(viewOf('2023-01-31'), 1, false)
    expect(february.day).toBe('2023-02-28')
    expect(move(february, 1, false).day).toBe('2023-03-28')
    expect(move(viewOf('2023-12-31'), 1, false).day).toBe('2024-01-31')
    expect(move(viewOf('2024-01-05'), -1, false).day).toBe('2023-12-05')
    expect(addMonths('2024-02-29', -12)).toBe('2023-02-28')
  })
})

test.each([
  ['2024-06-30', '2024-06-23', '2024-07-07'],
  ['2024-12-31', '2024-12-22', '2025-01-05'],
  ['2024-03-01', '2024-02-18', '2024-03-03'],
  ['2026-02-28', '2026-02-15', '2026-03-01'],
])('beside the week of %s lie the ones before and after it', (day, before, after) => {
  const sundayAt = (steps: number) => {
    const { weeks, row } = pageAt(viewOf(day), steps, true)
    return weeks[row]![0]!.date
  }
  expect([sundayAt(-1), sundayAt(1)]).toEqual([before, after])
  expect(move(viewOf(day), 1, true)).toEqual(viewOf(addDays(day, 7)))
})

test.each([
  ['2024-5-1', '2024-05-01'],
  ['2024-05-01 19:00', '2024-05-01'],
  ['2024-02-30', ''],
  ['', ''],
])('reads %j as %j', (text, day) => expect(readDay(text)).toBe(day))

describe('time zones', () => {
  afterEach(() => {
    vi.unstubAllEnvs()
    vi.useRealTimers()
  })

  // The clocks go forward on these days, in Santiago at midnight itself.
  test.each([
    ['Europe/Berlin', '2025-03-30'],
    ['America/Santiago', '2025-09-07'],
    ['Pacific/Kiritimati', '2025-01-01'],
    ['America/New_York', '2025-11-02'],
  ])('in %s %s is one day like any other', (name, day) => {
    vi.stubEnv('TZ', name)
    expect(readDay(`${day} 00:00`)).toBe(day)
    expect(addDays(addDays(day, -1), 2)).toBe(addDays(day, 1))
    expect(new Set(monthGrid(day).flat().map(({ date }) => date)).size).toBe(42)
    expect(move(move(viewOf(day), 1, true), -1, true).day).toBe(day)
  })

  test.each(['Asia/Tokyo', 'America/Los_Angeles'])('today is the day in China, also in %s', (name) => {
    vi.stubEnv('TZ', name)
    vi.useFakeTimers({ now: Date.parse('2024-12-31T15:59:59Z') })
    expect(today()).toBe('2024-12-31')
    vi.advanceTimersByTime(1000)
    expect(today()).toBe('2025-01-01')
  })
})
