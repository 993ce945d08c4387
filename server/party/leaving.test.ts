/*
 * Checks how guests and hosts get out of a party session, and what that does to money, seats and
 * records. The tests set up one scene on an empty server, act through posted requests or by
 * calling decide and release, and then compare wallet balances, the stored state and the message
 * returned. Time moves only when a test sets the clock, and the timed work is run by calling tick,
 * so a test about lapsing or settlement has to do both. Several tests send two requests together
 * to show that only one of them takes effect.
 */
import { describe, expect, it } from 'vitest'
import type { NewParty } from './party'
import type { Core } from '../core'
import { as, serve } from '../testing'
import { balance } from '../wallet/assets'
import { decide } from './decide'
import { release, type SignUpRow } from './join'
import { standing } from './party'
import { evening, HOUR, scene, signUp } from './states/scene'

/** A guest who has signed up for an evening the day after tomorrow, from 200 yuan. */
const start = ({ price = 4999, party = {} as Partial<NewParty> } = {}) => {
  const { core } = serve('empty')
  const found = core.transaction(() => {
    const met = scene(core, { party, sessions: [{ ...evening(core, 2), price }] })
    return { ...met, joinId: signUp(core, met.guest.userId, met) }
  })
  // Undefined while the sign-up waits for the host, because the ticket row is created on
  // admission.
  const ticketId = core.db.one<{ ticketId: string }>('select ticketId from ticket where joinId = ?', found.joinId)?.ticketId
  // A function rather than a value, so that each call reads the row as it stands after the latest
  // step.
  const record = () => core.db.one<SignUpRow>('select * from signUp where joinId = ?', found.joinId)!
  return { ...found, core, ticketId, host: as(core, found.host.userId), guest: as(core, found.guest.userId), hostId: found.host.userId, guestId: found.guest.userId, record }
}
type Started = ReturnType<typeof start>

/**
 * Makes the sign-up wait for the host's decision instead of being admitted at once.
 */
const audited = { enableCheck: '1' } as const
/**
 * Takes the newest application, going by the highest recordId. A sign-up can have several, for
 * instance after a refused wish to quit is repeated.
 */
const recordIdOf = (core: Core, joinId: string) =>
  core.db.one<{ recordId: string }>('select recordId from application where joinId = ? order by recordId desc', joinId)!.recordId
/**
 * Takes the decision first and the scene second, so that answer(true) fits into the table below as
 * a way out. It calls decide directly and therefore opens the transaction itself.
 */
const answer = (isPassed: boolean) => ({ core, hostId, joinId }: Started) =>
  core.transaction(() => decide(core, hostId, recordIdOf(core, joinId), isPassed))

// All amounts are in cents. The guest begins with 20000 and pays 4999, which leaves 15001. If they
// stay, the host gets 4999 less a service fee of 250, so 4749. A returned ticket also costs 250,
// so the guest ends with 15001 + 4749 = 19750, and the host gets nothing from it.
describe('money after every way out', () => {
  // Settled, the host has 95 % of what a guest has paid who stays.
  it.each<[string, Parameters<typeof start>[0], (found: Started) => unknown, guest: number, host: number, state: number]>([
    ['stays', {}, () => {}, 15001, 4749, standing.JOINED],
    ['gives the ticket back, less the fee', {}, ({ guest, ticketId }) => guest.post('/api/user/buy-ticket/refund', { id: ticketId }), 19750, 0, standing.QUIT],
    ['takes an application back', { party: audited }, ({ guest, joinId }) => guest.post('/api/session/cancel-join', { id: joinId }), 20000, 0, standing.CANCELLED],
    ['is refused', { party: audited }, answer(false), 20000, 0, standing.REFUSED],
    ['is let in', { party: audited }, answer(true), 15001, 4749, standing.JOINED],
    ['gets no word until the start', { party: audited }, () => {}, 20000, 0, standing.LAPSED],
    ['is sent away', {}, ({ core, joinId, hostId }) => core.transaction(() => release(core, joinId, standing.REMOVED, { by: hostId })), 20000, 0, standing.REMOVED],
  ])('a guest who %s', async (_, scene, leave, guest, host, state) => {
    const found = start(scene)
    await leave(found)
    // Four days on, the session is over and the wait before settlement has passed, so one tick can
    // both lapse a pending sign-up and pay the host.
    found.core.setClock(found.core.now() + 96 * HOUR)
    // The further ticks must change nothing: a second payout or refund would show in the balances.
    for (let time = 0; time < 3; time++) found.core.tick()
    expect([balance(found.core.db, found.guestId), balance(found.core.db, found.hostId)]).toEqual([guest, host])
    expect(found.record().state).toBe(state)
  })

  it('is decided once when host and guest act in the same moment', async () => {
    const found = start({ party: audited })
    const { core, guest, joinId, guestId } = found
    // Two cancellations and a refusal compete for one pending sign-up. The refusal may lose and
    // throw, hence the empty catch; which side wins is left open, and only the first
    // cancellation's answer is kept.
    const [cancelled] = await Promise.all([
      guest.post('/api/session/cancel-join', { id: joinId }),
      guest.post('/api/session/cancel-join', { id: joinId }),
      Promise.resolve().then(() => answer(false)(found)).catch(() => {}),
    ])
    // The full price has come back exactly once, whoever won.
    expect(balance(core.db, guestId)).toBe(20000)
    expect([standing.CANCELLED, standing.REFUSED]).toContain(found.record().state)
    // The first cancellation must report success exactly when the row says that the guest
    // cancelled.
    expect(cancelled.code === 200).toBe(found.record().state === standing.CANCELLED)
    // The application is closed either way, so a later approval has to fail.
    expect(() => answer(true)(found)).toThrow(/申请已/)
  })

  it('is given back once for a ticket returned twice, and not in the last day nor after the door', async () => {
    const { core, guest, ticketId, guestId, host } = start()
    const refund = (who = guest) => who.post('/api/user/buy-ticket/refund', { id: ticketId })
    // The host does not own the sign-up and gets the same answer as for one that does not exist.
    expect(await refund(host)).toMatchObject({ msg: '报名记录不存在' })
    // Set directly in the table to stand for a ticket already checked at the door. There is one
    // ticket in this scene, so no condition is needed.
    core.db.run('update ticket set state = 1')
    expect(await refund()).toMatchObject({ msg: '已验票' })
    core.db.run('update ticket set state = 0')
    const now = core.now()
    // 23 hours before the start lies within the 24 hours in which a ticket can no longer be
    // returned.
    core.setClock(core.db.one<{ startTime: number }>('select startTime from partySession')!.startTime - 23 * HOUR)
    expect(await refund()).toMatchObject({ msg: '活动开始前24小时内不可退票' })
    // Back to the earlier time, or the two refunds below would be refused for being late.
    core.setClock(now)
    const answers = await Promise.all([refund(), refund()])
    // The second request finds the ticket already marked as returned, so it is told that instead
    // of paying again.
    expect(answers.map(({ msg }) => msg)).toEqual(['success', '您已退票,请勿重复操作'])
    expect(balance(core.db, guestId)).toBe(19750)
  })
})

describe('a free guest who wants to leave', () => {
  const quit = ({ guest, joinId }: Started) => guest.post('/api/session/quit', { joinId, reasonId: '1', reason: '要加班' })

  it('asks the host, stays until then, and asks once at a time', async () => {
    const found = start({ price: 0 })
    expect((await quit(found)).code).toBe(200)
    // The first application is still open, so a second one is not accepted.
    expect(await quit(found)).toMatchObject({ msg: '您已提交申请,请等待局主审核' })
    expect(found.record().state).toBe(standing.JOINED)
    answer(false)(found)
    expect(found.record().state).toBe(standing.JOINED)
    // A refused application no longer counts as open, so the guest may ask again.
    expect((await quit(found)).code).toBe(200)
    answer(true)(found)
    expect(found.record().state).toBe(standing.QUIT)
    const { list } = (await found.host.post('/api/info/remind-list', { pageNum: 1, pageSize: 10 })).data as { list: object[] }
    // Two reminders for the host, one for each accepted application; the repeated request in
    // between left none. Reason 1 is turned into its text and joined with the guest's own words.
    expect(list).toMatchObject(Array(2).fill({ content: expect.stringMatching(/^申请退出「.+」:时间有冲突,要加班$/) }))
  })

  it('comes along after all when nobody answers before the start', async () => {
    const found = start({ price: 0 })
    await quit(found)
    // Three days on, the session has started. The tick releases pending sign-ups only, so a joined
    // guest with an unanswered wish to quit keeps the seat, and the host can no longer approve it.
    found.core.setClock(found.core.now() + 72 * HOUR)
    found.core.tick()
    expect(found.record().state).toBe(standing.JOINED)
    expect(() => answer(true)(found)).toThrow('申请已过期')
  })

  it('returns a paid ticket instead', async () => {
    expect(await quit(start())).toMatchObject({ msg: '请在我的票券中申请退票' })
  })
})

describe('a host', () => {
  it('closes a session only while nobody has a seat, whoever is first', async () => {
    // The guest is still waiting for approval here, which shows that a pending sign-up also keeps
    // the host from closing the session.
    const { core, host, guest, sessionId, joinId } = start({ party: audited })
    const close = (who = host) => who.post('/api/session/cancel', { sessionId, reasonId: '', reason: '' })
    expect(await close(guest)).toMatchObject({ msg: '仅局主可操作' })
    expect(await close()).toMatchObject({ msg: '当前组局中已有成员报名,请先与成员协调退出' })
    await guest.post('/api/session/cancel-join', { id: joinId })
    // The closing is sent first and wins, so the new sign-up meets a cancelled session.
    const [closed, joined] = await Promise.all([close(), guest.post('/api/session/join', { sessionId, form: {} })])
    expect([closed.msg, joined.msg]).toEqual(['success', '局已取消'])
    // Passes if the session has no chat group at all, or if it has one in state -2.
    expect(core.db.one('select state from chatGroup where groupId = ?', sessionId) ?? { state: '-2' }).toEqual({ state: '-2' })
    const { data } = await guest.post('/api/user/party/list', { state: 3 })
    expect(data).toMatchObject({ list: [{ joinStateDesc: '取消报名', sessionStateDesc: '局主取消' }] })
  })

  it('ends a running session early, and is paid once, some minutes later', async () => {
    const { core, host, hostId, sessionId } = start()
    const confirm = () => host.post('/api/session/confirm', { id: sessionId })
    expect(await confirm()).toMatchObject({ msg: '局未开始' })
    core.setClock(core.db.one<{ startTime: number }>('select startTime from partySession')!.startTime + 60_000)
    // The first request ends the session, and the second already finds it ended.
    expect((await Promise.all([confirm(), confirm()])).map(({ msg }) => msg)).toEqual(['success', '局已结束'])
    core.tick()
    // Nothing yet, since settlement waits five minutes after the end. Six minutes later it is due,
    // and the second tick there must not pay again.
    expect(balance(core.db, hostId)).toBe(0)
    core.setClock(core.now() + 6 * 60_000)
    core.tick()
    core.tick()
    expect(balance(core.db, hostId)).toBe(4749)
  })

  it('closes what nobody has joined, hears what is left, and deletes only what is closed', async () => {
    const { core } = serve('empty')
    const { partyId, sessionIds, hostId, guestId } = core.transaction(() => {
      const found = scene(core, { sessions: [1, 2, 3].map((days) => ({ ...evening(core, days), price: 0 })) })
      // Only the middle one of the three sessions gets a guest.
      signUp(core, found.guest.userId, { sessionId: found.sessionIds[1] })
      return { ...found, hostId: found.host.userId, guestId: found.guest.userId }
    })
    const [host, guest] = [as(core, hostId), as(core, guestId)]
    const listed = async (type: string) =>
      ((await host.post('/api/v2/user/party/multi-list', { type })).data as { list: object[] }).list.length
    // The answer counts the sessions left open: two are closed, and the one with a guest remains.
    expect(await host.post('/api/v2/party/cancel', { id: partyId })).toMatchObject({ data: 1 })
    expect(await host.post('/api/v2/party/delete', { id: partyId })).toMatchObject({ msg: '请先关闭该组局' })
    // Gives up the seat directly in the table, so that the next call can close the last session
    // and answers 0.
    core.db.run('update signUp set state = -3')
    expect(await host.post('/api/v2/party/cancel', { id: partyId })).toMatchObject({ data: 0 })
    expect([await listed('start'), await listed('close')]).toEqual([0, 1])
    expect((await host.post('/api/session/delete', { id: sessionIds[0] })).code).toBe(200)
    expect((await host.post('/api/v2/party/delete', { id: partyId })).code).toBe(200)
    expect(await listed('close')).toBe(0)
    // The host's deletion hides the party from the host's lists only; the guest still has their
    // record.
    expect((await guest.post('/api/user/party/list', {})).data).toMatchObject({ total: 1 })
  })
})

it('shows a joined party on a guest\'s page only to whom they allow', async () => {
  const { core, guest, host, joinId, guestId } = start({ price: 0 })
  const seen = async (who: typeof guest) =>
    ((await who.post('/api/home-page/user-party', { userId: guestId })).data as { total: number }).total
  const found = []
  for (const privacy of ['public', 'fans-can', 'private']) {
    expect((await guest.post('/api/session/join-privacy', { joinId, privacy })).code).toBe(200)
    found.push([await seen(as(core)), await seen(host), await seen(guest)])
  }
  // One row for each privacy setting; the columns are a caller without a user id, the host and the
  // guest. The host does not follow the guest yet, so fans-can hides the party from them, while
  // the guest sees it each time.
  expect(found).toEqual([[1, 1, 1], [0, 0, 1], [0, 0, 1]])
  // The update is bound to the caller's own sign-ups, so the host's request matches no row.
  expect(await host.post('/api/session/join-privacy', { joinId, privacy: 'public' })).toMatchObject({ code: 404 })
  // The loop ended on private, so the setting is put back before the host becomes a follower.
  await guest.post('/api/session/join-privacy', { joinId, privacy: 'fans-can' })
  await host.post('/api/user/follow', { id: guestId })
  expect(await seen(host)).toBe(1)
})
