/*
 * Checks the rules that decide which buttons, tips, prices and countdown texts people see around a
 * sign-up. Inputs are small records that hold little more than the fields a case turns on. The
 * rules get all they need as arguments, so nothing is mocked and the cases don't depend on each
 * other.
 */
import { describe, expect, it } from 'vitest'
import type { ChosenSession } from '@/store/state'
import type { PartyInfo, TicketType } from '@contracts/party'
import { clockText } from '@/components/party/countdown'
import { firstAvailable, hasMemberPrice, isSoldOut, soldText } from '../../partyTicket/kinds'
import { joinButtons } from './joinButtons'
import { byMonth, isFull, priceOf, tipOf } from './joinSessions'

describe('the foot of the party page', () => {
  const texts = (party: Partial<PartyInfo>, key: 'partyId' | 'sessionId' = 'partyId') =>
    joinButtons(party, key).map(({ label, price = '', action = '-', isClosed }) =>
      `${price}${label} ${action}${isClosed ? ' closed' : ''}`)
  // An open party with one session, free and not yet joined; the cases change single fields of it.
  // Flags and states stand as text in some cases and as numbers in others, since the rules must
  // read both.
  const single = { multiSession: '0', sessionState: '2', joinSessionNum: 0, price: '0.00' }
  const multi = { ...single, multiSession: 1 }

  it.each<[string, Partial<PartyInfo>, string[]]>([
    ['nothing before the record has come', {}, []],
    ['free', single, ['免费立即报名 join']],
    ['paid', { ...single, price: '12.50' }, ['￥12.50立即报名 join']],
    ['ticket kinds', { ...single, price: '30', priceType: 'ticket-type' }, ['立即报名 join']],
    ['signed up', { ...single, joinSessionNum: 1 }, ['已报名 join']],
    ['started', { ...single, sessionState: 3 }, ['局已开始 -']],
    ['ended', { ...single, sessionState: 1, joinSessionNum: 1 }, ['局已结束 - closed']],
    ['cancelled', { ...single, sessionState: '-3' }, ['局已取消 - closed']],
    ['several sessions', multi, ['立即报名 calendar']],
    ['several sessions, over', { ...multi, sessionState: 1 }, ['局已结束 - closed']],
    ['several sessions, some taken, over', { ...multi, sessionState: 1, joinSessionNum: 2 },
      ['已报场次 list', '报名更多场次 calendar']],
  ])('%s', (_, party, buttons) => expect(texts(party)).toEqual(buttons))

  it('offers hosts no more of their own sessions', () => {
    expect(joinButtons({ ...multi, joinSessionNum: 3 }, 'partyId', true).map(({ label }) => label)).toEqual(['已报场次'])
  })

  // Seen by session, a started one is marked closed too, which the party's own view above leaves
  // out.
  it.each([
    [{ sessionState: 2, join: 0 }, ['立即报名 join']],
    [{ sessionState: 2, join: '1' }, ['已报名 join']],
    [{ sessionState: 3 }, ['局已开始 - closed']],
    [{ sessionState: -4 }, ['局已取消 - closed']],
  ])('of a session opened by itself: %o', (party, buttons) => expect(texts(party, 'sessionId')).toEqual(buttons))
})

/**
 * A quantity of 0 means unlimited, so a kind without fields of its own never sells out.
 */
const kind = (fields: Partial<TicketType>) => ({ price: 0, quantity: 0, useQuantity: 0, ...fields }) as TicketType
/**
 * 'can-join' is none of the standings that tipOf names, so the tip depends on the kinds; where
 * these are left out, it is empty.
 */
const session = (fields: Partial<ChosenSession>) => ({ tips: 'can-join', price: '0', ...fields }) as ChosenSession

describe('a session', () => {
  // After the fields come isFull, tipOf and priceOf. With tickets left, 2 of 2 + 3 are used, and 9
  // is below 30.5, which gives ￥9起. An unlimited kind is looked for before the sums, where 14 used
  // against 2 would read as full.
  it.each<[string, Partial<ChosenSession>, boolean, string, string]>([
    ['whose kinds are on their way', { price: '50' }, false, '', '￥50'],
    ['without kinds', { ticketTypeList: [] }, false, '报名', '免费'],
    ['without kinds or seats', { ticketTypeList: [], tips: 'full' }, true, '已售罄', '免费'],
    ['taken', { ticketTypeList: [], tips: 'join' }, false, '已报名', '免费'],
    ['with tickets left', { ticketTypeList: [kind({ price: '30.5', quantity: 2, useQuantity: 2 }), kind({ price: 9, quantity: '3' })] },
      false, '已设置2种', '￥9起'],
    ['with all tickets sold', { ticketTypeList: [kind({ quantity: '2', useQuantity: 2 })] }, true, '报名', '免费'],
    ['with an unlimited kind', { ticketTypeList: [kind({ quantity: 2, useQuantity: 5 }), kind({ useQuantity: 9 })] },
      false, '已设置2种', '免费'],
  ])('%s', (_, fields, full, tip, price) => {
    const found = session(fields)
    expect([isFull(found), tipOf(found), priceOf(found)]).toEqual([full, tip, price])
  })

  it('stands under its month, the earliest first', () => {
    const on = (day: string) => session({ startTime: `${day} 19:00` })
    // Given out of order across a new year: the keys 2026-12 and 2027-01 sort rightly as text
    // because the year comes first.
    const months = byMonth([on('2027-01-02'), on('2026-12-31'), on('2027-01-01')])
    expect(months.map(([month, rows]) => [month, rows.length])).toEqual([['2026-12', 1], ['2027-01', 2]])
  })
})

it('ticket kinds are sold out only at their limit', () => {
  const [over, endless, open] = [kind({ quantity: '2', useQuantity: 3 }), kind({ useQuantity: 3 }), kind({ quantity: 2 })]
  expect([over, endless, open].map(isSoldOut)).toEqual([true, false, false])
  expect([over, endless, open].map(soldText)).toEqual(['3/2', '3/-', '0/2'])
  expect(firstAvailable([over, endless])).toBe(endless)
  expect(hasMemberPrice(kind({ communityMemberDiscount: '0', communityMemberPrice: 9 }))).toBe(false)
})

// 26 hours and 61.5 seconds lose the full day and the half second, leaving 02:01:01. Time that has
// run out or isn't a number reads as zero.
it.each([
  [26 * 3_600_000 + 61_500, '02:01:01'],
  [999, '00:00:00'],
  [-1, '00:00:00'],
  [NaN, '00:00:00'],
])('%d ms are left: %s', (left, text) => expect(clockText(left)).toBe(text))
