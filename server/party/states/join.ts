/*
 * Registers named starting situations for joining a party, each with a callback that builds it and
 * returns the ids and people involved. The callbacks start from scene, which makes a host, a party
 * and a guest, and vary it through price, approval, form, seats or the guest's means. Where
 * somebody must already hold a place, signUp runs after scene, since it needs the session ids that
 * scene returns.
 */
import type { Family } from '../../core'
import { meet } from '../../meet'
import type { NewParty } from '../party'
import { comer, evening, HOUR, paid, scene, signUp } from './scene'

/** Signing up for a session, named after what happens to the guest. */
export const joinStates: Family = (core) => {
  const { now, state } = core

  state('join-free', () => scene(core))
  state('join-paid', () => scene(core, { sessions: paid(core) }))
  state('join-audit', () => scene(core, { sessions: paid(core), party: { enableCheck: '1' } }))
  // Shared by the three form states. Going by `required`, the first question may be skipped and
  // the second may not, so the earlier applicant in join-form-audit answers just the second.
  const withForm: Partial<NewParty> = {
    formState: 1,
    formItem: [
      { name: '饮食禁忌', tips: '如有过敏或忌口请说明', type: 'platform', required: '0' },
      { name: '想聊什么', tips: '一句话就好', type: 'custom', required: '1' },
    ],
  }
  state('join-form', () => scene(core, { party: withForm }))
  state('join-form-paid', () => scene(core, { party: withForm, sessions: paid(core) }))
  /** One has asked to come already. */
  state('join-form-audit', () => {
    const found = scene(core, { party: { ...withForm, enableCheck: '1' }, sessions: paid(core) })
    const other = meet(core, { nickname: '客人小吴', phone: '13900000003', money: 200 })
    const form = { realName: '吴越', phone: '13900000003', formItem: JSON.stringify([{ name: '想聊什么', value: '天气' }]) }
    signUp(core, other.userId, { sessionId: found.sessionId, form })
    return { ...found, other }
  })
  state('no-phone', () => scene(core, { sessions: paid(core), guest: { phone: '' } }))
  state('no-pay-password', () => scene(core, { sessions: paid(core), guest: { hasPassword: false } }))
  // The session costs 5000, which is 50 yuan, so the guest is one yuan short.
  state('low-balance', () => scene(core, { sessions: paid(core), guest: { money: 49 } }))

  state('sold-out', () => {
    const found = scene(core, { sessions: paid(core), party: { canPlayer: 1 } })
    signUp(core, comer(core), { sessionId: found.sessionId })
    return found
  })
  /** The guest holds a paid ticket and a free one, both for days to come. */
  state('holds-tickets', () => {
    const sessions = [5000, 0].map((price, day) => ({ ...evening(core, day + 3), price }))
    const found = scene(core, { sessions })
    for (const sessionId of found.sessionIds) signUp(core, found.guest.userId, { sessionId })
    return found
  })
  state('already-joined', () => {
    const found = scene(core, { sessions: paid(core) })
    signUp(core, found.guest.userId, { sessionId: found.sessionId })
    return found
  })
  /** The guest has paid and waits for the host's word. */
  state('applied', () => {
    const found = scene(core, { sessions: paid(core), party: { enableCheck: '1' } })
    signUp(core, found.guest.userId, { sessionId: found.sessionId })
    return found
  })
  state('last-seat', () => ({
    ...scene(core, { sessions: paid(core), party: { canPlayer: 1 } }),
    other: meet(core, { nickname: '客人小吴', phone: '13900000003', money: 200 }),
  }))

  // `start` counts hours from now and a session lasts two. So 'started' has one hour left to run,
  // 'ended' finished one hour ago, and 'cancelled' would have begun in 24 hours.
  for (const [name, start, cancelled] of [['started', -1, 0], ['ended', -3, 0], ['cancelled', 24, -2]] as const) {
    state(name, () => {
      const startTime = now() + start * HOUR
      return scene(core, { sessions: [{ startTime, endTime: startTime + 2 * HOUR, price: 5000, cancelled }] })
    })
  }

  /** A dinner that the guest has been to. */
  state('attended', () => {
    const found = scene(core)
    signUp(core, found.guest.userId, { sessionId: found.sessionId })
    // The sign-up comes first, while the session is still ahead; then its times move back to three
    // hours ago and one hour ago.
    const endTime = now() - HOUR
    core.db.run('update partySession set startTime = ?, endTime = ?', endTime - 2 * HOUR, endTime)
    return found
  })

  /** Four evenings: free; 50 yuan; full; already the guest's. */
  state('multi-session', () => {
    const prices = [0, 5000, 0, 0]
    const found = scene(core, {
      party: { canPlayer: 2 },
      sessions: prices.map((price, day) => ({ ...evening(core, day + 1), price })),
    })
    // Relies on sessionIds keeping the order of `prices`. Two newcomers use up canPlayer 2 on the
    // third evening, while the guest takes one of the two seats on the fourth.
    const [, , full, own] = found.sessionIds
    for (const userId of [comer(core), comer(core)]) signUp(core, userId, { sessionId: full })
    signUp(core, found.guest.userId, { sessionId: own })
    return found
  })
}
