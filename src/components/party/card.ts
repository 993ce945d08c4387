import type { WishRow } from '@contracts/message'
import type { FeedRow } from '@contracts/party'
import { now } from '@/common/clock'
import { addressCity } from '@/common/filters'
import { getAddressCitySplit, getWeekDay, isNil, isOn } from '@/common/utils'
import { readTime } from '@/common/utils/calendar'
import { getAddress } from '@/store/state'

const hasStarted = 3
const hasEnded = 1

/** The line that says where and when, or that it runs or is over. */
export const placeAndTime = (
  { address, addressType, startTime, endTime, state }: Partial<FeedRow>,
  time = now(),
) => {
  const city = getAddress(getAddressCitySplit(address))
  const mark = (text: string) => `${city}${city && ' · '}${text}`
  if (Number(state) === hasStarted) return mark('局已开始')
  if (Number(state) === hasEnded) return mark('局已结束')
  if (state === undefined || state === null || state === '') {
    if (endTime && readTime(endTime).valueOf() < time) return mark('局已结束')
    if (startTime && readTime(startTime).valueOf() < time) return mark('局已开始')
  }
  if (!startTime) return city
  const start = readTime(startTime)
  const date = start.format('MM/DD')
  const weekDay = getWeekDay(start.valueOf())
  if (addressType === 'online') return `线上 · ${date}${weekDay}`
  if (addressType === 'offline') return `${city}${city && ' · '}${date} ${weekDay}`
  return `${city} ${date}${weekDay}`
}

export const priceText = (price: FeedRow['price'] | undefined) => (Number(price ?? 0) === 0 ? '免费' : `￥ ${price}`)

/** Where and when those who wish for a party would like it; a line never breaks within the dates, nor before a dot. */
export const wishPlaceAndTime = ({ address, startTime, endTime }: Partial<FeedRow>) => {
  if (!address) return ''
  const city = addressCity(getAddressCitySplit(address))
  if (!startTime || !endTime) return city
  const start = readTime(startTime)
  return `${city}\u00a0· ${start.format('YYYY')}\u00a0· ${start.format('MM.DD')}\u00a0~\u00a0${readTime(endTime).format('MM.DD')}`
}

/** What those who wish for a party would spend on it. */
export const budgetText = ({ enableCost, costMin, costMax }: Partial<Pick<WishRow, 'enableCost' | 'costMin' | 'costMax'>>) => {
  if (!isOn(enableCost)) return '无预算'
  const bounds = [...new Set([costMin, costMax].filter((cost) => !isNil(cost)).map(String))]
  return bounds.length ? `预算￥${bounds.join('~')}` : '预算待定'
}
