import type { AddressType, Flag, Id, Money, Place, Resource, State, Time } from './common'
import type { UserBrief } from './user'

interface TicketSession extends Pick<Place, 'address'> {
  subject: string
  resourceList: Resource[]
  multiSession: Flag
  sessionNum: number
  startTime: Time
}

/** State: 0 not yet used, 1 checked in, -1 refunded, -2 expired. */
export interface TicketInfo extends TicketSession, Place, UserBrief {
  ticketId: Id
  sessionId: Id
  joinId: Id
  addressType: AddressType
  endTime: Time
  price: Money
  state: State
}

/** Sent again with the same text, a check whose answer was lost is answered as it was. */
export interface CheckAttempt {
  attempt: string
}

/** The answer of a check. State: 0 valid, 1 used before, -1 invalid. */
export interface TicketCheckInfo extends TicketSession, UserBrief {
  endTime: Time
  price: Money
  state: State
}

export interface TicketCheckRow extends UserBrief {
  tag: string
  /** 1 when checked in. */
  state: State
}

export interface HostTicketProfit {
  settled: Money
  unsettled: Money
}

/** What a session brings its host. Settled, it is what has reached the wallet. */
export interface SettleRecordRow {
  sessionId: Id
  subject: string
  multiSession: Flag
  sessionNum: number
  amount: Money
  createTime: Time
  fee: Money
}

/** A session as its host sells it; `totalNum` 0 is without limit. */
export interface SoldSessionInfo extends TicketSession {
  sessionId: Id
  addressType: AddressType
  totalSession: number
  totalNum: number
  remainNum: number
}

/** State: -1 once it is over. */
export interface SoldSessionDetail extends SoldSessionInfo, Partial<Omit<Place, 'address'>> {
  endTime?: Time
  price?: Money
  state?: State
  refundNum: number
  amount: Money
}

export interface SoldTicketRow extends UserBrief {
  tag: string
  createTime: Time
  price: Money
  /** 1 bought, -1 refunded. */
  state: State
}
