import { table } from '@/runtime/table'
import { now, nowByMinute } from '../clock'
import { day, hour, minute, readTime, readTimeOrSeconds, second, write, type Time } from './calendar'

const ages = [
  { below: minute, unit: second, word: '秒前' },
  { below: hour, unit: minute, word: '分钟前' },
  { below: day, unit: hour, word: '小时前' },
  { below: 31 * day, unit: day, word: '天前' },
  { below: 365 * day, unit: 30 * day, word: '月前' },
  { below: Infinity, unit: 365 * day, word: '年前' },
]

/** How long ago a time was. */
export const formatDate = (time: Time) => {
  const age = nowByMinute() - readTime(time).valueOf()
  if (!(age >= 0)) return ''
  if (age < 30 * second) return '刚刚'
  const { unit, word } = ages.find(({ below }) => age < below)!
  return `${Math.floor(age / unit)}${word}`
}

/** The time on a row of the chat list. */
export const formatDateList = (time: Time) => {
  const moment = readTimeOrSeconds(time)
  const age = now() - moment.valueOf()
  if (!(age >= 30 * second)) return ''
  return write(moment, age < 60 * hour ? 'HH:mm' : 'YYYY-MM-DD HH:mm')
}

const patterns = table<string>({
  'YYYY-MM-DD': 'YYYY-MM-DD',
  'YYYY-MM-DD HH:MM': 'YYYY-MM-DD HH:mm',
  MM: 'MM',
  'HH:MM:SS': 'HH:mm:ss',
  'HH:MM': 'HH:mm',
  'MM-DD': 'MM月DD日',
})

export const transitionTimestamp = (time: Time, format = '') =>
  write(readTimeOrSeconds(time), patterns[format] ?? 'YYYY-MM-DD HH:mm:ss')

export const getMomentDate = (time: Time, format = 'YYYY-MM-DD') => write(readTime(time), format)

export const timeDate = (date: Time) => getMomentDate(date)

export const getWeekDay = (date: Time) =>
  ['周末', '周一', '周二', '周三', '周四', '周五', '周六'][readTime(date).day()] ?? ''

/** The length of a span, in its largest whole unit. */
export const timediffHour = (start: Time, end: Time) => {
  const span = readTime(end).valueOf() - readTime(start).valueOf()
  if (Number.isNaN(span)) return ''
  if (span < hour) return `${Math.trunc(span / minute)}分钟`
  if (span < day) return `${Math.trunc(span / hour)}小时`
  return `${Math.trunc(span / day)} 天`
}

export const checkDateTwo = <T extends number | string>(n: T) => (Number(n) < 10 ? `0${Number(n)}` : n)

export const checkDateTwoS = (date: string) => {
  const [year, month = '', dayOfMonth = ''] = date.split('-')
  return [year, checkDateTwo(month), checkDateTwo(dayOfMonth)].join('-')
}

/** The days of February. */
export const GetSpecialDays = (year: number) =>
  year % 400 === 0 || (year % 4 === 0 && year % 100 !== 0) ? 29 : 28
