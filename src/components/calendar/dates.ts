import { isRealDate } from '@/common/utils/calendar'

export { today } from '@/common/utils/calendar'

/** A day of the calendar, "YYYY-MM-DD". It has no hours, so neither a zone nor a change of the clocks moves it. */
export type Day = string

/** Months and dates beyond their range roll over into the neighbouring months and years. */
const makeDay = (year: number, month: number, date: number): Day =>
  new Date(Date.UTC(year, month - 1, date)).toISOString().slice(0, 10)

const partsOf = (day: Day) => day.split('-').map(Number) as [year: number, month: number, date: number]

export const yearOf = (day: Day) => partsOf(day)[0]
export const monthOf = (day: Day) => partsOf(day)[1]
export const dateOf = (day: Day) => partsOf(day)[2]

/** Sunday is 0. */
export const weekdayOf = (day: Day) => new Date(day).getUTCDay()

/** The day that a written date or time begins with, also one such as "2024-5-1"; empty when it names none. */
export const readDay = (text: string): Day => {
  const [, year, month, date] = (/^(\d{4})-(\d{1,2})-(\d{1,2})(?!\d)/.exec(text) ?? []).map(Number)
  return year && month && date && isRealDate(year, month, date) ? makeDay(year, month, date) : ''
}

export const addDays = (day: Day, count: number) => {
  const [year, month, date] = partsOf(day)
  return makeDay(year, month, date + count)
}

/** A date that the month lacks becomes its last one. */
export const addMonths = (day: Day, count: number) => {
  const [year, month, date] = partsOf(day)
  const lastDate = dateOf(makeDay(year, month + count + 1, 0))
  return makeDay(year, month + count, Math.min(date, lastDate))
}

export interface Cell {
  /** The number shown. */
  day: number
  /** Whether it lies in the month shown or beside it. */
  type: 'prev' | 'month' | 'next'
  date: Day
}

/** Six weeks from Sunday to Saturday that hold the whole month of a day. */
export const monthGrid = (day: Day): Cell[][] => {
  const [year, month] = partsOf(day)
  const first = makeDay(year, month, 1)
  const last = makeDay(year, month + 1, 0)
  const start = addDays(first, -weekdayOf(first))
  const cell = (index: number): Cell => {
    const date = addDays(start, index)
    return { day: dateOf(date), type: date < first ? 'prev' : date > last ? 'next' : 'month', date }
  }
  return Array.from({ length: 6 }, (_, row) => Array.from({ length: 7 }, (_, column) => cell(row * 7 + column)))
}

/** Where the calendar stands: its reference day, and a day of the month whose grid is shown. */
export interface View {
  day: Day
  month: Day
}

export const viewOf = (day: Day): View => ({ day, month: day })

/** So many months on, or weeks when only one is shown. */
export const move = ({ day }: View, steps: number, byWeek: boolean) =>
  viewOf(byWeek ? addDays(day, 7 * steps) : addMonths(day, steps))

/** The page that lies so many moves away, and its row that holds the reference day. */
export const pageAt = (view: View, steps: number, byWeek: boolean) => {
  const { day, month } = steps ? move(view, steps, byWeek) : view
  const weeks = monthGrid(month)
  return { weeks, row: weeks.findIndex((week) => week.some(({ date }) => date === day)) }
}
