import { isOn, money } from '@/common/utils'
import { table } from '@/runtime/table'
import type { PartyInfo } from '@contracts/party'
import { hasKinds } from '../../record'

/** Where a tap leads: into the sign-up, to the calendar of sessions, or to the viewer's own sign-ups. */
export type JoinAction = 'join' | 'calendar' | 'list'

export interface JoinButton {
  label: string
  /** Stands out from the label. */
  price?: string
  /** Without one it only tells how things stand. */
  action?: JoinAction
  isClosed?: boolean
  /** How many sessions the viewer has signed up for. */
  count?: number
}

const OPEN = 2

const over = table<JoinButton>({
  3: { label: '局已开始' },
  1: { label: '局已结束', isClosed: true },
  '-2': { label: '局已取消', isClosed: true },
  '-3': { label: '局已取消', isClosed: true },
  '-4': { label: '局已取消', isClosed: true },
})

export const isOpen = ({ sessionState }: Partial<PartyInfo>) => Number(sessionState) === OPEN

/** Why nobody can sign up for a session any more, if so. */
export const closedWord = ({ sessionState }: Partial<PartyInfo>) => over[Number(sessionState)]?.label ?? ''

/** What the foot of the party page offers: for the party as a whole, or for the one session that was opened. */
export const joinButtons = (party: Partial<PartyInfo>, dataKey: 'partyId' | 'sessionId', isHost = false): JoinButton[] => {
  const { multiSession, sessionState, price } = party
  const joined = Number(party.joinSessionNum) || 0
  const closed = over[Number(sessionState)]

  if (dataKey === 'sessionId') {
    if (!isOpen(party)) return closed ? [{ ...closed, isClosed: true }] : []
    return [{ label: isOn(party.join) ? '已报名' : '立即报名', action: 'join' }]
  }
  // The record has not come yet.
  if (multiSession === undefined) return []
  if (isOn(multiSession) && joined) {
    // Hosts belong to each of their sessions: there is nothing more to choose.
    if (isHost) return [{ label: '已报场次', action: 'list' }]
    return [
      { label: '已报场次', action: 'list', count: joined },
      { label: '报名更多场次', action: 'calendar' },
    ]
  }
  if (!isOpen(party)) return closed ? [closed] : []
  if (isOn(multiSession)) return [{ label: '立即报名', action: 'calendar' }]
  if (joined) return [{ label: '已报名', action: 'join' }]
  if (hasKinds(party)) return [{ label: '立即报名', action: 'join' }]
  return [{ label: '立即报名', price: money(price).gt(0) ? `￥${price}` : '免费', action: 'join' }]
}
