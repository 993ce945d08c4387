/*
 * Turns a session's place and times into the short texts that tickets and sales show.
 */
import { timediff, transitionTimestamp } from '@/common/filters'
import { readTime, type Time } from '@/common/utils/calendar'
import type { AddressType, Resource } from '@contracts/common'
import { placeMark } from '../mine/look'

/** What tickets and sales tell of a session. */
export interface TicketSession {
  subject: string
  resourceList?: Resource[]
  addressType: AddressType
  address: string
  startTime: Time
}

export const dayText = (row: TicketSession) => placeMark(row) + readTime(row.startTime).format('MM月DD日')

export const startText = (row: TicketSession) =>
  row.addressType ? placeMark(row) + timediff(row.startTime) : `${timediff(row.startTime)} 开始`

/**
 * flatMap drops a missing time together with its separator, so a session without an end shows its
 * start alone.
 */
export const spanText = ({ startTime, endTime }: { startTime: Time; endTime?: Time }) =>
  [startTime, endTime].flatMap((time) => (time ? transitionTimestamp(time, 'MM-DD HH:MM') : [])).join(' ~ ')
