import { table } from '@/runtime/table'
import { now } from './clock'
import { day, dayjs, hour, readTime, write, type Time } from './utils/calendar'
import { formatDate as formatAge, getWeekDay as nameOfDay } from './utils/dates'
import { toNumberPercent, type Amount } from './utils/numbers'
import type { Text } from './utils/text'

// What templates show of a value. Some share their name with a helper of `utils` and differ from it.

export { formatDateList } from './utils/dates'
export { numFormat, toPercent } from './utils/numbers'
export { addressCity, getDistance as distance } from './utils/places'
export { enterBR, overflowText } from './utils/text'

export const toPoint = (percent: string) => toNumberPercent(percent.replace('%', ''))

/** Grouped as the device writes numbers. */
export const number = (value: Amount) => (value ? Number(value).toLocaleString() : 0)

/** Leaves only the last character readable. */
export const titleLast = (text: Text) => (text ?? '').replace(/.(?=.)/gu, '*')

export const mobileHidden = (phone: Text) => (phone ?? '').replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2')

export const idNumber = (text: Text) => (text ?? '').replace(/^(.{6})\d+(.{4})$/, '$1********$2')

export const formatTel = (phone?: Amount) => {
  const text = String(phone ?? '')
  return text.length === 11 ? `${text.slice(0, 3)} ${text.slice(3, 7)} ${text.slice(7)}` : text
}

export const formatDate = (time: Time) => formatAge(typeof time === 'string' ? parseInt(time) : time)

const patterns = table<string>({
  'YYYY-MM-DD': 'YYYY-MM-DD',
  'YYYY-MM-DD HH:MM:SS': 'YYYY-MM-DD HH:mm:ss',
  'MM-DD HH:MM': 'MM-DD HH:mm',
  'HH:MM:SS': 'HH:mm:ss',
  'HH:MM': 'HH:mm',
  'MM-DD': 'MM月DD ',
  'YYYY MM月DD日': 'YYYY MM月DD日',
  'YYYY年MM月DD日': 'YYYY年MM月DD日',
})

export const transitionTimestamp = (time: Time, format = '') =>
  write(readTime(time), patterns[format] ?? 'YYYY-MM-DD HH:mm')

/** Today, or the day that many days from it. */
export const timeDate = (n = 0) => dayjs().add(n, 'day').format('YYYY-MM-DD')

const weekDays = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

export const getWeekDay = (date: Time) => weekDays[readTime(date).day()] ?? ''

/** The week of the year, counted from Monday; the one that holds 1 January is the first. */
export const getWeek = (date: Time) => {
  const today = readTime(date).startOf('day')
  const newYear = today.startOf('year')
  // Rounded, as a change of the clocks makes a day longer or shorter.
  return Math.ceil((Math.round(today.diff(newYear, 'day', true)) + newYear.day()) / 7)
}

/** The day of a coming date in words. */
export const timediffWeek = (time: Time) => {
  const target = readTime(time)
  if (!target.isValid()) return ''
  const today = dayjs()
  const near = ['今天', '明天', '后天'].find((_, n) => target.isSame(today.add(n, 'day'), 'day'))
  if (near) return near

  const days = Math.floor(target.diff(today) / day)
  // More than a week back, an equal week number can only be that of another year.
  const week = days <= 14 && days >= -7 ? ['本', '下', '下下'][target.week() - today.week()] : undefined
  if (week) return week + getWeekDay(time)
  return days < 0 ? `${-days} 天前` : `${days} 天后`
}

/** How long hidden content stays hidden. */
export const timediffGet = (expiry: Time) => {
  const left = readTime(expiry).valueOf() - now()
  if (!(left >= hour)) return '遮蔽剩余时间小于1小时'
  const days = Math.floor(left / day)
  return `遮蔽剩余${days ? `${days}天` : ''}${Math.floor((left % day) / hour)}小时`
}

export const timediff = (time: Time, mode?: string) => {
  const target = readTime(time)
  if (!target.isValid()) return ''
  if (mode === 'day') return `${Math.ceil(target.diff() / day)} 天`
  return `${target.format('MM/DD')} ${nameOfDay(time)}`
}
