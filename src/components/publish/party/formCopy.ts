import type { TicketType, TimeSlot } from '@contracts/party'
import type { PartyForm } from './record'

// The text of a form's copy, which is written after every pause in typing. Of 1,500 sessions most sell the same:
// each list of ticket kinds stands there once, and sessions name its place.

const packSlots = (slots: TimeSlot[]) => {
  const places = new Map<string, number>()
  const placeOf = (kinds: TicketType[] = []) => {
    const text = JSON.stringify(kinds)
    if (!places.has(text)) places.set(text, places.size)
    return places.get(text)!
  }
  const timeSlotList = slots.map((slot) => ({
    ...slot, times: slot.times.map((time) => ({ ...time, ticketTypeList: placeOf(time.ticketTypeList) })),
  }))
  return { timeSlotList, soldKinds: [...places.keys()] }
}
type Packed = ReturnType<typeof packSlots>

/** A schedule is only ever replaced, so what was packed stays right. */
const packed = new WeakMap<TimeSlot[], Packed>()

export const copyText = (form: PartyForm) => {
  const slots = form.timeSlotList
  const known = packed.get(slots) ?? packSlots(slots)
  packed.set(slots, known)
  return JSON.stringify({ ...form, ...known })
}

export const readCopy = (copy: object): object => {
  const { soldKinds, timeSlotList, ...form } = copy as Partial<Packed>
  if (!soldKinds || !timeSlotList) return copy
  return {
    ...form,
    timeSlotList: timeSlotList.map((slot) => ({
      ...slot,
      times: slot.times.map((time) => ({ ...time, ticketTypeList: JSON.parse(soldKinds[time.ticketTypeList] ?? '[]') as TicketType[] })),
    })),
  }
}
