/*
 * Checks what a pinned item shows in each place and where it leads. Two full records serve as a
 * base; `pinned` and `wish` lay a test's changes over them and wrap the result as an item.
 */
import { expect, it } from 'vitest'
import type { TopItem } from '@contracts/community'
import { shownOf, targetOf } from './item'

const start = Date.parse('2027-01-05T15:30+08:00')
const party = {
  partyId: '1', subject: '走山路', resourceList: [], startTime: start, brightPoints: '不累', addressType: 'offline' as const,
  website: 'https://a.example', address: '浙江省/杭州市/西湖区/龙井路',
}
const talk = {
  groupId: '2', subject: '去海边', resourceList: [], address: '广东省/深圳市/大鹏新区/较场尾路', startTime: '', endTime: '',
  enableCost: 1, costMin: '' as const, costMax: '' as const,
}
/**
 * The address stands twice, on the item and in its party, and `changes` reach only the party.
 */
const pinned = (changes: object) => ({ targetType: 'party', address: party.address, party: { ...party, ...changes } }) as TopItem
const wish = (changes: object) => ({ targetType: 'talk', talk: { ...talk, ...changes } }) as TopItem

it('tells when and where a party is, and where an online one meets', () => {
  // Of the four parts of the address, the city and the last one are shown.
  expect(shownOf(pinned({}), 'strip')).toMatchObject({ above: ['2027-01-05 15:30', '不累'], below: ['杭州市 · 龙井路'] })
  expect(shownOf(pinned({ addressType: 'online' }), 'list').below).toEqual(['https://a.example'])
  // Without the item's own address a strip shows an empty line, while 'site' still finds the one
  // in the party.
  const { address: _, ...bare } = pinned({})
  expect(shownOf(bare as TopItem, 'strip').below).toEqual([''])
  expect(shownOf(bare as TopItem, 'site').below).toEqual(['杭州市 · 龙井路'])
})

// Equal bounds become one amount, a lone upper bound stands by itself, and `enableCost` 0
// outweighs any bound.
it.each([
  [{}, '预算待定'],
  [{ costMin: '100', costMax: '100' }, '预算￥100'],
  [{ costMin: '50', costMax: '100' }, '预算￥50~100'],
  [{ costMax: '200' }, '预算￥200'],
  [{ enableCost: 0, costMax: '200' }, '无预算'],
])('a wish with %o says %s', (costs, words) => {
  expect(shownOf(wish(costs), 'strip').below).toEqual(['深圳市', words])
})

it('leads to what it shows, and shows links in the list only', () => {
  // A room is known by its `groupId`, which serves both as target and in the query.
  expect(targetOf(wish({}))).toEqual({ targetId: '2', route: '/pages/partyWish/view', query: { groupId: '2' } })
  const link = { linkId: '3', title: '天气', describe: '', icon: '', link: 'https://a.example', linkTitle: 'a' }
  // A type that the code doesn't know gets a general title and leads nowhere instead of failing.
  const unknown = { targetType: 'album', album: {} } as unknown as TopItem
  expect(shownOf(unknown, 'list')).toEqual({ title: '其它' })
  expect(targetOf(unknown)).toMatchObject({ targetId: '', route: '' })
  const item: TopItem = { targetType: 'link', link }
  // A strip treats a link like an unknown type.
  expect(shownOf(item, 'strip').title).toBe('其它')
  expect(shownOf(item, 'list')).toEqual({ title: '天气', link })
})
