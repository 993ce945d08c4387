/*
 * Follows a host's rebates from the offer that a viewer sees to the money in the promoter's
 * wallet, then checks who may keep and change promoter teams. Both go through the server's routes,
 * with a core from serve() for each test. For a rebate the order counts: publish sets the rates,
 * join records a sale under somebody's invite code, and only a tick after the session's end pays
 * out. The database and the clock are touched directly to change what was promised and to let the
 * session pass.
 */
import { describe, expect, it } from 'vitest'
import { approve } from '../identity/pay-password'
import type { Core } from '../core'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { findUser } from '../user/user'

const DAY = 86_400_000
/**
 * The Swedish locale writes a date as YYYY-MM-DD, which is the form that the day part of startTime
 * and endTime needs.
 */
const day = (ahead: number) => new Date(Date.now() + ahead * DAY).toLocaleDateString('sv')

/** The host and 7 are Zorvi members; 5 is neither that nor, unless named, a promoter. */
const person = (number: number) => people[number - 1]!.userId
const [host, named, zorvi, stranger, guest] = [2, 3, 7, 5, 9].map(person) as [string, string, string, string, string]

const promote = {
  communityMember: 0, communityMemberRate: '', zorviMember: 1, zorviMemberRate: 0.05, promoteMember: 1, promoteMemberRate: 0.15,
  promoters: named,
}

/**
 * The party has no ticket kinds, so its single session sells at `price` itself.
 */
const publish = async (core: Core, price: string) => {
  const { data } = await as(core, host).post('/api/v3/party/create', {
    partyType: 'good', multiSession: '0', price, categoryId: '2', subject: '一锅热汤', resourceList: [{ type: 'image', url: '/local/art/food/1.jpg' }],
    startTime: `${day(1)} 19:00:00`, endTime: `${day(1)} 21:00:00`, addressType: 'offline', address: '龙井路', promote,
  })
  return (data as { partyId: string }).partyId
}

/** What the party has brought somebody, in cents. */
const earned = async (core: Core, userId: string) => {
  const { data } = await as(core).get(`/local/wallet/${userId}`)
  // Purchases are left out by their comment, so what remains is income less rebates. Amounts
  // arrive as text in yuan; rounding each to whole cents keeps floating point out of the sum.
  return (data as { flows: { amount: string; comment: string }[] }).flows
    .filter(({ comment }) => comment.endsWith('一锅热汤') && !comment.startsWith('购票'))
    .reduce((sum, { amount }) => sum + Math.round(Number(amount) * 100), 0)
}

const join = async (core: Core, partyId: string, userId: string, promoter: string) => {
  const { data: sessionId } = await as(core).get(`/api/home-page/party/session-id/${partyId}`)
  // The approval comes just before the purchase that needs it, for the same user.
  core.transaction(() => approve(core, userId))
  const inviteCode = findUser(core.db, promoter)?.inviteCode
  expect(await as(core, userId).post('/api/session/join', { sessionId, form: {}, inviteCode })).toMatchObject({ code: 200 })
}

describe('a rebate', () => {
  it('is what fits the viewer best; strangers see the highest', async () => {
    const { core } = serve()
    const partyId = await publish(core, '10')
    const offered = await Promise.all(['', host, named, zorvi, stranger].map(async (viewer) =>
      (await as(core, viewer).get(`/api/home-page/party/promote-rebate/${partyId}`)).data))
    // Without a viewer the answer is the party's stored rebate, here 0.15 as the highest of 0.05
    // and 0.15. The host gets 0 from their own party, the named promoter 0.15, the Zorvi member
    // 0.05, and the last belongs to no group that counts.
    expect(offered).toEqual([0.15, 0, 0.15, 0.05, 0])
  })

  it('goes from the host to whoever brought the guest, once and to the cent', async () => {
    const { core } = serve()
    const partyId = await publish(core, '9.99')
    // Bought for themselves, brought by the host, or by somebody to whom nothing was promised: nothing is due.
    for (const [buyer, promoter] of [[guest, named], [person(10), named], [person(11), zorvi], [named, named], [person(13), host], [person(14), stranger]]) {
      await join(core, partyId, buyer!, promoter!)
    }
    // What was promised for these sales stands, whoever the host pays from now on.
    core.db.run('update partyPlan set promote = ? where partyId = ?', JSON.stringify({ ...promote, promoteMember: 0, zorviMember: 0 }), partyId)
    core.db.run('update user set zorviMember = 0 where userId = ?', zorvi)
    // The session ends tomorrow at 21:00, so three days on it is over. The second tick must find
    // nothing left to pay.
    core.setClock(Date.now() + 3 * DAY)
    core.tick()
    core.tick()
    const found = await Promise.all([host, named, zorvi, stranger].map((userId) => earned(core, userId)))
    // Six tickets at 999 cents make 5994. The named promoter brought two others: 1998 × 0.15 =
    // 299.7, so 300. The Zorvi member brought one: 999 × 0.05 = 49.95, so 50. These two sums are
    // all that payRebates takes from the host.
    expect(found).toEqual([5994 - 300 - 300 - 50, 300, 50, 0])

    const flows = async (viewer: string) => (await as(core, viewer).post('/api/asset/rebate-flow-list', { userId: named })).data
    // Two sales make one flow, because payRebates adds up what a person is due before it moves
    // money.
    expect(await flows(host)).toMatchObject({ total: 1, list: [{ amount: '3.00', comment: '推广返佣-一锅热汤' }] })
    expect(await flows(stranger)).toMatchObject({ total: 0 })
  })
})

describe('promoter teams', () => {
  it('belong to their owner, each under a name of its own', async () => {
    const { core } = serve()
    const own = as(core, host)
    // The repeated promoter and the unknown 404 are there to be dropped: the team below has just
    // two members.
    const team = { name: 'A&B', promoteMemberRate: 0.12, promoters: `${named},${zorvi},${named},404` }
    const create = (change: object) => own.post('/api/user/promote-team/create', { ...team, ...change })
    expect(await create({ promoters: '404' })).toMatchObject({ msg: '请先添加推广员' })
    expect(await create({ promoteMemberRate: 0 })).toMatchObject({ msg: '请输入推广分佣比例' })
    // Just above the 0.8 that rateIn allows; 0 passes rateIn and is refused with a message of its
    // own.
    expect(await create({ promoteMemberRate: 0.81 })).toMatchObject({ msg: '返佣比例不正确' })
    expect(await create({})).toMatchObject({ code: 200 })
    expect(await create({})).toMatchObject({ msg: '命名重复,请重新命名' })
    expect((await own.post('/api/user/promote-team/name-exists', { name: 'A&B' })).data).toBe(1)

    const { data } = await own.post('/api/user/promote-team/list', { pageNum: 1, pageSize: 10 })
    const [{ teamId }] = (data as { list: [{ teamId: string }] }).list
    const members = `/api/user/promote-team/team-member/${teamId}`
    expect((await own.get(members)).data).toEqual([named, zorvi])
    const other = as(core, stranger)
    // Somebody else's team is answered as if it didn't exist, for reading as for changing.
    for (const answer of [
      await other.get(members),
      await other.post('/api/user/promote-team/update', { ...team, teamId }),
      await other.post('/api/user/promote-team/delete', { id: teamId }),
    ]) expect(answer).toMatchObject({ msg: '团队不存在' })

    expect(await own.post('/api/user/promote-team/update', { ...team, teamId, promoters: '' })).toMatchObject({ msg: '请先添加推广员' })
    // The name stays the same here, so a team must not count as a duplicate of itself.
    expect(await own.post('/api/user/promote-team/update', { ...team, teamId, promoters: zorvi })).toMatchObject({ code: 200 })
    expect((await own.get(members)).data).toEqual([zorvi])
  })
})
