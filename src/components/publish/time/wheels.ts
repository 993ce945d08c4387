import { dayjs } from '@/common/utils/calendar'
import { KEYMAP } from '@/store/state'

// The wheels of a date and time on the half hour. Times are "YYYY-MM-DD HH:mm".

const pattern = 'YYYY-MM-DD HH:mm'
const two = (part: number) => String(part).padStart(2, '0')

/** One for year, month and day, hour, minute each. */
export type Positions = [number, number, number, number]

export interface Bounds {
  /** Nothing earlier is offered, but for the minutes of its hour. */
  earliest: string
  /** The year after the last one offered. */
  endYear: number
}

const yearsIn = ({ earliest, endYear }: Bounds) => {
  const first = dayjs(earliest).year()
  return Array.from({ length: Math.max(1, endYear - first) }, (_, index) => ({ value: String(first + index), text: `${first + index}年` }))
}

const daysIn = ({ earliest }: Bounds, year: string) => {
  const first = earliest.startsWith(year) ? dayjs(earliest).startOf('day') : dayjs(`${year}-01-01`)
  const count = dayjs(`${year}-12-31`).diff(first, 'day') + 1
  return Array.from({ length: count }, (_, index) => {
    const day = first.add(index, 'day')
    return { value: day.format('YYYY-MM-DD'), text: `${day.format('MM月DD日')} ${KEYMAP.week[day.day()]}` }
  })
}

const hoursOn = ({ earliest }: Bounds, date: string) => {
  const first = earliest.startsWith(date) ? dayjs(earliest).hour() : 0
  return Array.from({ length: 24 - first }, (_, index) => ({ value: two(first + index), text: `${first + index}时` }))
}

const minutes = ['00', '30'].map((value) => ({ value, text: `${value}分` }))

const at = <T>(list: T[], position: number) => list[Math.min(position, list.length - 1)]!

/** The wheels with the entries in these places chosen; each list follows from what stands before it. */
export const turnTo = (bounds: Bounds, [year, day, hour, minute]: Positions) => {
  const years = yearsIn(bounds)
  const days = daysIn(bounds, at(years, year).value)
  const date = at(days, day).value
  const hours = hoursOn(bounds, date)
  const chosen = [at(years, year).value, date, at(hours, hour).value, at(minutes, minute).value]
  return { columns: [years, days, hours, minutes], chosen, time: `${date} ${chosen[2]}:${chosen[3]}` }
}

const standOn = (bounds: Bounds, time: string) => {
  const year = time.slice(0, 4)
  const date = time.slice(0, 10)
  const places = [
    yearsIn(bounds).findIndex(({ value }) => value === year),
    daysIn(bounds, year).findIndex(({ value }) => value === date),
    hoursOn(bounds, date).findIndex(({ value }) => value === time.slice(11, 13)),
    minutes.findIndex(({ value }) => value === time.slice(14)),
  ].map((place) => Math.max(0, place)) as Positions
  return turnTo(bounds, places)
}

/** The wheels as they open on a time. */
export const openOn = (bounds: Bounds, time: string) => ({ ...standOn(bounds, time), time })

/** What wheels show whose lists don't fit together yet. */
export const timeOn = (bounds: Bounds, [year, date, hour, minute]: string[]) => {
  const time = asTime(`${year}${date!.slice(4)} ${hour}:${minute}`)
  return standOn(bounds, time < bounds.earliest ? bounds.earliest : time).time
}

export const now = () => dayjs().format(pattern)

export const asTime = (time: unknown) => {
  const read = dayjs(time as string)
  return time && read.isValid() ? read.format(pattern) : ''
}

/** The half hour after a time: 10:00 and 10:10 give 10:30. */
export const nextHalfHour = (time: string) => {
  const from = dayjs(time || undefined)
  return from.add(30 - (from.minute() % 30), 'minute').format(pattern)
}

export type Range = [start: string, end: string]

interface Picked {
  range?: Range
  /** What was wrong with it. */
  complaint?: string
}

/**
 * A start (0) or end (1) that was picked, beside the other one. A start that leaves no time drops the end;
 * the form of a chat room takes none such.
 */
export const pick = ([start, end]: Range, which: 0 | 1, time: string, isTalk = false): Picked => {
  if (which === 1) return time > start ? { range: [start, time] } : { complaint: '结束时间不能小于开始时间' }
  if (!end || time < end) return { range: [time, end] }
  const complaint = time === end ? '开始时间不能和结束时间相同' : '开始时间不能大于结束时间'
  return isTalk ? { complaint } : { range: [time, ''], complaint }
}
