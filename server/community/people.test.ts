/*
 * Drives the member and title routes of a seeded community as various people and checks who is let
 * through, what they see and in which order. Each test gets its own core from begin, so changes to
 * roles or mutes don't carry over to the next. Within a test the steps build on one another: a
 * promotion, a mute or a handover decides what the later requests answer. Refusals are read from
 * the message of a reply, lists from its data.
 */
import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { CommunityInfo, CommunityMember, HandoverCandidate, RoleTitle } from '@contracts/community'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { communities } from './seed'

/**
 * The people are picked from the seed by place, counted from 1: 13 stands for people[12]. Their
 * role, mute and term come from the seed too, so reordering it changes what these names stand for.
 */
const { communityId } = communities[0]!
const [deputy, owner, plain, stranger, member, guest, muted, lapsed] = [1, 2, 3, 4, 13, 11, 24, 30].map((n) => people[n - 1]!.userId) as [
  string, string, string, string, string, string, string, string]

const begin = () => {
  const { core } = serve()
  // The extra fields are spread last, so a test may override the community or the paging. One page
  // of 50 is meant to hold a whole list.
  const ask = async (userId: string, what: string, fields = {}) =>
    (await as(core, userId).post(`/api/community/member/${what}`, { communityId, pageNum: 1, pageSize: 50, ...fields }))
  const act = async (userId: string, what: string, targetUserId: string) => (await ask(userId, what, { targetUserId })).msg
  // A reply without data turns into an empty list, which makes a refusal look like a list of
  // nobody. Where the difference matters, the tests read the message through ask.
  const rows = async (userId: string, what: string, fields = {}) =>
    ((await ask(userId, what, fields)).data as PageResult<CommunityMember> | null)?.list ?? []
  const ids = async (userId: string, what: string, fields = {}) => (await rows(userId, what, fields)).map((row) => row.userId)
  const info = async (userId: string) => (await as(core, userId).get(`/api/home-page/community/info/${communityId}`)).data as CommunityInfo
  return { core, ask, act, rows, ids, info }
}

it('lets people act only on those below them', async () => {
  const { act, ids } = begin()
  const no = '非管理权限!'
  expect([
    await act(plain, 'remove', guest),
    await act(stranger, 'forbidden', guest),
    await act(deputy, 'remove', owner),
    await act(deputy, 'forbidden', deputy),
    await act(owner, 'remove', owner),
  ]).toEqual([no, no, no, no, no])
  expect(await act(deputy, 'member-to-admin', plain)).toBe('仅圈主可操作')
  expect(await act(owner, 'member-to-admin', plain)).toBe('success')
  // The person has just become a deputy, and equal ranks don't outrank each other: 2 against 2.
  expect(await act(deputy, 'remove', plain)).toBe(no)
  // The owner has just made somebody a deputy whom a deputy still sees among the members.
  expect(await act(owner, 'member-to-special', plain)).toContain('已变更')
  expect(await act(owner, 'forbidden', deputy)).toBe('success')
  expect(await act(deputy, 'forbidden', deputy)).toBe(no)
  // The mute takes the deputy's management away, so even somebody of lower rank is now out of
  // reach. The owner's same request goes through next.
  expect(await act(deputy, 'remove', guest)).toBe(no)
  expect(await act(owner, 'remove', guest)).toBe('success')
  expect(await ids(owner, 'quit-list')).toContain(guest)
  expect(await ids(owner, 'special-list')).not.toContain(guest)
})

it('shows each list to whom it is for, and phone numbers to managers only', async () => {
  const { core, ask, rows, ids, info } = begin()
  for (const list of ['forbidden-list', 'quit-list', 'expire-list', 'admin-special-member-list']) {
    expect((await ask(plain, list)).msg).toBe('非管理权限!')
  }
  // Exact lists rather than containment: nobody else in the seed may be muted or out of term here.
  expect([await ids(deputy, 'forbidden-list'), await ids(deputy, 'expire-list')]).toEqual([[muted], [lapsed]])
  const members = await rows(deputy, 'member-list')
  expect(members.some(({ userId }) => userId === lapsed)).toBe(false)
  // The count on the community's page has to leave out the lapsed just as the list does, or the
  // two drift apart.
  expect(members).toHaveLength((await info(deputy)).normalMemberNum)
  expect(members.find(({ userId }) => userId === member)?.form?.phone).toBe('13800000013')
  // Both viewers get as many rows as the deputy, but without sign-up answers, and with the mute
  // reported as 0 even for the person who is muted.
  for (const viewer of [plain, stranger]) {
    const seen = await rows(viewer, 'member-list')
    expect(seen.length).toBe(members.length)
    expect(seen.some((row) => row.form || row.forbiddenState)).toBe(false)
  }
  expect(await ids(deputy, 'member-list', { keyword: '收队' })).toEqual([plain])
  // Once the community is private, a stranger no longer passes knowsMember for anybody, so the
  // list empties instead of shrinking.
  core.db.run("update community set privacy = 'private' where communityId = ?", communityId)
  expect(await rows(stranger, 'member-list')).toEqual([])
})

it('hands the community over once, to whom may take it, and lets nobody run out of membership by it', async () => {
  const { core, act, rows, info } = begin()
  // With the flag set for everybody, the refusals below can be told apart: first a mute or a
  // lapsed term, then, once it is cleared for one member, the flag alone.
  core.db.run('update user set zorviMember = 1')
  const candidates = (await rows(owner, 'admin-special-member-list')) as HandoverCandidate[]
  expect(candidates.filter(({ handoverAvailable }) => !handoverAvailable).map(({ userId }) => userId).sort()).toEqual([muted, lapsed].sort())
  expect(await act(owner, 'change-to-quanzhu', muted)).toContain('禁言')
  expect(await act(owner, 'change-to-quanzhu', stranger)).toContain('不在社群')
  core.db.run('update user set zorviMember = 0 where userId = ?', member)
  expect(await act(owner, 'change-to-quanzhu', member)).toContain('Zorvi')
  expect(await act(deputy, 'change-to-quanzhu', deputy)).toBe('仅圈主可操作')
  expect(await act(owner, 'change-to-quanzhu', deputy)).toBe('success')
  // The same request as before from the same person, now refused, since the role went to the
  // deputy one step earlier.
  expect(await act(owner, 'change-to-quanzhu', plain)).toBe('仅圈主可操作')
  // 400 days outlast the month that seeded members get, and a year as well. The former owner is
  // now an ordinary member, whom hasLapsed no longer exempts, so a leftover term would show here.
  core.setClock(core.now() + 400 * 86_400_000)
  expect(await info(owner)).toMatchObject({ role: 'member', memberState: 0 })
  expect(await info(deputy)).toMatchObject({ role: 'quanzhu', memberState: 0 })
})

it('puts those named first and leaves the others in their order', async () => {
  const { ask, act, ids } = begin()
  // Promoted one after the other, both land behind the two who were special already, in the order
  // of promotion.
  for (const userId of [plain, member]) await act(owner, 'member-to-special', userId)
  const [first, second, third, fourth] = (await ids(owner, 'special-list')) as [string, string, string, string]
  expect([third, fourth]).toEqual([plain, member])
  // The fourth and second are named, the stranger isn't in the list and must leave no trace. The
  // first and third follow in their old order, which gives fourth, second, first, third.
  await ask(deputy, 'special-sort', { memberList: [{ userId: fourth, weight: 1 }, { userId: second, weight: 2 }, { userId: stranger, weight: 3 }] })
  // An empty list must leave the order just set as it is, not reset it.
  await ask(deputy, 'special-sort', { memberList: [] })
  expect(await ids(owner, 'special-list')).toEqual([fourth, second, first, third])
  expect((await ask(deputy, 'admin-sort', { memberList: [] })).msg).toBe('仅圈主可操作')
})

it('calls its roles as the managers choose, also after that title has gone', async () => {
  const { core } = begin()
  const [boss, helper] = [as(core, owner), as(core, deputy)]
  // The role is special unless the fields name another, because they are spread last.
  const title = (fields: object) => ({ communityId, role: 'special', ...fields })
  // Six characters, one more than the limit.
  expect((await helper.post('/api/community/title/custom-create', title({ name: '一二三四五六' }))).msg).toBe('头衔限5个字符')
  expect((await helper.post('/api/community/title/custom-create', title({ name: '会长', role: 'quanzhu' }))).msg).toBe('仅圈主可操作')
  await helper.post('/api/community/title/custom-create', title({ name: '山友' }))
  const choices = (await boss.get(`/api/community/title/community-title/${communityId}/special`)).data as RoleTitle[]
  const { id, type } = choices.find(({ name }) => name === '山友')!
  // The title was made for the special role, so its id isn't accepted for deputies.
  expect((await boss.post('/api/community/title-update', title({ id, type, role: 'admin' }))).msg).toBe('请选择头衔')
  await boss.post('/api/community/title-update', title({ id, type }))
  // Only the id is sent, without a community, so the right to delete has to be judged from the
  // title itself.
  expect((await as(core, stranger).post('/api/community/title/custom-delete', { id })).msg).toBe('非管理权限!')
  await helper.post('/api/community/title/custom-delete', { id })
  // The deleted title still names the role that had chosen it; deleting only takes it off the
  // choices.
  expect((await as(core).get(`/api/community/community-role/${communityId}`)).data).toEqual([{ title: '山友' }, { title: '圈主' }, { title: '副管理' }])
})
