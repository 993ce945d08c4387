import { getMomentDate, money } from '@/common/utils'
import type { ChosenSession } from '@/store/state'

/** No more tickets. Without ticket kinds the session's own standing tells; an unlimited kind never runs out. */
export const isFull = ({ ticketTypeList: kinds, tips }: ChosenSession) => {
  if (!kinds?.length) return tips === 'full'
  if (kinds.some(({ quantity }) => Number(quantity) === 0)) return false
  const sum = (field: 'quantity' | 'useQuantity') => kinds.reduce((total, kind) => total + Number(kind[field] ?? 0), 0)
  return sum('useQuantity') >= sum('quantity')
}

/** How things stand, as a calendar's card tells it. */
export const tipOf = (session: ChosenSession) => {
  const { tips, ticketTypeList } = session
  if (tips === 'full') return '已售罄'
  if (tips === 'join') return '已报名'
  if (tips === 'group') return '拼团中'
  if (!ticketTypeList) return ''
  return ticketTypeList.length && !isFull(session) ? `已设置${ticketTypeList.length}种` : '报名'
}

/** What a seat costs; of several ticket kinds, the lowest. */
export const priceOf = ({ price, ticketTypeList = [] }: ChosenSession) => {
  const prices = ticketTypeList.map((kind) => money(kind.price))
  const lowest = prices.length ? prices.reduce((low, next) => (next.lt(low) ? next : low)) : money(price)
  const text = lowest.gt(0) ? `￥${lowest.toString()}` : '免费'
  return prices.some((other) => !other.eq(lowest)) ? `${text}起` : text
}

export const dayOf = ({ startTime }: Pick<ChosenSession, 'startTime'>) => getMomentDate(startTime)

/** By month of their beginning, the earliest month first; in each the sessions keep their order. */
export const byMonth = <Session extends ChosenSession>(sessions: Session[]) => {
  const months = new Map<string, Session[]>()
  for (const session of sessions) {
    const month = getMomentDate(session.startTime, 'YYYY-MM')
    months.set(month, [...(months.get(month) ?? []), session])
  }
  return [...months].sort(([one], [other]) => one.localeCompare(other))
}

export const monthTitle = (month: string) => `${month.replace('-', ' ')}月`
