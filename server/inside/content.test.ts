/*
 * Runs the community's inner content through its HTTP paths as an owner, a deputy, a member and a
 * stranger, and checks what comes back to them. The tests start from a fresh seeded server through
 * `begin`, so a mark or an SQL change made in one doesn't reach the next. Setup that no path is
 * tested for is written straight into the database; the rest goes through `as(core, userId)`. The
 * tests lean on the seeded communities, above all on the order and kinds of the first one's pins,
 * so a change to the seeds can fail them without any change to the handlers.
 */
import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { CommunityInfo, ManageState, MemberCard, MyCommunity, TopItem } from '@contracts/community'
import type { DynamicInfo } from '@contracts/dynamic'
import { addDynamic } from '../dynamic/dynamic'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { communities } from '../community/seed'

const page = { pageNum: 1, pageSize: 50 }
const named = (name: string) => communities.find((community) => community.name === name)!

/**
 * The first two of the seeded `memberIds` play the deputy and the plain member, so the order of
 * that array matters: the second test needs the first of them to hold a manager's rights. The
 * stranger is the first person who is neither the owner nor in the list.
 */
const begin = (name: string) => {
  const { core } = serve()
  const { communityId, ownerId, memberIds: [deputyId, memberId] } = named(name)
  const strangerId = people.find(({ userId }) => ![ownerId, ...named(name).memberIds].includes(userId))!.userId
  // `query` is spread last and may override the page or the community. When the answer has no data
  // this gives undefined instead of a list, and a caller that reads its length or maps it fails
  // there.
  const list = async (userId: string, path: string, query = {}) =>
    ((await as(core, userId).post(path, { ...page, communityId, ...query })).data as PageResult<{ dynamicId: string; partyId: string }>)?.list
  return { core, communityId, ownerId, deputyId: deputyId!, memberId: memberId!, strangerId, list }
}

/**
 * The first two paths are served beside this test in content.ts; the other two are searches, which
 * must keep the same door shut. An empty keyword is sent so that the words asked for don't decide
 * the result.
 */
const lists: [path: string, query: object][] = [
  ['/api/home-page/community/dynamic-list', { type: 'comment' }],
  ['/api/home-page/community/party-list', { type: 'lately' }],
  ['/api/find/dynamic-list', { keywords: '' }],
  ['/api/community-search/user-list', { keyword: '' }],
]

it('shows what a private community holds to its members only, while their membership runs', async () => {
  const { core, communityId, ownerId, memberId, strangerId, list } = begin('城市徒步俱乐部')
  core.db.run("update community set privacy = 'private' where communityId = ?", communityId)
  const dynamicId = addDynamic(core, { userId: ownerId, communityId, content: '只说给你们听', privacy: 'community-can' })
  const wish = { subject: '只和你们去', communityId, privacy: 'community-can' }
  const { talkId } = (await as(core, ownerId).post('/api/talk-group/create', wish)).data as { talkId: string }
  // Gives ten yes-or-no answers for one viewer: the four lists, the two counts, the opened post,
  // the opened wish, the member card's introduction and the community's parties in the viewer's
  // own list. Optional chaining turns an absent card or community into false instead of an error.
  const seen = async (userId: string) => {
    const rows = await Promise.all(lists.map(async ([path, query]) => (await list(userId, path, query)).length))
    const viewer = as(core, userId)
    const { noticeNum, topNum } = (await viewer.get(`/api/home-page/community/info/${communityId}`)).data as CommunityInfo
    const tops = (await viewer.get(`/api/community/top-list/${communityId}`)).data as TopItem[]
    const notices = (await viewer.get(`/api/home-page/community/notice-list/${communityId}`)).data as { list: unknown[] }
    // The numbers on the community's home and the lists behind them are worked out by separate
    // calls, so they are compared for whichever viewer is asking, a stranger included.
    expect([tops.length, notices.list.length]).toEqual([topNum, noticeNum])
    // Nor does an address lead past the door.
    const opened = (await viewer.get(`/api/home-page/dynamic/${dynamicId}`)).data
    const room = (await viewer.get(`/api/home-page/talk-group/${talkId}`)).data
    const card = (await viewer.get(`/api/community/member-card/info/${communityId}/${ownerId}`)).data as MemberCard | null
    const mine = (await viewer.post('/api/user/community/list', page)).data as PageResult<MyCommunity> | null
    const own = mine?.list.find((row) => row.communityId === communityId)
    return [...rows, topNum, noticeNum, opened, room, card?.introduce, own?.list.length].map(Boolean)
  }
  // A member must get ten times true, so one empty answer fails the test. For the others the set
  // shrinks ten answers to their different values, and it equals a set of false only if not one
  // was true.
  expect(await seen(memberId)).toEqual(Array(10).fill(true))
  for (const stranger of [strangerId, '']) expect(new Set(await seen(stranger))).toEqual(new Set([false]))
  // The membership row stays and just its term ends, 1 being a moment long past. This tests that
  // rights follow the running term and not the mere presence of a member.
  core.db.run('update communityTerm set expireTime = 1 where userId = ?', memberId)
  expect(new Set(await seen(memberId))).toEqual(new Set([false]))
  expect(await seen(ownerId)).toContain(true)
})

it('lets managers alone hide, announce and pin, and only what is in their community', async () => {
  const { core, communityId, ownerId, deputyId, memberId, strangerId, list } = begin('飞盘有时')
  const dynamicId = addDynamic(core, { userId: memberId, communityId, content: '请大家带水' })
  const elsewhere = addDynamic(core, { userId: memberId, content: '在广场上' })
  const target = { communityId, targetId: dynamicId, userId: memberId }
  const [owner, deputy] = [as(core, ownerId), as(core, deputyId)]

  // One body carries the fields of these ten calls together, so a refusal can't be blamed on a
  // field left out. The path goes to `expect` as its message, which tells which call failed inside
  // the loop.
  const calls = [
    '/api/community-dynamic/manage/state', '/api/community-dynamic/manage/hidden', '/api/community-dynamic/manage/notice',
    '/api/community-dynamic/manage/recommend', '/api/community-dynamic/manage/hidden-list',
    '/api/community-dynamic/manage/notice-list', '/api/community-top/manage/top', '/api/community-top/manage/top-weight',
    '/api/community-party/manage/top-sort', '/api/community-top/manage/link-top',
  ]
  const body = { ...page, ...target, dynamicId, targetType: 'post', title: 'a', describe: 'b', link: 'https://a.example/' }
  for (const outsider of [memberId, strangerId]) {
    for (const path of calls) expect((await as(core, outsider).post(path, body)).msg, path).toBe('非管理权限!')
    expect((await as(core, outsider).get(`/api/community-top/manage/list/${communityId}`)).msg).toBe('非管理权限!')
  }

  // Hiding is a switch: the same call on the same post hides it the first time and shows it again
  // the second, which the answers 1 and 0 below confirm.
  const hide = (id: string) => deputy.post('/api/community-dynamic/manage/hidden', { communityId, dynamicId: id })
  expect((await hide(elsewhere)).msg).toBe('社群内没有该内容')
  const diary = addDynamic(core, { userId: memberId, communityId, content: '只写给自己', privacy: 'only-me' })
  const letter = addDynamic(core, { userId: memberId, communityId, content: '给大家看过的', privacy: 'community-can' })
  // Both posts get the mark, yet the deputy's hidden list names just the letter. A diary kept to
  // its author stays unreadable to a manager who has hidden it. The filter leaves out whatever
  // else may be hidden there.
  for (const id of [diary, letter]) await hide(id)
  const hiddenPosts = async () => (await list(deputyId, '/api/community-dynamic/manage/hidden-list')).map((row) => row.dynamicId)
  expect((await hiddenPosts()).filter((id) => [diary, letter].includes(id))).toEqual([letter])
  expect((await deputy.post('/api/community-dynamic/manage/notice', { communityId, dynamicId })).data).toBe(1)
  const announced = async () =>
    ((await as(core, memberId).get(`/api/home-page/community/notice-list/${communityId}`)).data as { list: DynamicInfo[] }).list.map((row) => row.dynamicId)
  expect(await announced()).toContain(dynamicId)

  expect((await hide(dynamicId)).data).toBe(1)
  const state = (await owner.post('/api/community-dynamic/manage/state', target)).data as ManageState
  // The notice made earlier is still 1 beside hidden 1: hiding doesn't take other marks away, it
  // only keeps the post out of what visitors read.
  expect(state).toMatchObject({ hidden: 1, notice: 1, recommend: 0, forbidden: 0, member: 1, remove: 1 })
  const hall = async (userId: string) => (await list(userId, lists[0]![0], lists[0]![1])).map((row) => row.dynamicId)
  for (const viewer of [memberId, ownerId]) expect(await hall(viewer)).not.toContain(dynamicId)
  expect(await announced()).not.toContain(dynamicId)
  expect((await list(ownerId, '/api/community-dynamic/manage/hidden-list')).map((row) => row.dynamicId)).toContain(dynamicId)

  expect((await hide(dynamicId)).data).toBe(0)
  expect(await hall(memberId)).toContain(dynamicId)
  // The author is found from the post itself, so a blank `userId` in the body changes nothing and
  // the deputy may still remove the member.
  expect(((await deputy.post('/api/community-dynamic/manage/state', { ...target, userId: '' })).data as ManageState).remove).toBe(1)
})

it('keeps the pins in their order when only some are named, and moves parties among their own places', async () => {
  const { core, communityId, ownerId } = begin('城市徒步俱乐部')
  const owner = as(core, ownerId)
  const pins = async () => ((await owner.get(`/api/community-top/manage/list/${communityId}`)).data as TopItem[])
  const before = await pins()
    // Finds the one object-valued field of a pin, such as `party` or `link`, and takes its first
    // value. That is the id because `itemOf` writes the id first in those objects; moving another
    // field ahead of it there would break this.
    const ids = (items: TopItem[]) => items.map((item) => Object.values(Object.values(item).find((value) => typeof value === 'object')!)[0])
  const [first, second, ...others] = ids(before) as string[]
  const link = others.pop()!
  expect(before.map(({ targetType }) => targetType)).toEqual(['party', 'party', 'article', 'post', 'talk', 'community', 'link'])

  // Two pins of seven are named. The link goes from last to first, the first party follows, and
  // the five unnamed ones keep their order behind them.
  await owner.post('/api/community-top/manage/top-weight', {
    communityId, recordList: [{ targetId: link, targetType: 'link', weight: 0 }, { targetId: first, targetType: 'party', weight: 1 }],
  })
  expect(ids(await pins())).toEqual([link, first, second, ...others])
  // The parties now stand second and third, behind the link. Their weights 1 and 2 only order them
  // against each other, so they swap and the link stays in front.
  await owner.post('/api/community-party/manage/top-sort', {
    communityId, recordList: [{ partyId: second, weight: 1 }, { partyId: first, weight: 2 }],
  })
  expect(ids(await pins())).toEqual([link, second, first, ...others])
})

it('names no hidden party beside the community among a member’s own', async () => {
  const { core, communityId, ownerId, memberId } = begin('城市徒步俱乐部')
  // Reads the subjects of the parties that the member's own list shows beside this community. The
  // seeds must give it at least one, or there is nothing to hide below.
  const coming = async () => {
    const { list: own } = (await as(core, memberId).post('/api/user/community/list', page)).data as PageResult<MyCommunity>
    return own.find((row) => row.communityId === communityId)!.list.map(({ subject }) => subject)
  }
  const [first] = await coming()
  const { partyId } = core.db.one<{ partyId: string }>('select partyId from party where subject = ?', first!)!
  await as(core, ownerId).post('/api/community-party/manage/hidden', { communityId, partyId })
  expect(await coming()).not.toContain(first)
})
