/*
 * Tests signing up and group-buys through the HTTP routes, from the password check to the money in
 * the wallets. Each test starts an empty server, enters a named state that prepares people and a
 * party, and acts as one of them. What counts is mostly read back with `held`, which shows a
 * person's balance and sign-ups, so a refusal can be proved to have taken nothing. Time passes
 * only where a test moves the clock.
 */
import { describe, expect, it } from 'vitest'
import type { Core } from '../core'
import { as, serve } from '../testing'

interface Person {
  userId: string
}

/**
 * What entering a state hands back. The cast in `start` checks nothing, so a field that a state
 * doesn't provide is simply undefined; the group-buy tests, for one, rely on `groupId`.
 */
interface Found {
  partyId: string
  sessionId: string
  sessionIds: string[]
  host: Person
  guest: Person
  other: Person
  member: Person
  early: string
  normal: string
  free: string
  groupId: string
}

const form = { realName: '周周', phone: '13900000002', email: '', weixin: '', formItem: '[]' }
const HOUR = 3_600_000

/**
 * Each call has its own core, so balances and clocks of one test never reach another. Entering the
 * state runs in one transaction.
 */
const start = (state: string) => {
  const { core } = serve('empty')
  return { core, found: core.transaction(() => core.enter(state)) as Found }
}

/** What the app does before it pays. */
const approve = (core: Core, { userId }: Person) => as(core, userId).get('/api/pay-password/check-pay-password/123456')

/**
 * `body` is spread last and can replace the form or the invite code. Tests often pass the whole
 * `found`, of which the route needs the `sessionId`.
 */
const join = (core: Core, { userId }: Person, path: string, body: object) =>
  as(core, userId).post(path, { form, inviteCode: '', ...body })

const held = async (core: Core, { userId }: Person) => {
  const { data } = await as(core).get(`/local/person/${userId}`)
  const { balance, signUps } = data as { balance: string; signUps: { state: number; ticketNum: number; amount: string }[] }
  // Shortens each sign-up to state, tickets and amount, so [1, 1, '50.00'] is a confirmed one with
  // one ticket for 50.
  return { balance, signUps: signUps.map(({ state, ticketNum, amount }) => [state, ticketNum, amount]) }
}

describe('signing up', () => {
  // Everybody here starts with 200.00. With an audit the 50 is taken at once too, but the sign-up
  // stays at state 0 without a ticket until the host answers.
  it.each([
    ['join-free', { enableCheck: '0', ticketNum: 1, amount: '0' }, '200.00', [1, 1, '0.00']],
    ['join-paid', { enableCheck: '0', ticketNum: 1, amount: '50' }, '150.00', [1, 1, '50.00']],
    ['join-audit', { enableCheck: '1', ticketNum: 0, amount: '50' }, '150.00', [0, 0, '50.00']],
  ])('%s: takes a seat and its price', async (state, answer, balance, signUp) => {
    const { core, found } = start(state)
    await approve(core, found.guest)
    const { data } = await join(core, found.guest, '/api/session/join', found)
    expect(data).toMatchObject({ subject: '山脚下的晚饭', totalSession: 1, multiSession: '0', ...answer })
    expect(await held(core, found.guest)).toEqual({ balance, signUps: [signUp] })
  })

  it('charges only what was shown', async () => {
    const { core, found } = start('join-paid')
    await approve(core, found.guest)
    const { msg } = await join(core, found.guest, '/api/session/join', { ...found, price: '49.99' })
    expect([msg, await held(core, found.guest)]).toEqual(['价格已更新,请确认后重新报名', { balance: '200.00', signUps: [] }])
    // No second `approve` comes before this: a sign-up refused over its price leaves the password
    // check unspent.
    expect(await join(core, found.guest, '/api/session/join', { ...found, price: '50' })).toMatchObject({ code: 200 })
  })

  // These build the path and the body only once the state has been entered, because the ids don't
  // exist when the table of cases is written.
  const sessionJoin = (found: Found) => ['/api/session/join', found] as const
  const kindJoin = (kind: 'early' | 'normal') => (found: Found) => ['/api/v3/session/join', { typeId: found[kind] }] as const
  const group = (path: string) => (found: Found) => [`/api/party-group/${path}`, { typeId: found.early, groupId: found.groupId }] as const

  it.each([
    ['started', '局已开始', sessionJoin],
    ['ended', '局已结束', sessionJoin],
    ['cancelled', '局已取消', sessionJoin],
    ['sold-out', '该场次已满员', sessionJoin],
    ['already-joined', '您已参加该活动场次,请勿重复报名', sessionJoin],
    ['low-balance', '余额不足', sessionJoin],
    ['no-phone', '请先验证支付密码', sessionJoin],
    ['no-pay-password', '请先验证支付密码', sessionJoin],
    ['join-form', '请填写想聊什么', sessionJoin],
    ['ticket-kinds', '请先选择票种', sessionJoin],
    ['ticket-kinds', '该票种已售罄', kindJoin('early')],
    ['ticket-kinds', '该票种不支持拼团', group('create')],
    ['join-free', '场次不存在', () => ['/api/session/join', { sessionId: '1' }] as const],
    ['join-free', '票种不存在', () => ['/api/v3/session/join', { typeId: '1' }] as const],
    ['join-free', '拼团不存在', () => ['/api/party-group/join', { groupId: '1' }] as const],
  ])('%s: refuses with "%s" and takes nothing', async (state, words, request) => {
    const { core, found } = start(state)
    // Done in every case, so that a missing check is not what refuses. Only the two states without
    // a phone or a pay password still expect that refusal.
    await approve(core, found.guest)
    const before = await held(core, found.guest)
    const [path, body] = request(found)
    // Words that end in "不存在" stand for something not found and come with code 404; other refusals
    // come with 500.
    expect(await join(core, found.guest, path, body)).toMatchObject({ code: words.endsWith('不存在') ? 404 : 500, msg: words })
    expect(await held(core, found.guest)).toEqual(before)
  })

  it('gives the last seat to one of two, and charges only that one', async () => {
    const { core, found } = start('last-seat')
    // Both have passed the check and have the money, so the seat alone can decide between them.
    const both = [found.guest, found.other]
    for (const person of both) await approve(core, person)
    const answers = await Promise.all(both.map((person) => join(core, person, '/api/session/join', found)))
    // Sorted, because either of the two may win; the test fixes one success and one refusal, not
    // whose they are.
    expect(answers.map(({ code }) => code).sort()).toEqual([200, 500])
    const balances = await Promise.all(both.map(async (person) => (await held(core, person)).balance))
    expect(balances.sort()).toEqual(['150.00', '200.00'])
  })

  it('charges a double tap once, and each payment needs its own password check', async () => {
    const { core, found } = start('multi-session')
    await approve(core, found.guest)
    const send = (sessionId: string) => join(core, found.guest, '/api/session/join', { sessionId })
    // Both requests go out before either is answered, and the one password check above has to
    // serve them. Exactly one may succeed, so 200 less a single 50 leaves 150.
    const answers = await Promise.all([send(found.sessionIds[1]), send(found.sessionIds[1])])
    expect(answers.map(({ code }) => code).sort()).toEqual([200, 500])
    expect((await held(core, found.guest)).balance).toBe('150.00')
  })

  it('asks members of the community for their price, others for the normal one', async () => {
    const { core, found } = start('ticket-kinds')
    for (const person of [found.guest, found.member]) {
      await approve(core, person)
      await join(core, person, '/api/v3/session/join', { typeId: found.normal })
    }
    // The same ticket kind costs 60 here and 45 for the member: 200 - 60 = 140 and 200 - 45 = 155.
    expect((await held(core, found.guest)).balance).toBe('140.00')
    expect((await held(core, found.member)).balance).toBe('155.00')
  })

  it('pays the host after the end, less the fee, once', async () => {
    const { core, found } = start('join-paid')
    await approve(core, found.guest)
    await join(core, found.guest, '/api/session/join', found)
    // The guest has paid by now, but the host gets nothing before the session has ended.
    expect((await held(core, found.host)).balance).toBe('0.00')
    core.setClock(core.now() + 72 * HOUR)
    core.tick()
    // The second run must find nothing left to settle; a repeated payment would show as 95.00
    // below.
    core.tick()
    // The fee is 5 percent: 50 less 2.50.
    expect((await held(core, found.host)).balance).toBe('47.50')
    const { data } = await as(core, found.host.userId).post('/api/asset/flow-list', { assetType: 'cash' })
    expect(data).toMatchObject({ list: [{ amount: '47.50', comment: '售票收益-山脚下的晚饭' }] })
  })

  it('gives the money back to whom the host has not let in by the start', async () => {
    const { core, found } = start('join-audit')
    await approve(core, found.guest)
    await join(core, found.guest, '/api/session/join', found)
    // Three days carry the clock past the start while the application is still unanswered.
    core.setClock(core.now() + 72 * HOUR)
    core.tick()
    // The sign-up keeps its amount of 50.00 as a record although the money is back, and its state
    // has gone from 0 to -4.
    expect(await held(core, found.guest)).toEqual({ balance: '200.00', signUps: [[-4, 0, '50.00']] })
    expect((await held(core, found.host)).balance).toBe('0.00')
  })
})

describe('a group-buy', () => {
  const enter = (core: Core, person: Person, groupId: string) => join(core, person, '/api/party-group/join', { groupId })

  it('is complete with its second buyer, who both hold a ticket at the group price', async () => {
    const { core, found } = start('group-buy')
    // The opener has already paid 40 of 200, but state -10 and 0 tickets show that the sign-up
    // waits for a second buyer.
    expect(await held(core, found.member)).toEqual({ balance: '160.00', signUps: [[-10, 0, '40.00']] })
    await approve(core, found.guest)
    expect(await enter(core, found.guest, found.groupId)).toMatchObject({ code: 200 })
    // The opener's row must change as well, though only the guest has acted: from -10 without a
    // ticket to 1 with one.
    for (const person of [found.member, found.guest]) {
      expect(await held(core, person)).toEqual({ balance: '160.00', signUps: [[1, 1, '40.00']] })
    }
    const { data } = await as(core, found.guest.userId).get(`/api/party-group/info/${found.groupId}`)
    expect(data).toMatchObject({
      state: 1, memberSize: 2, price: '60', groupPrice: '40',
      memberList: [{ nickname: '老朋友小郑' }, { nickname: '客人小周' }],
    })
    // The host has made no password check, yet the answer is about the group, as its state is
    // tested before any payment.
    expect(await enter(core, found.host, found.groupId)).toMatchObject({ msg: '拼团已完成' })

    // It tells no more of the party than the party's own page.
    core.db.run("update party set privacy = 'community-can', communityId = '77'")
    // Without an id it reads as a visitor who isn't logged in. The visitor is refused, while the
    // guest, who holds a ticket by now, still gets the page.
    const read = (userId = '') => as(core, userId).get(`/api/party-group/info/${found.groupId}`)
    expect([(await read()).msg, (await read(found.guest.userId)).msg]).toEqual(['仅社群成员可见', 'success'])
  })

  it('gives its opener the money and the seat back when nobody comes', async () => {
    const { core, found } = start('group-buy')
    // One hour past the 24 that a group may wait. No `tick` is called, yet the next request
    // already finds the group lapsed.
    core.setClock(core.now() + 25 * HOUR)
    expect(await enter(core, found.guest, found.groupId)).toMatchObject({ msg: '拼团已失效' })
    expect(await held(core, found.member)).toEqual({ balance: '200.00', signUps: [[-4, 0, '40.00']] })
    const reminders = await as(core, found.member.userId).post('/api/info/remind-list')
    expect(reminders.data).toMatchObject({ total: 1, list: [{ content: '拼团未成功,票款已退回您的钱包' }] })
    const { data } = await as(core).get(`/api/v3/session/list-ticket-type/${found.sessionId}`)
    // None of the three ticket kinds counts a used ticket any more, so the opener's is on sale
    // again.
    expect((data as { useQuantity: number }[]).map(({ useQuantity }) => useQuantity)).toEqual([0, 0, 0])
  })

  it('ends with the money back and a word when the host cancels the session', async () => {
    const { core, found } = start('group-buy')
    const host = as(core, found.host.userId)
    // An opener who still waits is not counted as a player, which is why the host may cancel the
    // session right after.
    expect((await host.post('/api/user/party/list', {})).data).toMatchObject({ list: [{ joinPlayer: 0 }] })
    expect(await host.post('/api/session/cancel', { sessionId: found.sessionId })).toMatchObject({ code: 200 })
    // The sign-up ends at -4, just as when time runs out; the words sent are what tells the two
    // apart.
    expect(await held(core, found.member)).toEqual({ balance: '200.00', signUps: [[-4, 0, '40.00']] })
    const { data } = await as(core, found.member.userId).post('/api/info/remind-list', { pageNum: 1, pageSize: 10 })
    expect(data).toMatchObject({ list: [{ content: '取消或更改了您拼团的场次,票款已退回您的钱包' }] })
    expect(await enter(core, found.guest, found.groupId)).toMatchObject({ msg: '拼团已取消' })
  })

  it('was brought about by whoever brought its first buyer, unless the second names another', async () => {
    const { core, found } = start('group-buy')
    // No condition is needed, as the opener's sign-up is the only one so far.
    core.db.run("update signUp set inviteCode = 'FIRST'")
    await approve(core, found.guest)
    await enter(core, found.guest, found.groupId)
    // The guest sends an empty code through `join`, so the second row can only have got 'FIRST'
    // from the opener's.
    expect(core.db.all('select inviteCode from signUp')).toEqual([{ inviteCode: 'FIRST' }, { inviteCode: 'FIRST' }])
  })

  it('shows its opener that the session is theirs already, and once it is cancelled nobody', async () => {
    const { core, found } = start('group-buy')
    const opener = as(core, found.member.userId)
    const query = { partyId: found.partyId, pageNum: 1, pageSize: 10 }
    expect((await opener.post('/api/home-page/party/session-list', query)).data).toMatchObject({ list: [{ tips: 'group' }] })
    const host = as(core, found.host.userId)
    const joined = async () => ((await host.get(`/api/home-page/party/${found.partyId}`)).data as { joinSessionNum: number }).joinSessionNum
    // The waiting group-buy alone makes the session count as joined, and cancelling has to take
    // that back to 0.
    expect(await joined()).toBe(1)
    await host.post('/api/session/cancel', { sessionId: found.sessionId })
    expect(await joined()).toBe(0)
  })

  it('refuses its own opener, and stops when the opener cancels it', async () => {
    const { core, found } = start('group-buy')
    const opener = as(core, found.member.userId)
    // With the check passed, the refusals below cannot come from a missing password.
    await approve(core, found.member)
    expect(await enter(core, found.member, found.groupId)).toMatchObject({ msg: '不能参与自己发起的拼团' })
    // Buying a normal ticket for the same session is refused too, so the opener cannot hold two
    // seats while waiting.
    expect(await join(core, found.member, '/api/v3/session/join', { typeId: found.normal }))
      .toMatchObject({ msg: '您正在拼团中,请等待成团' })
    // The guest is not the opener and must not be able to end the group; the next request shows
    // that it was still waiting.
    expect(await as(core, found.guest.userId).post('/api/party-group/cancel', { id: found.groupId }))
      .toMatchObject({ msg: '拼团无法取消' })
    expect(await opener.post('/api/party-group/cancel', { id: found.groupId })).toMatchObject({ code: 200 })
    expect((await held(core, found.member)).balance).toBe('200.00')
    expect(await enter(core, found.guest, found.groupId)).toMatchObject({ msg: '拼团已取消' })
  })
})
