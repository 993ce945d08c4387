import { expect, it } from 'vitest'
import type { TicketType, TimeSlot } from '@contracts/party'
import { everySession, kindFault, newKind, sellIn } from './kinds'

const kind = (given: Partial<TicketType> = {}): TicketType => ({ ...newKind(), name: '标准票', quantity: '1', price: '50', ...given })
const others = [kind({ name: '甲', quantity: 4 }), kind({ name: '乙', quantity: '5' })]
const seats = '活动票种总名额(所有票种数量合计)大于活动席位上限(席位数),请调整'

it.each<[string, Partial<TicketType>, string | number, string]>([
  ['the name comes first', { name: ' ', quantity: '' }, 10, '请输入票种名称'],
  ['a quantity must be given', { quantity: '' }, 10, '请输入票种数量'],
  ['0 is no limit', { quantity: '0' }, 9, ''],
  ['as many as there are seats', { quantity: '1' }, '10', ''],
  ['more than there are seats', { quantity: '2' }, '10', seats],
  ['seats without a limit', { quantity: '2999' }, '', ''],
  ['no member price', { communityMemberDiscount: 1 }, 0, '请输入社群成员优惠价'],
  ['a member price that is none', { communityMemberDiscount: 1, communityMemberPrice: '50.00' }, 0, '优惠价需小于原票价'],
  ['prices compared as numbers', { communityMemberDiscount: 1, communityMemberPrice: '9' }, 0, ''],
  ['the smallest discount', { groupDiscount: 1, groupPrice: '49.99' }, 0, ''],
  ['no group price', { groupDiscount: 1, groupPrice: '0' }, 0, '请输入拼团优惠价'],
  ['a group price for a kind now free', { price: '', groupDiscount: 1, groupPrice: '5' }, 0, '优惠价需小于原票价'],
  ['a price that is switched off', { communityMemberPrice: '99', groupPrice: '99' }, 0, ''],
  ['a name that is taken', { name: '甲 ' }, 0, '票种名称不能重复'],
])('%s', (_, given, canPlayer, fault) => expect(kindFault(kind(given), others, canPlayer)).toBe(fault))

it('changes the kinds of the sessions that are named', () => {
  const slot = (days: string[]): TimeSlot => ({
    slotNum: 'A', totalSession: 1, startTime: '', endTime: '', repeatType: 'day', repeatParam: [],
    times: days.map((day) => ({ day, price: 0, joinNum: '', ticketTypeList: [kind({ name: '旧' })] })),
  })
  const slots = [slot(['1', '2']), slot(['3'])]
  const names = () => slots.map(({ times }) => times.map(({ ticketTypeList }) => ticketTypeList!.map(({ name }) => name).join()))
  sellIn(slots, [{ index: 0, i: 1 }, { index: 4, i: 0 }], others)
  expect(names()).toEqual([['旧', '甲,乙'], ['旧']])
  sellIn(slots, everySession(slots), others)
  sellIn(slots, [{ index: 0, i: 0 }], [kind({ name: '丙' })])
  expect(names()).toEqual([['丙', '甲,乙'], ['甲,乙']])
})
