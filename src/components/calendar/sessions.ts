import type { SlotTime, TimeSlot } from '@contracts/party'
import { now } from '../publish/time/wheels'
import { addDays, addMonths, readDay, weekdayOf, type Day } from './dates'

// Which days a time slot's rule gives, and what a tap on a day does to its sessions.

const weekdays = ['SUNDAY', 'MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY']

/** The chosen weekdays as numbers, in the order in which they were chosen. */
const chosenWeekdays = ({ repeatParam }: TimeSlot) =>
  (typeof repeatParam === 'string' ? repeatParam.split(',') : repeatParam)
    .map((key) => weekdays.indexOf(key))
    .filter((weekday) => weekday >= 0)

const totalOf = ({ totalSession }: TimeSlot) => Number(totalSession) || 0

const isPlanned = (slot: TimeSlot) => Boolean(readDay(slot.startTime) && totalOf(slot) > 0 && slot.repeatType)

/** Nobody can sign up for a session that has begun. */
export const isToCome = ({ startTime }: TimeSlot, day: Day) => `${day} ${startTime.slice(11, 16)}` > now()

const isCancelled = ({ cancelledDays = [] }: TimeSlot, day: Day) => cancelledDays.includes(day)

const byDay = (a: SlotTime, b: SlotTime) => (a.day < b.day ? -1 : Number(a.day > b.day))

const newTime = (day: Day, price: SlotTime['price'] = '', ticketTypeList?: SlotTime['ticketTypeList']) =>
  ({ day, price, joinNum: '', ticketTypeList }) satisfies SlotTime

const hasSignUps = ({ joinNum }: SlotTime) => Number(joinNum) > 0

/** The days at each position of the rule. A weekly one gives a day for each chosen weekday, not in their order. */
const daysAt = (slot: TimeSlot, position: number): Day[] => {
  const start = readDay(slot.startTime)
  switch (slot.repeatType) {
    case 'day':
      return [addDays(start, position)]
    case 'week':
      if (!position) return [start]
      return chosenWeekdays(slot).map((weekday) => {
        const first = (weekday - weekdayOf(start) + 7) % 7 || 7
        return addDays(start, first + 7 * (position - 1))
      })
    case 'month':
      return [addMonths(start, position)]
    case 'year':
      return [addMonths(start, 12 * position)]
    default:
      return []
  }
}

const ruleDays = (slot: TimeSlot) => [
  ...new Set(Array.from({ length: totalOf(slot) }, (_, position) => daysAt(slot, position)).flat()),
]

/** The sessions that the rule gives. Each takes over the price and ticket kinds of the former one in its place. */
export const planTimes = (slot: TimeSlot): SlotTime[] => {
  if (!isPlanned(slot)) return []
  const isCustom = slot.repeatType === 'custom'
  const former = isCustom ? slot.times.filter(({ day }) => day).sort(byDay) : slot.times
  const days = isCustom ? former.map(({ day }) => day) : ruleDays(slot).sort()
  return days
    .slice(0, totalOf(slot))
    .map((day, index) => newTime(day, former[index]?.price, former[index]?.ticketTypeList))
}

/** Longer than any series. */
const LAST = 5000

/** Adds sessions on the first coming days of the rule that have none yet. One that was cancelled stays so. */
export const addTimes = (slot: TimeSlot, count: number): SlotTime[] => {
  if (!isPlanned(slot)) return slot.times
  const taken = new Set(slot.times.map(({ day }) => day))
  const free: Day[] = []
  for (let position = 0; free.length < count && position < LAST; position++) {
    free.push(...daysAt(slot, position).sort().filter((day) => !taken.has(day) && !isCancelled(slot, day) && isToCome(slot, day)))
  }
  return [...slot.times, ...free.slice(0, count).map((day) => newTime(day, 0))].sort(byDay)
}

/** Drops sessions from the end, but none that someone has signed up for, nor any before it. */
export const dropTimes = ({ times }: TimeSlot, count: number) => {
  const kept = Math.max(times.length - count, times.findLastIndex(hasSignUps) + 1)
  return { times: times.slice(0, kept), isStopped: kept > times.length - count }
}

/** Writes a slot's sessions into the record itself, where its owner sees them. */
export const setTimes = (slot: TimeSlot, times: SlotTime[]) => (slot.times = times)

export interface Refusal {
  title: string
  mask?: boolean
}

/** Whether a day could have a session. The others of a rule come by themselves, all but the cancelled ones. */
export const isOffered = (slot: TimeSlot, day: Day) => {
  if (!slot.repeatType || !slot.startTime) return true
  return isToCome(slot, day) && (slot.repeatType === 'custom' ? day >= readDay(slot.startTime) : isCancelled(slot, day))
}

/** Why a day can't be chosen or given up by hand; an empty title where a tap does nothing at all. */
const refuse = (slot: TimeSlot, day: Day): Refusal | undefined => {
  const isChosen = slot.times.some((time) => time.day === day)
  if (!slot.repeatType) return { title: '请先选择循环类型' }
  if (slot.repeatType !== 'custom') return { title: '' }
  if (totalOf(slot) <= 0) return { title: '请选输入场次' }
  if (!slot.startTime) return { title: '请先选择首场时间' }
  if (!slot.endTime) return { title: '请先选择结束时间' }
  // One chosen before the start was moved can still be given up.
  if (!isChosen && !isOffered(slot, day)) return { title: '当前时间不可选择', mask: true }
  if (!isChosen && slot.times.length >= totalOf(slot)) return { title: '您选择的场次已超出限制' }
}

const toggle = (times: SlotTime[], day: Day) =>
  times.some((time) => time.day === day)
    ? times.filter((time) => time.day !== day)
    : [...times, newTime(day)].sort(byDay)

/** A tap while a party is planned. What the other sessions cost stays. */
export const tapPlanned = (slot: TimeSlot, day: Day): Refusal | SlotTime[] => refuse(slot, day) ?? toggle(slot.times, day)

/** A tap on the plan of a published party. A cancelled day can be held after all. */
export const tapPublished = (slot: TimeSlot, day: Day): Refusal | SlotTime[] => {
  const held = slot.times.find((time) => time.day === day && hasSignUps(time))
  if (held) return { title: `当前场次已有${held.joinNum}个人员报名` }
  const isRenewed = slot.repeatType !== 'custom' && isCancelled(slot, day) && isToCome(slot, day)
  return (isRenewed ? undefined : refuse(slot, day)) ?? toggle(slot.times, day)
}
