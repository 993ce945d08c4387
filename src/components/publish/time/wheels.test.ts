/*
 * Checks the date and time wheels: which entries they offer, where they stand after a turn, and
 * how start and end times limit each other. Most cases share bounds that begin in the middle of a
 * day, so the first day has a shorter list of hours than later ones.
 */
import { expect, it } from 'vitest'
import { nextHalfHour, openOn, pick, timeOn, turnTo, type Range } from './wheels'

const bounds = { earliest: '2024-05-01 10:30', endYear: 2200 }

it('offers nothing before the earliest day and hour', () => {
  const { columns, chosen } = openOn(bounds, bounds.earliest)
  expect(chosen).toEqual(['2024', '2024-05-01', '10', '30'])
  // The minutes are not cut at the earliest time: 00 is offered beside 30 although the bounds
  // begin at 10:30.
  expect(columns.map((list) => [list[0]!.text, list.at(-1)!.text])).toEqual([
    ['2024年', '2199年'], ['05月01日 周三', '12月31日 周二'], ['10时', '23时'], ['00分', '30分'],
  ])
})

it('keeps each wheel where it stands when the ones before it turn', () => {
  // Positions are kept, not values: place 2 is 12 on the first day, whose hours begin at 10, but
  // 02 on the next.
  expect(turnTo(bounds, [0, 0, 2, 0]).time).toBe('2024-05-01 12:00')
  expect(turnTo(bounds, [0, 1, 2, 0]).time).toBe('2024-05-02 02:00')
  // A later year begins in January; a place that it lacks becomes its last.
  expect(turnTo(bounds, [1, 0, 0, 1]).time).toBe('2025-01-01 00:30')
  // From 1 May to 31 December there are 245 days, so place 300 falls back to the last, 244.
  expect(turnTo(bounds, [0, 300, 0, 0]).time).toBe('2024-12-31 00:00')
})

it('takes what wheels show that still turn, and nothing that they would not offer', () => {
  expect(timeOn(bounds, ['2024', '2024-05-02', '12', '00'])).toBe('2024-05-02 12:00')
  // The year wheel wins over the year inside the date.
  expect(timeOn(bounds, ['2025', '2024-05-02', '12', '00'])).toBe('2025-05-02 12:00')
  // This reads as 2024-01-05 09:30, before the earliest time, and so becomes the earliest.
  expect(timeOn(bounds, ['2024', '2025-01-05', '09', '30'])).toBe('2024-05-01 10:30')
  // 29 February does not exist in 2025 and rolls over to 1 March.
  expect(timeOn(bounds, ['2025', '2028-02-29', '12', '00'])).toBe('2025-03-01 12:00')
})

it('begins at the next half hour', () => {
  // A time already on the half hour moves on by a full 30 minutes.
  expect(['10:00', '10:10', '10:30', '10:59'].map((time) => nextHalfHour(`2024-05-01 ${time}`).slice(11))).toEqual(['10:30', '10:30', '11:00', '11:00'])
})

it('keeps start and end in order', () => {
  const range: Range = ['2024-05-01 09:00', '2024-05-01 12:00']
  const [start, end] = range
  expect(pick(range, 1, start)).toEqual({ complaint: '结束时间不能小于开始时间' })
  expect(pick(range, 0, end)).toEqual({ range: [end, ''], complaint: '开始时间不能和结束时间相同' })
  expect(pick(range, 0, end, true)).toEqual({ complaint: '开始时间不能和结束时间相同' })
  expect(pick(range, 0, '2024-05-02 09:00')).toEqual({ range: ['2024-05-02 09:00', ''], complaint: '开始时间不能大于结束时间' })
  expect(pick(['', ''], 0, start)).toEqual({ range: [start, ''] })
})
