import type { Id } from '@contracts/common'
import type { WishRow } from '@contracts/message'
import type { FeedRow } from '@contracts/party'
import { now } from '@/common/clock'
import { addressCity } from '@/common/filters'
import { getAddressCitySplit, isNil, isOn } from '@/common/utils'
import { readTime } from '@/common/utils/calendar'
import { getWeekDay } from '@/common/utils/dates'
import { getAddress } from '@/store/state'

export type CardRow = Partial<FeedRow> & { talkId?: Id }

/** Lists name their parties and wishes in different ways, and several sessions of one party can stand in them. */
export const cardId = ({ targetId, sessionId, partyId, talkId }: CardRow) => targetId || sessionId || partyId || talkId

/** What a party's card opens. A feed says what its target is; elsewhere a session is meant where the row has its state. */
export const partyQuery = ({ targetType, targetId, partyId, sessionId, state }: CardRow) => {
  const isSession = targetType ? targetType !== 'party' : !partyId || (state && sessionId)
  return isSession ? { sessionId: targetId || sessionId } : { partyId: targetId || partyId }
}

const hasStarted = 3
const hasEnded = 1

/** The line that says where and when, or that it runs or is over. Sites always set the weekday apart. */
export const placeAndTime = (
  { address, addressType, startTime, endTime, state }: CardRow,
  isSite = false,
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
  const gap = isSite || addressType === 'offline' ? ' ' : ''
  const day = `${start.format('MM/DD')}${gap}${getWeekDay(start.valueOf())}`
  if (addressType === 'online') return `线上 · ${day}`
  if (addressType === 'offline') return `${city}${city && ' · '}${day}`
  return `${city} ${day}`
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
