import { checkDateTwo, timediffHour } from '@/common/utils'
import { KEYMAP } from '@/store/state'
import type { RepeatType, SlotTime, TicketType, TimeSlot } from '@contracts/party'
import { monthOf, weekdayOf, yearOf } from '../../calendar/dates'
import { isToCome } from '../../calendar/sessions'

// What a schedule of time slots may hold, and how its sessions are listed.

export const repeatTypes: { key: Exclude<RepeatType, ''>; title: string; most: number }[] = [
  { key: 'day', title: '以天重复', most: 500 },
  { key: 'week', title: '以周重复', most: 500 },
  { key: 'month', title: '以月重复', most: 120 },
  { key: 'year', title: '以年重复', most: 10 },
  { key: 'custom', title: '自定义', most: 500 },
]

export const weekdays = [
  { key: 'MONDAY', title: '周一' },
  { key: 'TUESDAY', title: '周二' },
  { key: 'WEDNESDAY', title: '周三' },
  { key: 'THURSDAY', title: '周四' },
  { key: 'FRIDAY', title: '周五' },
  { key: 'SATURDAY', title: '周六' },
  { key: 'SUNDAY', title: '周日' },
]

const letters = ['A', 'B', 'C']

export const newSlot = (slotNum = 'A'): TimeSlot => ({
  slotNum, totalSession: '', startTime: '', endTime: '', repeatType: '', repeatParam: [], times: [],
})

/** Writes into the record itself, where the schedule sees it. */
export const changeSlot = (slot: TimeSlot, changes: Partial<TimeSlot>) => Object.assign(slot, changes)

export const letterOf = ({ slotNum }: TimeSlot) => slotNum.replace('时段', '')

/** The first letter that no slot has; none once there are three. */
export const freeLetter = (slots: TimeSlot[]) => letters.find((letter) => !slots.some((slot) => letterOf(slot) === letter))

export const daysChosen = ({ repeatParam }: TimeSlot) =>
  Array.isArray(repeatParam) ? repeatParam : repeatParam.split(',').filter(Boolean)

export const joinedSessions = ({ times }: TimeSlot) => times.filter(({ joinNum }) => Number(joinNum) > 0).length

export const isComplete = ({ repeatType, totalSession, startTime, endTime }: TimeSlot) =>
  !!(repeatType && Number(totalSession) && startTime && endTime)

/** Whether its sessions have their days. Those of a closed party that is published again may wait for new ones. */
export const hasDays = (slots: TimeSlot[]) => slots.some(({ times }) => times.length) && slots.every(({ startTime }) => startTime)

/** How many sessions a slot of this type can have, from what was typed. */
export const countWithin = (type: RepeatType, count: number | string) => {
  const most = repeatTypes.find(({ key }) => key === type)?.most ?? Infinity
  return { count: Math.min(Math.max(Number(count) || 0, 1), most), most, isOver: Number(count) > most }
}

/** The weekdays after a tap on one, or why it changes nothing. */
export const tapWeekday = (slot: TimeSlot, key: string): string[] | string => {
  const chosen = daysChosen(slot)
  if (!(Number(slot.totalSession) > 0)) return '请先选择办理几场'
  if (!slot.startTime) return '请选择首场开始时间'
  if (chosen.includes(key)) return chosen.filter((other) => other !== key)
  // The first session's own day counts too.
  if (chosen.length && chosen.length >= Number(slot.totalSession) - 1) return '您选择场次已超出限制'
  return [...chosen, key]
}

/** Which of two picked times another slot has already: the start (0) or the end (1). */
export const takenTime = (picked: string[], slots: TimeSlot[], same = (one: string, other: string) => one === other) =>
  ([0, 1] as const).find((place) =>
    picked[place] && slots.some((slot) => same(picked[place]!, place ? slot.endTime : slot.startTime)))

export const sameClock = (one: string, other: string) => one.slice(11, 16) === other.slice(11, 16)

export const takenWords = ['已有相同开始时间,请重新选择', '已有相同结束时间,请重新选择']

export const sessionCount = (slots: TimeSlot[]) =>
  slots
    .filter(({ repeatType, startTime, endTime }) => repeatType && startTime && endTime)
    .reduce((sum, slot) => sum + (slot.repeatType === 'week' && !daysChosen(slot).length ? 1 : Number(slot.totalSession) || 0), 0)

/** Why a schedule can't be saved; the first slot with a fault tells its first. */
export const scheduleFault = (slots: TimeSlot[]) => {
  for (const slot of slots) {
    const { startTime, endTime, repeatType, totalSession, times } = slot
    if (!(startTime < endTime)) return '开始时间不能大于结束时间'
    const name = `时段${letterOf(slot)}`
    if (!times.length || (repeatType === 'week' && !daysChosen(slot).length)) return `${name}循环类型与场次不匹配`
    if (repeatType === 'custom' && times.length < Number(totalSession)) return `${name}循环类型与场次数不匹配`
    // Those that have a number of sign-ups are published.
    if (times.some(({ day, joinNum }) => joinNum === '' && !isToCome(slot, day))) return `${name}有场次的时间已过,请重新选择`
  }
  return ''
}

/**
 * As the form takes them: every session with a price and a list of kinds. New ones sell what the party does; the host
 * can see it, and take it away.
 */
export const settled = (slots: TimeSlot[], partyKinds: TicketType[] = []): TimeSlot[] => {
  const selling = slots.flatMap(({ times }) => times).find(({ ticketTypeList }) => ticketTypeList?.length)
  const usual = partyKinds.length ? partyKinds : (selling?.ticketTypeList ?? [])
  return slots.map((slot) => ({
    ...slot,
    times: slot.times.map((time) => ({
      ...time, price: Number(time.price) || 0, ticketTypeList: (selling && time.ticketTypeList) ?? usual,
    })),
  }))
}

/** A session as a list shows it. */
export interface SessionRow extends Required<Pick<SlotTime, 'day' | 'ticketTypeList'>> {
  /** The place of its slot in the schedule, and its own in the slot. */
  index: number
  i: number
  letter: string
  /** "3 日 | 周五" and "19:00 (2小时)". */
  date: string
  time: string
  /** Counted from 1 over the whole schedule, by date. */
  number: number
}

/** All sessions by date, under the months in which they take place. */
export const sessionMonths = (slots: TimeSlot[]) => {
  const rows = slots.flatMap((slot, index) => {
    const letter = letterOf(slot)
    const time = `${slot.startTime.slice(11, 16)} (${timediffHour(slot.startTime, slot.endTime)})`
    return slot.times.map(({ day, ticketTypeList }, i): SessionRow => ({
      index, i, letter, day, time, ticketTypeList: ticketTypeList ?? [], number: 0,
      date: `${day.slice(8)} 日 | ${KEYMAP.week[weekdayOf(day)]}`,
    }))
  })
  rows.sort((one, other) => (one.day < other.day ? -1 : Number(one.day > other.day)))
  const months = new Map<string, SessionRow[]>()
  rows.forEach((row, place) => {
    row.number = place + 1
    const title = `${yearOf(row.day)} ${checkDateTwo(monthOf(row.day))}月`
    const month = months.get(title)
    if (month) month.push(row)
    else months.set(title, [row])
  })
  return months
}
