import dayjs from 'dayjs'
import { refuse } from './refusal'

/** Readers for what a request brings: a value of the wrong kind is refused or becomes the empty one. */

export const text = (value: unknown, longest = 100_000) => {
  const found = typeof value === 'string' ? value : typeof value === 'number' ? String(value) : ''
  if (found.length > longest) refuse('内容太长')
  return found
}

/** A text that must be there. */
export const needed = (value: unknown, complaint: string, longest?: number) =>
  text(value, longest).trim() || refuse(complaint)

export const whole = (value: unknown, otherwise = 0) => {
  const found = Number(text(value).trim() || NaN)
  return Number.isSafeInteger(found) ? found : otherwise
}

export const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

export const record = (value: unknown) =>
  (value && typeof value === 'object' && !Array.isArray(value) ? value : {}) as Record<string, unknown>

export const coordinate = (value: unknown) =>
  text(value).trim() && Number.isFinite(Number(value)) ? Number(value) : null

/** "2027-01-31 18:30", with seconds or without. */
export const moment = (value: unknown) => {
  const given = text(value).trim()
  const time = /^\d{4}-\d\d-\d\d \d\d:\d\d(:\d\d)?$/.test(given) ? new Date(given.replace(' ', 'T')).getTime() : NaN
  return Number.isNaN(time) ? undefined : time
}

/** Times as they are written: `core.ts` sets the zone. */
export const dateText = (time: number) => dayjs(time).format('YYYY-MM-DD HH:mm:ss')
export const dayOf = (time: number) => dayjs(time).format('YYYY-MM-DD')

/** Yuan as "12.5" or 12.5 to cents; read digit by digit, so that nothing is rounded. */
export const cents = (value: unknown) => {
  const match = /^(\d{1,10})(?:\.(\d{0,2})0*)?$/.exec(text(value).trim())
  if (!match) return refuse('金额不正确')
  return Number(match[1]) * 100 + Number((match[2] ?? '').padEnd(2, '0'))
}

/** Cents to yuan text: 1250 → "12.50". */
export const yuan = (amount: number) => {
  const digits = String(Math.abs(amount)).padStart(3, '0')
  return `${amount < 0 ? '-' : ''}${digits.slice(0, -2)}.${digits.slice(-2)}`
}

/** Whether texts hold what somebody looks for; as long as that is nothing, all do. */
export const lookingFor = (asked: unknown) => {
  const keyword = text(asked).trim().toLowerCase()
  return (...texts: string[]) => texts.join('\n').toLowerCase().includes(keyword)
}

/** One page of rows, as `pageNum` and `pageSize` ask; only the rows of that page are worked out. */
export const paged = <Row, Shown = Row>(
  body: Record<string, unknown>,
  rows: Row[],
  show: (row: Row) => Shown = (row) => row as unknown as Shown,
) => {
  const size = Math.min(Math.max(whole(body.pageSize, 10), 1), 100)
  const first = (Math.max(whole(body.pageNum, 1), 1) - 1) * size
  return {
    list: rows.slice(first, first + size).map(show),
    total: rows.length,
    pages: Math.ceil(rows.length / size),
  }
}

const millionths = (amount: number, rate: string | number) => amount * Math.round(Number(rate) * 1e6)

/** A rate's part of an amount in cents, half a cent up. Reckoned in whole numbers. */
export const portion = (amount: number, rate: string | number) => Math.floor((millionths(amount, rate) + 500_000) / 1e6)

/** The same without what is less than a cent. */
export const cutPortion = (amount: number, rate: string | number) => Math.floor(millionths(amount, rate) / 1e6)
