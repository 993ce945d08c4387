/*
 * Pins down the rules by which a party's page turns its query and the server's record into what it
 * shows. Each test feeds small literals to pure functions, so nothing has to be set up or cleared
 * between them. Ids, states and prices come as text in some cases and as numbers in others,
 * because the functions have to cope with both.
 */
import { expect, test } from 'vitest'
import type { PartyInfo } from '@contracts/party'
import { ratioOf } from '@/components/media/sizes'
import { hostFirst, openedIds, partyRecord, priceText, seatsText, webAddress } from './record'
import { lengthOf } from './times'

/**
 * Later fields win over these defaults, and the cast lets a test name just the fields it is about.
 */
const info = (fields: Partial<PartyInfo>) => ({ userId: '7', state: 2, resourceList: [], ...fields }) as unknown as PartyInfo

test('with both ids given, the page shows the party as a whole', () => {
  expect(openedIds({ partyId: '1', sessionId: '2' }).dataKey).toBe('partyId')
  expect(openedIds({ sessionId: '2' })).toEqual({ partyId: '', sessionId: '2', dataKey: 'sessionId' })
})

test('a session is judged by its own state, a party by the one told for its sessions', () => {
  const given = info({ state: 1, sessionState: '2' })
  expect(partyRecord(given, 'partyId', '').sessionState).toBe('2')
  expect(partyRecord(given, 'sessionId', '').sessionState).toBe(1)
  // An empty sessionState counts as not told, so the party falls back to its own state, 3.
  expect(partyRecord(info({ state: 3, sessionState: '' }), 'partyId', '').sessionState).toBe(3)
})

test('only the signed-in host is the host', () => {
  expect(partyRecord(info({}), 'partyId', '7').is_main).toBe(1)
  expect(partyRecord(info({}), 'partyId', '8').is_main).toBe(0)
  // Two empty ids are equal as text, so without the check for a viewer a visitor who isn't signed
  // in would pass as host.
  expect(partyRecord(info({ userId: '' }), 'partyId', '').is_main).toBe(0)
})

test.each([
  ['900,1200', 4 / 3],
  ['1:1', 0],
  ['100', 0],
  ['', 0],
])('a first picture of "%s" makes a banner of height %d', (scaling, ratio) => {
  expect(ratioOf({ scaling })).toBeCloseTo(ratio)
})

test('the host changes places with the first of the members', () => {
  const rows = ['1', '2', '7', '3'].map((userId) => ({ userId }))
  const ids = (hostId: string) => hostFirst(rows, hostId).map(({ userId }) => userId).join()
  // The host stands at index 2 and swaps with index 0, so 1 lands in the third place instead of
  // everybody moving down by one.
  expect(ids('7')).toBe('7,2,1,3')
  expect(ids('9')).toBe('1,2,7,3')
  expect(hostFirst([], '7')).toEqual([])
})

test('what is shown of numbers and addresses', () => {
  expect(seatsText({ joinPlayer: 5, canPlayer: 0 })).toBe('5')
  expect(seatsText({ joinPlayer: 5, canPlayer: '8' })).toBe('5/8')
  const free = { price: '0', priceType: '', multiSession: '1' }
  expect(priceText({ ...free, price: '39' }, 'sessionId')).toBe('￥39')
  expect(priceText(free, 'sessionId')).toBe('免费')
  expect(priceText(free, 'partyId')).toBe('')
  expect(priceText({ price: '68', priceType: 'ticket-type', multiSession: '0' }, 'partyId')).toBe('￥68起')
  expect(webAddress('HTTPS://a.cn')).toBe('HTTPS://a.cn')
  expect(webAddress('a.cn')).toBe('http://a.cn')
  expect(lengthOf(0, 2 * 3_600_000)).toBe('2小时')
  // Two and a half hours are rounded to the nearest whole unit, here upwards.
  expect(lengthOf(0, 2.5 * 3_600_000)).toBe('3小时')
})
