import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import type { TicketType, TimeSlot } from '@contracts/party'
import { countWithin, freeLetter, newSlot, sameClock, scheduleFault, sessionCount, sessionMonths, settled, takenTime, tapWeekday } from './schedule'

beforeAll(() => void vi.useFakeTimers({ now: new Date('2024-05-01T12:00+08:00') }))
afterAll(() => void vi.useRealTimers())

const slot = (given: Partial<TimeSlot> = {}, days = ['2024-05-01']): TimeSlot => ({
  ...newSlot(), totalSession: 3, startTime: '2024-05-01 14:00', endTime: '2024-05-01 16:00', repeatType: 'day',
  times: days.map((day) => ({ day, price: '', joinNum: '', ticketTypeList: [] })), ...given,
})

it('gives a new slot the first free letter', () => {
  expect(freeLetter([slot({ slotNum: '时段A' }), slot({ slotNum: 'C' })])).toBe('B')
  expect(freeLetter(['A', 'C', 'B'].map(newSlot))).toBeUndefined()
})

it('keeps the number of sessions within what a type allows', () => {
  const given = [['day', '600'], ['month', 300], ['year', 10], ['week', '0'], ['custom', '7']] as const
  expect(given.map(([type, count]) => countWithin(type, count).count)).toEqual([500, 120, 10, 1, 7])
})

it.each<[string, Partial<TimeSlot>, string | string[]]>([
  ['no number', { totalSession: '' }, '请先选择办理几场'],
  ['no start', { startTime: '' }, '请选择首场开始时间'],
  ['the first of one session', { totalSession: 1 }, ['FRIDAY']],
  ['as many as sessions are left', { repeatParam: ['MONDAY'] }, ['MONDAY', 'FRIDAY']],
  ['one more than that', { repeatParam: 'MONDAY,SUNDAY' }, '您选择场次已超出限制'],
  ['one that was chosen', { repeatParam: 'MONDAY,FRIDAY' }, ['MONDAY']],
])('a weekday is tapped: %s', (_, given, answer) => expect(tapWeekday(slot(given), 'FRIDAY')).toEqual(answer))

it('tells which time another slot has: by the clock, or for a copy with its date', () => {
  const others = [slot(), slot({ startTime: '', endTime: '' })]
  const picked = (start: string, end: string) => [`2024-06-09 ${start}`, end && `2024-06-09 ${end}`]
  expect(takenTime(picked('14:00', ''), others, sameClock)).toBe(0)
  expect(takenTime(picked('15:00', '16:00'), others, sameClock)).toBe(1)
  expect(takenTime(picked('15:00', ''), others, sameClock)).toBeUndefined()
  expect(takenTime(picked('14:00', '16:00'), others)).toBeUndefined()
  expect(takenTime(['2024-05-01 14:00', ''], others)).toBe(0)
})

it('sells in new sessions what the party does, and nothing where the host has taken it away', () => {
  const [early, late] = ['早鸟', '晚到'].map((name) => [{ name }] as TicketType[])
  const sold = (kinds: (TicketType[] | undefined)[], party?: TicketType[]) => {
    const times = kinds.map((ticketTypeList, index) => ({ day: `2024-05-0${index + 1}`, price: '', joinNum: '' as const, ticketTypeList }))
    return settled([slot({ times })], party)[0]!.times.map(({ ticketTypeList }) => ticketTypeList!.map(({ name }) => name).join())
  }
  expect(sold([late, [], undefined], early)).toEqual(['晚到', '', '早鸟'])
  expect(sold([[], late, undefined], [])).toEqual(['', '晚到', '晚到'])
  // Kinds that the party got before it had a schedule.
  expect(sold([[], undefined], early)).toEqual(['早鸟', '早鸟'])
  expect(sold([[], undefined])).toEqual(['', ''])
})

describe('a schedule', () => {
  it.each<[string, TimeSlot, string]>([
    ['nothing yet', newSlot(), '开始时间不能大于结束时间'],
    ['no sessions', slot({}, []), '时段A循环类型与场次不匹配'],
    ['no weekday', slot({ repeatType: 'week', slotNum: '时段C' }), '时段C循环类型与场次不匹配'],
    ['too few days by hand', slot({ repeatType: 'custom' }), '时段A循环类型与场次数不匹配'],
    ['a session that has begun', slot({ startTime: '2024-05-01 12:00' }), '时段A有场次的时间已过,请重新选择'],
    ['one that was published before', slot({ times: [{ day: '2024-04-30', price: 0, joinNum: 0, ticketTypeList: [] }] }), ''],
    ['all well', slot(), ''],
  ])('is checked: %s', (_, given, fault) => expect(scheduleFault([slot(), given])).toBe(fault))

  it('counts the sessions of slots that have a rule', () => {
    const weekly = slot({ repeatType: 'week' })
    expect(sessionCount([slot({ totalSession: '5' }), weekly, slot({ endTime: '' }), newSlot()])).toBe(6)
  })

  it('lists sessions of all slots by date, and knows where each belongs', () => {
    const months = sessionMonths([slot({}, ['2024-03-30', '2024-04-02']), slot({ slotNum: 'B' }, ['2024-03-09', '2024-03-30'])])
    const rows = [...months].map(([month, list]) => [month, list.map(({ number, letter, i, date }) => `${number} ${letter}${i} ${date}`)])
    expect(rows).toEqual([
      ['2024 03月', ['1 B0 09 日 | 周六', '2 A0 30 日 | 周六', '3 B1 30 日 | 周六']],
      ['2024 04月', ['4 A1 02 日 | 周二']],
    ])
    expect(months.get('2024 04月')![0]!.time).toBe('14:00 (2小时)')
  })
})
