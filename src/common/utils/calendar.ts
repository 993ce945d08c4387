import dayjs from 'dayjs'
import 'dayjs/locale/zh-cn'
import weekOfYear from 'dayjs/plugin/weekOfYear'
import { china } from './china'

dayjs.extend(china)
dayjs.extend(weekOfYear)
dayjs.locale('zh-cn')

export { dayjs }

export type Time = number | string | Date | null | undefined

export const second = 1000
export const minute = 60 * second
export const hour = 60 * minute
export const day = 24 * hour

const isCount = (text: string) => /^-?\d+(\.\d+)?$/.test(text)

/** Milliseconds, also as text, or a date written in China's time. Nothing given is no date, and not today. */
export const readTime = (time: Time) =>
  dayjs(typeof time === 'string' && isCount(time) ? Number(time) : (time ?? NaN))

/** As above, but a short numeric text counts seconds. */
export const readTimeOrSeconds = (time: Time) =>
  readTime(typeof time === 'string' && isCount(time) && time.length < 13 ? Number(time) * 1000 : time)

export const write = (moment: dayjs.Dayjs, pattern: string) =>
  moment.isValid() ? moment.format(pattern) : ''

/** False for dates like 30 February. */
export const isRealDate = (year: number, month: number, date: number) => {
  const built = new Date(Date.UTC(year, month - 1, date))
  return built.getUTCFullYear() === year && built.getUTCMonth() === month - 1 && built.getUTCDate() === date
}

/** The day it is in China, "YYYY-MM-DD". */
export const today = () => dayjs().format('YYYY-MM-DD')
