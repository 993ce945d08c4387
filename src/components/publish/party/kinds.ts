import { isOn, money } from '@/common/utils'
import type { Money } from '@contracts/common'
import type { TicketType, TimeSlot } from '@contracts/party'
import type { PartyForm } from './record'

/** A session of a schedule: its slot's place in it, and its own in the slot. */
export interface SessionPlace {
  index: number
  i: number
}

export const newKind = (): TicketType => ({
  typeId: '0', name: '', price: '', quantity: '', describe: '', communityMemberDiscount: 0, communityMemberPrice: '',
  groupDiscount: 0, groupPrice: '', groupSize: 2,
})

export const everySession = (slots: TimeSlot[]): SessionPlace[] =>
  slots.flatMap(({ times }, index) => times.map((_, i) => ({ index, i })))

/** Whether any session sells tickets. */
export const sellsAny = (slots: TimeSlot[]) => slots.some(({ times }) => times.some(({ ticketTypeList }) => ticketTypeList?.length))

/** The sessions get these kinds in place of those they had. */
export const sellIn = (slots: TimeSlot[], sessions: SessionPlace[], kinds: TicketType[]) => {
  for (const { index, i } of sessions) {
    const session = slots[index]?.times[i]
    if (session) session.ticketTypeList = kinds
  }
}

/** What a session sells, or without one what the party does. */
export const kindsOf = (form: PartyForm, session?: SessionPlace) =>
  (session ? form.timeSlotList[session.index]?.times[session.i]?.ticketTypeList : form.ticketTypeList) ?? []

export const setKinds = (form: PartyForm, kinds: TicketType[], session?: SessionPlace) => {
  if (session) sellIn(form.timeSlotList, [session], kinds)
  else form.ticketTypeList = kinds
}

const lowerPriceFault = (price: Money, lower: Money, missing: string) => {
  if (!money(lower).gt(0)) return missing
  return money(lower).lt(money(price)) ? '' : '优惠价需小于原票价'
}

/** What keeps a kind from being saved beside the others of its list. */
export const kindFault = (kind: TicketType, others: TicketType[], canPlayer: PartyForm['canPlayer']) => {
  if (!kind.name.trim()) return '请输入票种名称'
  if (kind.quantity === '') return '请输入票种数量'
  const tickets = [...others, kind].reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0)
  if (Number(canPlayer) > 0 && tickets > Number(canPlayer)) {
    return '活动票种总名额(所有票种数量合计)大于活动席位上限(席位数),请调整'
  }
  const fault =
    (isOn(kind.communityMemberDiscount) && lowerPriceFault(kind.price, kind.communityMemberPrice, '请输入社群成员优惠价')) ||
    (isOn(kind.groupDiscount) && lowerPriceFault(kind.price, kind.groupPrice, '请输入拼团优惠价'))
  if (fault) return fault
  // Publishing would refuse it, long after the host has left this kind.
  return others.some(({ name }) => name.trim() === kind.name.trim()) ? '票种名称不能重复' : ''
}
