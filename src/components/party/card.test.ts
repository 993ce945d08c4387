import { describe, expect, it, vi } from 'vitest'
import { readTime } from '@/common/utils/calendar'
import { partyQuery, placeAndTime, wishPlaceAndTime } from './card'

vi.mock('@/store/state', () => ({
  getAddress: (address: string) => (address.includes('/') ? address.split('/')[1] : address),
}))

const address = '浙江省/杭州市/滨江区/江南大道1号'
const monday = '2027-03-15 19:00:00'
const open = { address, addressType: 'offline', startTime: monday, endTime: '2027-03-15 21:00:00', state: 2 } as const
const at = (time: string) => readTime(time).valueOf()

describe('the line of place and time', () => {
  it.each([
    [open, '杭州市 · 03/15 周一'],
    [{ ...open, addressType: 'online' as const }, '线上 · 03/15周一'],
    [{ ...open, address: '' }, '03/15 周一'],
    [{ ...open, state: '3' }, '杭州市 · 局已开始'],
    [{ ...open, state: 1, address: '' }, '局已结束'],
    [{ ...open, state: undefined }, '杭州市 · 03/15 周一'],
    [{ ...open, state: -2, startTime: at(monday) }, '杭州市 · 03/15 周一'],
  ])('%j', (row, line) => expect(placeAndTime(row, false, at('2027-03-01'))).toBe(line))

  it('sets the weekday apart on sites', () => {
    expect(placeAndTime({ ...open, addressType: 'online' }, true)).toBe('线上 · 03/15 周一')
  })

  it('goes by the clock where no state is known', () => {
    const row = { ...open, state: undefined }
    expect(placeAndTime(row, false, at('2027-03-15 20:00:00'))).toBe('杭州市 · 局已开始')
    expect(placeAndTime(row, false, at('2027-03-16'))).toBe('杭州市 · 局已结束')
  })
})

it('shows a wish with its days only when both are set', () => {
  expect(wishPlaceAndTime(open)).toBe('杭州市\u00a0· 2027\u00a0· 03.15\u00a0~\u00a003.15')
  expect(wishPlaceAndTime({ address })).toBe('杭州市')
  expect(wishPlaceAndTime({ startTime: monday })).toBe('')
})

it.each([
  ['a feed\'s party', { targetType: 'party', targetId: '1', sessionId: '2', state: 2 }, { partyId: '1' }],
  ['a feed\'s session', { targetType: 'party-session', targetId: '2' }, { sessionId: '2' }],
  ['a feed\'s row without a type', { targetId: '2' }, { sessionId: '2' }],
  ['a session with its state', { partyId: '1', sessionId: '2', state: 2 }, { sessionId: '2' }],
  ['one without a state', { partyId: '1', sessionId: '2' }, { partyId: '1' }],
  ['one without a session', { partyId: '1', state: 2 }, { partyId: '1' }],
])('opens %s', (_, row, query) => expect(partyQuery(row)).toEqual(query))
