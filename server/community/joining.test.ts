/*
 * Drives the endpoints for joining, review and dismissal as several callers and compares their
 * answers with ledger rows and reminders. Each test gets its core from serve through begin, which
 * pairs one community with an outsider and its owner and hands back helpers for both. Conditions
 * such as a review switch, a balance or a lapsed term are written straight into the tables before
 * the calls. Amounts go in as decimal text and are kept in cents, so '20.00' shows up as 2000.
 */
import { expect, it } from 'vitest'
import type { CommunityCheckRecord, CommunityInfo } from '@contracts/community'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { extend } from './membership'
import { communities } from './seed'

const named = (name: string) => communities.find((community) => community.name === name)!
const paid = communities[0]!
/**
 * The owner is added by hand, so it makes no difference whether memberIds lists them. Throws when
 * nobody is left outside.
 */
const newcomer = ({ memberIds, ownerId }: typeof paid) =>
  people.find(({ userId }) => ![...memberIds, ownerId].includes(userId))!.userId

/**
 * Has to run before a test touches any table, since it makes the core they belong to. look and
 * checks read as different people: the guest sees the community's page, while the list of
 * applications takes a manager.
 */
const begin = (community: typeof paid) => {
  const { core } = serve()
  const { communityId, ownerId } = community
  const userId = newcomer(community)
  const guest = as(core, userId)
  const look = async () => (await guest.get(`/api/home-page/community/info/${communityId}`)).data as CommunityInfo
  const join = async (fields = {}) => (await guest.post('/api/community/join', { communityId, ...fields })).msg
  const checks = async () => ((await as(core, ownerId).post('/api/community/check/list-new', { communityId })).data as { list: CommunityCheckRecord[] }).list
  return { core, communityId, userId, guest, owner: as(core, ownerId), look, join, checks }
}

it('holds what an applicant pays until a manager decides: then it is the owner\'s, or comes back with a word', async () => {
  const { core, communityId, userId, guest, owner, look, join, checks } = begin(paid)
  // With enableCheck on, a paid join becomes an application instead of a membership.
  core.db.run('update community set enableCheck = 1 where communityId = ?', communityId)
  core.db.run('insert or replace into asset values (?, ?, ?, 0)', userId, 'cash', 10_000)
  // The approval is renewed for each try, a minute ahead of the core's clock, because that clock
  // jumps by two weeks in between.
  const pay = async () => {
    core.db.run('insert or replace into payApproval values (?, ?)', userId, core.now() + 60_000)
    return join({ feeDuration: 'month', cashAmount: '20.00', tradeAmount: 0 })
  }
  /** What membership has cost so far; time also brings income of other kinds. */
  const spent = () => core.db.one<{ sum: number }>("select 0 - sum(amount) sum from flow where userId = ? and comment like '%加入社群%'", userId)!.sum
  const earned = () => core.db.all<{ amount: number }>("select amount from flow where userId = ? and comment like '社群收益-%'", paid.ownerId)
  const told = async () => {
    const { list } = (await guest.post('/api/info/remind-list', { pageNum: 1 })).data as { list: { targetId: string; content: string }[] }
    return list.find(({ targetId }) => targetId === communityId)?.content
  }

  expect(await pay()).toBe('success')
  expect(spent()).toBe(2000)
  expect(await look()).toMatchObject({ role: 'visitor', applyJoin: 1 })
  // Refused before any money moves, hence the unchanged 2000 below.
  expect(await pay()).toBe('您的入群申请正在审核中')
  expect(spent()).toBe(2000)

  const [{ recordId }] = (await checks()) as [CommunityCheckRecord]
  expect((await guest.post('/api/community/check/ok', { id: recordId })).msg).toBe('非管理权限!')
  await owner.post('/api/community/check/reject', { id: recordId })
  // The refund's comment holds 加入社群 as well, so it enters the same sum: 2000 paid less 2000
  // returned is 0.
  expect(spent()).toBe(0)
  expect(await told()).toMatch(/^未通过.*已退回/)
  expect((await owner.post('/api/community/check/ok', { id: recordId })).msg).toBe('申请已处理')
  expect(spent()).toBe(0)

  // A second try, which nobody answers for ten working days, and a third that passes.
  await pay()
  // Exactly the span after which an application lapses; the limit itself counts as reached, so no
  // extra millisecond is needed.
  core.setClock(core.now() + 14 * 86_400_000)
  await look()
  expect(spent()).toBe(0)
  expect(await told()).toMatch(/^未在10个工作日内处理.*已退回/)
  // Two records of this person exist by now. Closed ones come newest first, so find meets the
  // lapsed one before the refused one.
  expect((await checks()).find((check) => check.userId === userId)).toMatchObject({ state: -2 })
  await pay()
  expect(earned()).toEqual([])
  const open = (await checks()).find(({ state }) => Number(state) === 0)!
  await owner.post('/api/community/check/ok', { id: open.recordId })
  expect(await look()).toMatchObject({ role: 'member', applyJoin: 0, feeDuration: 'month', memberState: 0 })
  expect(spent()).toBe(2000)
  // Of the 2000 cents paid 1900 arrive with the owner, 5 percent less.
  expect(earned()).toEqual([{ amount: 1900 }])
  expect(await told()).toMatch(/^通过.*申请$/)
})

it('takes one application only, also when two of them are paid outside', async () => {
  const { core, communityId, userId, join, checks } = begin(paid)
  core.db.run('update community set enableCheck = 1 where communityId = ?', communityId)
  for (const tradeChannel of ['alipay', 'wxpay']) {
    expect(await join({ feeDuration: 'month', tradeAmount: '20.00', cashAmount: 0, tradeChannel })).toBe('success')
  }
  const orders = core.db.all<{ orderId: string }>('select orderId from payOrder where userId = ?', userId)
  expect(orders).toHaveLength(2)
  // Both orders could be opened because nothing was applied for until one was paid. The first
  // payment files the application; the second finds it waiting, is refused inside the sale and
  // ends as refunded.
  for (const { orderId } of orders) await as(core).post(`/local/cashier/${orderId}`, { outcome: 'paid' })
  expect(core.db.all('select state from payOrder where userId = ? order by state', userId)).toEqual([{ state: 'paid' }, { state: 'refunded' }])
  expect((await checks()).filter((check) => check.userId === userId)).toHaveLength(1)
})

it.each([
  ['month', '2027-01-31', ['2027-02-28', '2027-03-31', '2027-04-30', '2027-05-31']],
  ['quarter', '2027-11-30', ['2028-02-29', '2028-05-30']],
  ['year', '2028-02-29', ['2029-02-28', '2030-02-28', '2031-02-28', '2032-02-29']],
])('a membership paid by the %s from %s on ends on its own day, however often it is renewed', async (duration, start, ends) => {
  const { core, communityId, userId, guest, look } = begin(paid)
  core.db.insert('communityMember', { communityId, userId, role: 'member' })
  core.setClock(Date.parse(`${start}T10:00+08:00`))
  // The Swedish locale writes dates as 2027-02-28, the form used in the table above.
  const day = (time: unknown) => new Date(Number(time)).toLocaleDateString('sv')
  for (const end of ends) {
    // Read before extend, because afterwards the offer would promise the end of the term after
    // this one. From 31 January the months must give 28 February and then 31 March; counting on
    // from 28 February alone would give 28 March.
    const offers = (await guest.get(`/api/community/community-fee/${communityId}`)).data as CommunityInfo[]
    expect(day(offers.find(({ feeDuration }) => feeDuration === duration)!.expireTime)).toBe(end)
    extend(core, userId, communityId, duration)
    expect(day((await look()).expireTime)).toBe(end)
  }
  // A week moves the day.
  extend(core, userId, communityId, 'week')
  const later = new Date((await look()).expireTime)
  extend(core, userId, communityId, 'month')
  // 31 May and a week is 7 June, and the month after it ends on 7 July. The rows end late in a
  // month, so the week lands on the 6th or 7th, which every month has.
  expect(new Date((await look()).expireTime).getDate()).toBe(later.getDate())
})

it('asks its questions, and lets nobody in who must be invited', async () => {
  const pottery = begin(named('泥巴与釉'))
  const form = { realName: '小满', phone: '13800000003', formItem: '[{"name":"做过陶吗","value":" "}]' }
  expect(await pottery.join()).toBe('请填写您的姓名')
  expect(await pottery.join({ form })).toBe('请填写做过陶吗')
  expect(await pottery.join({ form: { ...form, formItem: '[{"name":"做过陶吗","value":"没有"}]' } })).toBe('success')
  expect(await begin(named('一页书房')).join()).toContain('必须通过管理员邀请')
})

it('brings somebody back muted who left muted, without their old term', async () => {
  const { core, communityId, userId, guest, owner, join } = begin(named('晨跑小分队'))
  await join()
  // The mute has to outlive this row, since leaving deletes it and joining writes a new one.
  core.db.run('update communityMember set forbiddenState = 1 where userId = ? and communityId = ?', userId, communityId)
  expect((await guest.post('/api/community/member/quit', { id: communityId })).msg).toBe('success')
  await join()
  expect((await guest.get(`/api/community/publish-auth/${communityId}`)).data).toBe(0)
  expect((await owner.post('/api/community/member/quit', { id: communityId })).msg).toBe('请先通过完成社群的转让')
  expect((await owner.post('/api/community/dismiss', { id: communityId })).msg).toBe('请先转让圈主身份')
})

it('leaves nothing to read, to decide or to pay when it is dismissed', async () => {
  const { core, communityId, userId, guest, owner, join } = begin(paid)
  const [former, ...rest] = paid.memberIds as [string, ...string[]]
  core.db.run("update community set enableCheck = 1, privacy = 'private' where communityId = ?", communityId)
  core.db.run(`delete from communityMember where communityId = ? and userId in (${rest.map(() => '?').join()})`, communityId, ...rest)
  // An end long past: the former member keeps a row but no valid membership, which would otherwise
  // block the dismissal.
  core.db.run('update communityTerm set expireTime = 1 where communityId = ? and userId = ?', communityId, former)
  core.db.run('insert or replace into asset values (?, ?, ?, 0)', userId, 'cash', 10_000)
  core.db.run('insert or replace into payApproval values (?, ?)', userId, core.now() + 60_000)
  expect(await join({ feeDuration: 'month', cashAmount: '20.00', tradeAmount: 0 })).toBe('success')
  // A site's invitation beside the paid application, so the badge has to count two kinds of record
  // and drop both afterwards.
  core.db.insert('communityCheck', { recordId: 'site', communityId, siteId: '1', userId, checkType: 'site-invite-join', state: 0, form: '{}', paid: 0 })
  // Posts by the former member are left out, so that being the author can't explain an answer.
  const posts = core.db.all<{ dynamicId: string }>('select dynamicId from dynamic where communityId = ? and userId <> ?', communityId, former)
  expect(posts.length).toBeGreaterThan(2)
  const waiting = async () => ((await owner.get('/api/user/badge-remind')).data as { notCheckCommunity: number }).notCheckCommunity
  expect(await waiting()).toBeGreaterThan(1)

  expect((await guest.post('/api/community/dismiss', { id: communityId })).msg).toBe('仅圈主可操作')
  expect((await owner.post('/api/community/dismiss', { id: communityId })).msg).toBe('success')
  expect((await owner.post('/api/community/dismiss', { id: communityId })).msg).toBe('社群不存在')
  expect(core.db.one("select sum(amount) sum from flow where userId = ? and comment like '%加入社群%'", userId)).toEqual({ sum: 0 })
  expect(core.db.one('select content from reminder where userId = ? and targetId = ?', userId, communityId))
    .toEqual({ content: expect.stringMatching(/^解散了.*已退回/) })
  expect(await waiting()).toBe(0)
  for (const { dynamicId } of posts) {
    expect((await as(core, former).get(`/api/home-page/dynamic/${dynamicId}`)).data).toBeNull()
  }
})
