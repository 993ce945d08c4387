/*
 * Builds the common ground for the party states: a host with a party, a guest with money, and
 * helpers to add sessions, newcomers and sign-ups. Callers override the defaults by passing
 * partial objects, which are spread last and therefore win.
 */
import { approve } from '../../identity/pay-password'
import { meet, type Means } from '../../meet'
import { cover } from '../../art'
import type { Core } from '../../core'
import { buyTicket, joinSession } from '../join'
import { createParty, type NewParty, type NewSession } from '../party'

export const HOUR = 3_600_000
const DAY = 24 * HOUR

export const evening = (core: Core, days = 1): NewSession => {
  // Goes whole days ahead, then sets the clock to 19:00 local time. At 23:30 today, one day ahead
  // gives 19:00 tomorrow, 19.5 hours away.
  const start = new Date(core.now() + days * DAY).setHours(19, 0, 0, 0)
  return { startTime: start, endTime: start + 2 * HOUR }
}

/** Somebody signs up, by session or by ticket kind, and pays what it costs. */
export const signUp = (core: Core, userId: string, choice: ({ sessionId: string } | { typeId: string }) & { form?: object }) => {
  // Approval has to come before the purchase, because no password is typed in here. The presence
  // of `typeId` then decides between buying a ticket kind and joining a session.
  approve(core, userId)
  return 'typeId' in choice ? buyTicket(core, userId, choice) : joinSession(core, userId, choice)
}

export const comer = (core: Core) => meet(core, { nickname: '先到的人', money: 200 }).userId

interface Scene {
  party?: Partial<NewParty>
  sessions?: NewSession[]
  guest?: Partial<Means>
}

/** A host with a party tomorrow, and a guest who has 200 yuan. */
export const scene = (core: Core, { party, sessions = [evening(core)], guest }: Scene = {}) => {
  const host = meet(core, { nickname: '局主小林', phone: '13900000001' })
  const created = createParty(core, {
    userId: host.userId,
    subject: '山脚下的晚饭',
    categoryName: '美食',
    resourceList: [cover('food', 1)],
    address: '浙江省/杭州市/西湖区/龙井路',
    streetNumber: '龙井路 1号',
    latitude: 30.224,
    longitude: 120.116,
    brightPoints: '一锅热汤,八把椅子',
    describeHtml: '<p>做一顿饭,认识几个人。</p>',
    ...party,
  }, sessions)
  return {
    ...created,
    sessionId: created.sessionIds[0],
    host,
    guest: meet(core, { nickname: '客人小周', phone: '13900000002', money: 200, ...guest }),
  }
}

export const paid = (core: Core) => [{ ...evening(core), price: 5000 }]
