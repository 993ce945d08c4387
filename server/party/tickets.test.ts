/*
 * Exercises ticket check-in, refunds and a host's sales figures through the API, with direct
 * database access only for setup and for what no route tells. start builds a new scene for each
 * test: one transaction creates the parties and sign-ups, then clients for host and guest are
 * returned with helpers bound to them. Tests move the core's clock to carry sessions past their
 * end, so the order of clock changes and requests matters.
 */
import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { balance } from '../wallet/assets'
import { yuan } from '../values'
import { comer, evening, HOUR, scene, signUp } from './states/scene'
import { createParty } from './party'

/** Two evenings of one host at 49.99 yuan; the guest has a ticket for the first, another came before. */
const start = ({ price = 4999 } = {}) => {
  const { core } = serve('empty')
  const found = core.transaction(() => {
    const met = scene(core, { sessions: [1, 2].map((days) => ({ ...evening(core, days), price })) })
    signUp(core, comer(core), met)
    signUp(core, met.guest.userId, met)
    const other = createParty(core, { userId: comer(core), subject: '别人的局' }, [evening(core)])
    return { ...met, foreignSession: other.sessionIds[0] }
  })
  const [host, guest] = [as(core, found.host.userId), as(core, found.guest.userId)]
  // Unwraps the rows of a paged answer; it asks as the host unless another client is given, as
  // mine does for the guest.
  const list = async <Row>(path: string, body: object, who = host) => ((await who.post(path, body)).data as { list: Row[] }).list
  const mine = (state = '') => list<{ ticketId: string; state: string; price: string }>('/api/user/buy-ticket/list', { state }, guest)
  // Sends no attempt, so a second call counts as a new check and not as a repeat of the first.
  const check = async (ticketId: string, sessionId = found.sessionId, who = host) =>
    who.post('/api/user/sell-ticket/check', { sessionId, ticketId })
  return { ...found, core, host, guest, list, mine, check, hostId: found.host.userId, guestId: found.guest.userId }
}

it('lets a ticket in once, and tells how it stood before', async () => {
  const { core, check, mine, guest, sessionIds, sessionId, foreignSession, guestId } = start()
  const [{ ticketId }] = await mine('0')
  // The ticket is for the first session, so at the second the answer is -1. Nothing is written,
  // and the ticket is still unused for the checks below.
  expect(await check(ticketId, sessionIds[1])).toMatchObject({ data: { state: '-1', userId: guestId } })
  expect(await check(ticketId, foreignSession)).toMatchObject({ msg: '仅局主可查看', data: null })
  expect(await check(ticketId, sessionId, guest)).toMatchObject({ msg: '仅局主可查看', data: null })
  expect(await check('17')).toMatchObject({ msg: '该票券不存在!' })
  // Two doors scan the same ticket at once. Promise.all keeps the answers in the order of the
  // requests: the first finds 0 and uses the ticket up, the second finds 1.
  const answers = await Promise.all([check(ticketId), check(ticketId)])
  expect(answers.map(({ data }) => data)).toMatchObject([{ state: '0', price: '49.99' }, { state: '1' }])
  // The guest's own way in works on the same ticket, so it too finds it used.
  expect(await guest.post('/api/user/buy-ticket/check', { id: sessionId })).toMatchObject({ data: { state: '1' } })
  expect(await guest.post('/api/user/buy-ticket/refund', { id: ticketId })).toMatchObject({ msg: '已验票' })
  expect(await mine('1')).toHaveLength(1)
  // The session is over by now, but only a ticket in state 0 turns into -2; one that was checked
  // in stays 1.
  core.setClock(core.now() + 72 * HOUR)
  expect([(await mine('1')).length, (await mine('-2')).length]).toEqual([1, 0])
})

it('answers a check whose answer was lost as before, and nobody else', async () => {
  const { host, guest, mine, sessionId } = start()
  const [{ ticketId }] = await mine()
  const check = (attempt: string) => host.post('/api/user/sell-ticket/check', { sessionId, ticketId, attempt })
  // The first call stores 'first' with the ticket. The second finds state 1 with the same attempt
  // and answers 0 again, as if it were the first.
  for (const state of ['0', '0']) expect(await check('first')).toMatchObject({ data: { state } })
  // Another attempt, or none, doesn't match the stored one and learns that the ticket is used.
  for (const attempt of ['second', '']) expect(await check(attempt)).toMatchObject({ data: { state: '1' } })
  expect(await guest.post('/api/user/buy-ticket/check', { id: sessionId, attempt: 'own' })).toMatchObject({ data: { state: '1' } })
})

it("hides another host's tickets", async () => {
  const { core, check, mine, foreignSession } = start()
  const [{ ticketId }] = await mine()
  // The host of the foreign session is known only by the subject that start gave the party.
  const other = as(core, core.db.one<{ userId: string }>("select userId from party where subject = '别人的局'")!.userId)
  // This host may check at that session, so the refusal comes from the ticket. It reads the same
  // as for an id that doesn't exist.
  expect(await check(ticketId, foreignSession, other)).toMatchObject({ msg: '该票券不存在!', data: null })
  expect(await other.get(`/api/user/buy-ticket/detail/${ticketId}`)).toMatchObject({ msg: '票券不存在' })
})

it('lets guests in by the code of their session until its end', async () => {
  const { core, guest, sessionId, sessionIds, mine } = start()
  const checkIn = (id = sessionId) => guest.post('/api/user/buy-ticket/check', { id })
  // The guest signed up for the first session only.
  expect(await checkIn(sessionIds[1])).toMatchObject({ msg: '您没有该场次的票券' })
  const now = core.now()
  core.setClock(now + 72 * HOUR)
  // The ticket stands at -2 here, but checkIn raises anything lower to -1 in its answer; the
  // guest's list below still tells -2.
  expect(await checkIn()).toMatchObject({ data: { state: '-1' } })
  expect(await mine('-2')).toHaveLength(1)
  // Expiry is worked out from the clock and never stored, so with the clock set back the same
  // ticket lets its holder in.
  core.setClock(now)
  expect(await checkIn()).toMatchObject({ data: { state: '0' } })
})

it('forgets the wish to leave of whoever has come', async () => {
  const { core, guest, check, mine } = start({ price: 0 })
  // The guest signed up after the other comer, so the highest joinId is theirs.
  const joinId = core.db.one<{ joinId: string }>('select joinId from signUp order by joinId desc')!.joinId
  expect((await guest.post('/api/session/quit', { joinId, reasonId: '1', reason: '' })).code).toBe(200)
  await check((await mine())[0].ticketId)
  // Checking in closes the open application through closeApplications; without that the host would
  // still be asked about somebody who is already there.
  expect(core.db.one('select state from application')).toEqual({ state: -2 })
})

it('shows the host the same figures on every page and in the wallet', async () => {
  const { core, host, guest, hostId, list, mine, sessionId, sessionIds } = start()
  const info = async () => (await host.get(`/api/user/sell-ticket/session-info/${sessionId}`)).data
  const profit = async () => (await host.get('/api/user/sell-ticket/profit')).data
  const buyers = async (state: string) => (await list('/api/user/sell-ticket/list', { sessionId, state })).length
  const sessions = (state: number) => list('/api/user/sell-ticket/session-list', { state })

  // Two sign-ups at 49.99 make 99.98.
  expect(await info()).toMatchObject({ totalNum: 0, remainNum: 0, refundNum: 0, amount: '99.98', state: '0', price: '49.99' })
  expect(await profit()).toEqual({ settled: '0.00', unsettled: '99.98' })
  core.db.run('update party set canPlayer = 5')
  // Start and end move by the same day, so the sessions keep their length.
  core.db.run('update partySession set startTime = startTime + ?, endTime = endTime + ?', 24 * HOUR, 24 * HOUR)
  expect(await guest.post('/api/user/buy-ticket/refund', { id: (await mine())[0].ticketId })).toMatchObject({ code: 200 })
  // One of two buyers has left: 5 places less 1 taken leave 4, and the amount falls from 99.98 to
  // 49.99.
  expect(await info()).toMatchObject({ totalNum: 5, remainNum: 4, refundNum: 1, amount: '49.99' })
  // Nobody has been checked in here, so '1' in this list means a sale that still holds, unlike
  // state 1 of a ticket.
  expect([await buyers(''), await buyers('1'), await buyers('-1')]).toEqual([2, 1, 1])
  expect(await list('/api/user/sell-ticket/check-list', { sessionId })).toMatchObject([{ state: '0' }])
  expect(await list('/api/user/sell-ticket/unsettle-list', {})).toMatchObject([{ sessionId, amount: '49.99', fee: '2.50' }])
  expect(await sessions(0)).toMatchObject(sessionIds.map((id) => ({ sessionId: id })))

  core.setClock(core.now() + 100 * HOUR)
  core.tick()
  // 49.99 less the fee of 2.50 leaves 47.49, which the profit and the wallet below must show too.
  expect(await list('/api/user/sell-ticket/settle-list', {})).toMatchObject([{ sessionId, amount: '47.49', fee: '2.50' }])
  expect(await profit()).toEqual({ settled: '47.49', unsettled: '0.00' })
  expect(yuan(balance(core.db, hostId))).toBe('47.49')
  expect([(await sessions(0)).length, (await sessions(2)).length]).toEqual([0, 2])
  expect(await info()).toMatchObject({ state: '-1' })
  for (const path of ['list', 'check-list']) {
    // The guest isn't the host of this session; without a session the same request is answered,
    // with no rows.
    expect(await guest.post(`/api/user/sell-ticket/${path}`, { sessionId })).toMatchObject({ code: 403 })
    expect(await guest.post(`/api/user/sell-ticket/${path}`, { sessionId: '' })).toMatchObject({ data: { total: 0 } })
  }
})
