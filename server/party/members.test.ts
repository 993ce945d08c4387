/*
 * Runs the host's decisions about applicants and members through the HTTP routes of an in-memory
 * server and checks money, reminders and the stored state afterwards. Each test calls start, which
 * builds a party with one session at 4999 cents and signs up two people, so both have paid before
 * the test begins. What start returns are readers that ask the server anew on each call, so a test
 * can compare the state before and after a decision. Time moves only by core.setClock, and
 * core.tick lets the due work run.
 */
import { expect, it } from 'vitest'
import { meet } from '../meet'
import { as, serve } from '../testing'
import { balance } from '../wallet/assets'
import type { NewParty } from './party'
import { evening, HOUR, scene, signUp } from './states/scene'

/**
 * The answers travel as one JSON string inside the form, next to the name and phone, and must come
 * back unchanged.
 */
const form = { realName: '周周', phone: '13900000002', formItem: JSON.stringify([{ name: '忌口', value: '无' }]) }

/** Two people have asked to come to an evening for 49.99 yuan. */
const start = (party: Partial<NewParty> = { enableCheck: '1' }) => {
  // A party passed in replaces the whole default, so start({}) leaves out enableCheck and both
  // people become members at once instead of applicants.
  const { core } = serve('empty')
  const found = core.transaction(() => {
    const met = scene(core, { party: { formState: 1, ...party }, sessions: [{ ...evening(core, 2), price: 4999 }] })
    const other = meet(core, { nickname: '客人小吴', phone: '13900000003', money: 200 })
    for (const { userId } of [met.guest, other]) signUp(core, userId, { sessionId: met.sessionId, form })
    return { sessionId: met.sessionId, host: met.host.userId, guest: met.guest.userId, other: other.userId }
  })
  const { host, guest, other, sessionId } = found
  // In cents, the guest first and the other second: each begins with 20000, and 20000 - 4999
  // leaves 15001 while the price is paid.
  const money = () => [guest, other].map((userId) => balance(core.db, userId))
  const reminders = async (userId: string) =>
    ((await as(core, userId).post('/api/info/remind-list')).data as { list: { action: string }[] }).list.map(({ action }) => action)
  const applications = async () =>
    ((await as(core, host).post('/api/party/check/list-single-party', { sessionId })).data as
      { list: { recordId: string; userId: string; state: string }[] }).list
  return { ...found, core, money, reminders, applications }
}

it('lets the host read each application and decide it once', async () => {
  const { core, host, guest, other, money, reminders, applications, sessionId } = start()
  // The newest application comes first, so the other, who signed up last, stands before the guest.
  const rows = await applications()
  expect(rows).toMatchObject([
    { userId: other, state: '0', checkType: 'party-enroll', online: 1, fansNum: 0, favorableRate: '' },
    { userId: guest, state: '0' },
  ])
  // Follows the order of the rows: the application to refuse is the other's, the one to accept is
  // the guest's.
  const [refused, accepted] = rows.map(({ recordId }) => recordId)
  const read = (who: string) => as(core, who).get(`/api/party/check/form-data/${accepted}`)
  // The applicant may read their own form as well as the host; another applicant to the same
  // session may not.
  for (const who of [host, guest]) expect((await read(who)).data).toMatchObject({ userId: guest, ...form })
  expect(await read(other)).toMatchObject({ code: 403, msg: '仅局主可查看' })
  expect(await as(core, guest).post('/api/party/check/list-single-party', { sessionId })).toMatchObject({ msg: '仅局主可操作' })
  expect(await as(core, guest).post('/api/party/check/ok', { id: accepted })).toMatchObject({ msg: '仅局主可审核' })

  const decide = (way: string, id?: string) => as(core, host).post(`/api/party/check/${way}`, { id })
  expect((await decide('ok', accepted)).code).toBe(200)
  // Sent together to show that the first decision on an application stands: the second one on the
  // refused application and the late refusal of the accepted one both change nothing.
  const twice = await Promise.all([decide('reject', refused), decide('ok', refused), decide('reject', accepted)])
  expect(twice.map(({ msg }) => msg)).toEqual(['success', '申请已处理', '申请已处理'])
  // The guest stays charged, and the refused one has the 4999 back exactly once.
  expect(money()).toEqual([15001, 20000])
  expect((await applications()).map(({ state }) => state)).toEqual(['-1', '1'])
  expect([await reminders(guest), await reminders(other)]).toEqual([['enroll-check-ok'], ['enroll-check-reject']])
})

it('takes no decision after the start, also before the clock has settled it', async () => {
  const { core, host, applications, money } = start()
  const [{ recordId }] = await applications()
  // The clock passes the start without a tick, so the stored applications still wait and the
  // expired state has to be worked out while reading.
  core.setClock(core.now() + 72 * HOUR)
  expect((await applications()).map(({ state }) => state)).toEqual(['-2', '-2'])
  expect(await as(core, host).post('/api/party/check/ok', { id: recordId })).toMatchObject({ msg: '申请已过期' })
  // Only now is the lapse carried out, and both get their money back.
  core.tick()
  expect(money()).toEqual([20000, 20000])
})

it('sends members away with all they paid, once, and only before the start', async () => {
  const { core, host, guest, other, money, reminders, sessionId } = start({})
  const remove = (who: string, userIds: string) => as(core, who).post('/api/session/remove', { sessionId, userIds })
  const { joinId } = core.db.one<{ joinId: string }>('select joinId from signUp where userId = ?', guest)!
  const read = (who: string) => as(core, who).get(`/api/session/member-form-info/${joinId}`)
  expect((await read(host)).data).toMatchObject({ userId: guest, realName: '周周' })
  expect((await read(other)).code).toBe(403)

  expect(await remove(other, guest)).toMatchObject({ msg: '仅局主可操作' })
  // The host has no sign-up and is passed over. The second request finds the guest already out,
  // yet succeeds without another refund or reminder.
  const answers = await Promise.all([remove(host, `${guest},${host}`), remove(host, guest)])
  expect(answers.map(({ msg }) => msg)).toEqual(['success', 'success'])
  expect(money()).toEqual([20000, 15001])
  expect(await reminders(guest)).toEqual(['member-remove'])
  // The chat group of a session carries the session's id, so being removed also ends the
  // membership there.
  expect(core.db.one('select 1 from chatMember where groupId = ? and userId = ?', sessionId, guest)).toBeUndefined()
  // Past the start a removal is refused, and the remaining member stays charged.
  core.setClock(core.now() + 72 * HOUR)
  expect(await remove(host, other)).toMatchObject({ msg: '仅可在局开始前请出成员' })
  expect(money()).toEqual([20000, 15001])
})

it('tells the same number of members wherever a party is shown: applicants are none yet', async () => {
  const { core, host, sessionId, applications } = start()
  const members = async () => {
    const me = as(core, host)
    const first = async (path: string) => ((await me.post(path, { pageNum: 1, pageSize: 1 })).data as { list: object[] }).list[0]
    const party = (await me.get(`/api/home-page/session/${sessionId}`)).data as object
    // Three routes report the number separately: the session page, the host's own list and the
    // list of parties to check. Reflect.get reads it from rows typed only as objects.
    return [party, await first('/api/user/party/list'), await first('/api/party/check/list-user')].map((row) => Reflect.get(row!, 'joinPlayer') as number)
  }
  expect(await members()).toEqual([0, 0, 0])
  // Accepting one of the two applicants moves the number from 0 to 1 in all three places; the one
  // still waiting isn't counted.
  await as(core, host).post('/api/party/check/ok', { id: (await applications())[0]!.recordId })
  expect(await members()).toEqual([1, 1, 1])
})
