import { dayjs, isRealDate, readTime } from './calendar'

const animals = ['猴', '鸡', '狗', '猪', '鼠', '牛', '虎', '兔', '龙', '蛇', '马', '羊']

/** The zodiac animal of a year, also of a short one ("90") or of a whole date. */
export const getShengXiao = (year: number | string) => {
  const text = String(year)
  if (text.length < 2 || text.length === 3) return ''
  const full = text.length > 2 ? text : `${Number(text) > 30 ? 19 : 20}${text}`
  const read = /^\d{4}$/.test(full) ? Number(full) : readTime(full).year()
  return read >= 1000 && read <= 9999 ? animals[read % 12]! : ''
}

/** The sign that begins in each month, and its first day. */
const signs: [sign: string, from: number][] = [
  ['水瓶', 20],
  ['双鱼', 19],
  ['牡羊', 21],
  ['金牛', 21],
  ['双子', 21],
  ['巨蟹', 22],
  ['狮子', 23],
  ['处女', 23],
  ['天秤', 23],
  ['天蝎', 23],
  ['射手', 22],
  ['魔羯', 22],
]

export const getAstro = (month: number | string, day: number | string) => {
  const index = Number(month) - 1
  const begins = signs[index]
  if (!begins) return ''
  return Number(day) >= begins[1] ? begins[0] : signs.at(index - 1)![0]
}

/** The years between the birth year and this one; the birthday itself doesn't count. */
export const getAge = (date: string) => {
  const [, year, , month, day] = /^(\d{1,4})([-/])(\d{1,2})\2(\d{1,2})$/.exec(date) ?? []
  if (!year) return 0
  return isRealDate(Number(year), Number(month), Number(day)) ? dayjs().year() - Number(year) : ''
}
