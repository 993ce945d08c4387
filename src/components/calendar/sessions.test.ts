import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import type { SlotTime, TicketType, TimeSlot } from '@contracts/party'
import { addTimes, dropTimes, isOffered, planTimes, tapPlanned, tapPublished } from './sessions'

beforeAll(() => void vi.useFakeTimers({ now: new Date('2024-02-01T12:00+08:00') }))
afterAll(() => void vi.useRealTimers())

const slot = (given: Partial<TimeSlot>): TimeSlot => ({
  slotNum: 'A',
  totalSession: 3,
  startTime: '2024-05-01 19:00',
  endTime: '2024-05-01 22:00',
  repeatType: 'day',
  repeatParam: [],
  times: [],
  ...given,
})

const time = (day: string, given: Partial<SlotTime> = {}): SlotTime => ({
  day: `2024-05-${day}`,
  price: '',
  joinNum: '',
  ...given,
})

const daysOf = (times: unknown) => (times as SlotTime[]).map(({ day }) => day.replace('2024-', ''))

describe('planning', () => {
  test.each<[string, Partial<TimeSlot>, string[]]>([
    ['each day', { startTime: '2024-02-28 19:00' }, ['02-28', '02-29', '03-01']],
    [
      'weekdays, whatever their order',
      { repeatType: 'week', totalSession: '5', repeatParam: 'MONDAY,FRIDAY' },
      ['05-01', '05-03', '05-06', '05-10', '05-13'],
    ],
    [
      'the weekday of the start itself',
      { repeatType: 'week', repeatParam: ['WEDNESDAY'] },
      ['05-01', '05-08', '05-15'],
    ],
    ['no weekday', { repeatType: 'week', repeatParam: '' }, ['05-01']],
    [
      'the last day of a month',
      { repeatType: 'month', totalSession: 4, startTime: '2024-01-31 19:00' },
      ['01-31', '02-29', '03-31', '04-30'],
    ],
    ['a leap day', { repeatType: 'year', totalSession: 2, startTime: '2024-02-29 19:00' }, ['02-29', '2025-02-28']],
    ['no start', { startTime: '', times: [time('01')] }, []],
    ['no number', { totalSession: '', times: [time('01')] }, []],
    [
      'days by hand, fewer than before',
      { repeatType: 'custom', totalSession: 2, times: [time('09'), time('03'), time('20')] },
      ['05-03', '05-09'],
    ],
    ['no day by hand yet', { repeatType: 'custom' }, []],
  ])('%s', (_, given, days) => expect(daysOf(planTimes(slot(given)))).toEqual(days))

  test('prices and ticket kinds stay with their sessions when the number changes', () => {
    const ticketTypeList = [{ name: '早鸟' }] as TicketType[]
    const weekly = slot({ repeatType: 'week', totalSession: 4, repeatParam: ['MONDAY', 'FRIDAY'] })
    weekly.times = planTimes(weekly).map((each, index) => ({ ...each, price: index + 1, ticketTypeList }))
    const pricesOf = (totalSession: number) =>
      planTimes({ ...weekly, totalSession }).map(({ day, price }) => `${day.slice(8)}:${price}`)
    expect(pricesOf(4)).toEqual(['01:1', '03:2', '06:3', '10:4'])
    expect(pricesOf(2)).toEqual(['01:1', '03:2'])
    expect(pricesOf(5)).toEqual(['01:1', '03:2', '06:3', '10:4', '13:'])
    expect(planTimes(weekly)[2]).toEqual(time('06', { price: 3, ticketTypeList }))
  })

  test.each<[Partial<TimeSlot>, string, string]>([
    [{ repeatType: '' }, '01', '请先选择循环类型'],
    [{ repeatType: 'day', totalSession: 0 }, '01', ''],
    [{ totalSession: '0', startTime: '' }, '01', '请选输入场次'],
    [{ startTime: '', endTime: '' }, '01', '请先选择首场时间'],
    [{ endTime: '' }, '01', '请先选择结束时间'],
    [{ startTime: '2024-05-02 19:00' }, '01', '当前时间不可选择'],
    [{ totalSession: 1, times: [time('08')] }, '09', '您选择的场次已超出限制'],
  ])('%j refuses a tap', (given, date, title) => {
    expect(tapPlanned(slot({ repeatType: 'custom', ...given }), `2024-05-${date}`)).toMatchObject({ title })
  })

  test('a tap adds a day or takes it away, and leaves the others their prices', () => {
    const custom = slot({ repeatType: 'custom', times: [time('08', { price: 20 })] })
    expect(tapPlanned(custom, '2024-05-01')).toEqual([time('01'), time('08', { price: 20 })])
    expect(tapPlanned(custom, '2024-05-08')).toEqual([])
    expect(tapPlanned({ ...custom, startTime: '2024-06-01 19:00' }, '2024-05-08')).toEqual([])
  })
})

describe('a published plan', () => {
  const joined = { joinNum: 2, price: 30 }

  test.each<[SlotTime[], number, number, boolean]>([
    [[time('01'), time('02'), time('03'), time('04')], 2, 2, false],
    [[time('01'), time('02'), time('03', joined)], 2, 3, true],
    [[time('01'), time('02'), time('03', joined), time('04')], 2, 3, true],
    [[time('01'), time('02', joined), time('03')], 2, 2, true],
    [[time('01'), time('02', joined), time('03')], 1, 2, false],
  ])('no session with sign-ups is dropped (%#)', (times, count, left, isStopped) => {
    expect(dropTimes(slot({ times }), count)).toEqual({ times: times.slice(0, left), isStopped })
  })

  test('more sessions fill the gaps of the rule first and leave the others alone', () => {
    const times = [time('01', joined), time('02'), time('04')]
    expect(addTimes(slot({ totalSession: 4, times }), 1)).toEqual([
      times[0], times[1], time('03', { price: 0 }), times[2],
    ])
    expect(addTimes(slot({ totalSession: 4, times, repeatType: 'custom' }), 1)).toEqual(times)
    expect(addTimes(slot({ startTime: '', times }), 1)).toEqual(times)
  })

  test('what is cancelled comes back by a tap only, and what is past never', () => {
    vi.setSystemTime(new Date('2024-05-03T20:00+08:00'))
    const given = slot({ totalSession: 4, times: [time('01')], cancelledDays: ['2024-05-02', '2024-05-05'] })
    expect(daysOf(addTimes(given, 3))).toEqual(['05-01', '05-04', '05-06', '05-07'])
    expect(daysOf(tapPublished(given, '2024-05-05'))).toEqual(['05-01', '05-05'])
    for (const date of ['02', '06']) expect(tapPublished(given, `2024-05-${date}`)).toEqual({ title: '' })
    const custom = { ...given, repeatType: 'custom' as const }
    expect(tapPublished(custom, '2024-05-03')).toMatchObject({ title: '当前时间不可选择' })
    const offered = (of: TimeSlot) => ['02', '03', '04', '05'].filter((date) => isOffered(of, `2024-05-${date}`))
    expect([offered(given), offered(custom)]).toEqual([['05'], ['04', '05']])
  })

  test('a tap keeps sessions with sign-ups, and every other session as it is', () => {
    const times = [time('03', { joinNum: 5 }), time('08', { price: 20 })]
    expect(tapPublished(slot({ repeatType: '', times }), '2024-05-03')).toEqual({ title: '当前场次已有5个人员报名' })
    const custom = slot({ repeatType: 'custom', times })
    const added = tapPublished(custom, '2024-05-05') as SlotTime[]
    expect(added).toEqual([times[0], time('05'), times[1]])
    expect(tapPublished({ ...custom, times: added }, '2024-05-05')).toEqual(times)
  })
})
