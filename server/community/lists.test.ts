/*
 * Checks what the community lists answer to different viewers, and what they find by city and by
 * keyword. Each test takes a core from serve, rewrites memberships, regions or names in its tables
 * and then asks the endpoints, with '' as the viewer for somebody not signed in. Several
 * expectations compare whole arrays, so the order of viewers and answers matters.
 */
import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { CommunityRow } from '@contracts/community'
import { regionOf } from '../map/regions'
import { as, serve } from '../testing'
import { people } from '../user/people'

const page = { pageNum: 1, pageSize: 50 }
const [member, fan, other] = [people[2]!.userId, people[3]!.userId, people[4]!.userId]

it('shows a membership to whom the member lets see it', async () => {
  const { core } = serve()
  const seen = async (viewer: string) =>
    ((await as(core, viewer).post('/api/home-page/user/community', { ...page, userId: member })).data as PageResult<CommunityRow>).list
  // Seeded follows go first, so that fan is the only follower.
  core.db.run('delete from follow')
  await as(core, fan).post('/api/user/follow', { id: member })
  // Taken from what a visitor sees, so the community itself is open and only the member's setting
  // varies.
  const { communityId } = (await seen(''))[0]!
  const whoSees = async (privacy: string) => {
    await as(core, member).post('/api/user/community/privacy', { communityId, privacy })
    // The results keep this order: the member, a follower, somebody else, a visitor.
    const lists = await Promise.all([member, fan, other, ''].map(seen))
    return lists.map((list) => list.some((row) => row.communityId === communityId))
  }
  expect(await whoSees('fans-can')).toEqual([true, true, false, false])
  expect(await whoSees('private')).toEqual([true, false, false, false])
  expect(await whoSees('public')).toEqual([true, true, true, true])
})

it('tells who belongs to a private community to those inside it only', async () => {
  const { core } = serve()
  const { db } = core
  const { communityId } = db.one<{ communityId: string }>('select communityId from communityMember where userId = ? limit 1', member)!
  const outsider = db.one<{ userId: string }>('select userId from user where userId not in (select userId from communityMember where communityId = ?)', communityId)!.userId
  const owner = db.one<{ userId: string }>("select userId from communityMember where role = 'quanzhu' and communityId = ?", communityId)!.userId
  // With the other memberships gone, no second community can put the member into an answer.
  db.run('delete from communityMember where communityId <> ?', communityId)
  // The role 'special' puts the member on the special lists asked below.
  db.run("update communityMember set nickname = '山友', role = 'special' where communityId = ? and userId = ?", communityId, member)
  const siteId = db.one<{ siteId: string }>('select siteId from siteCommunity where communityId = ?', communityId)!.siteId
  /** Every answer that could put the two together. */
  const told = async (viewer: string) => {
    const { get, post } = as(core, viewer)
    // Looks for the id in the raw answer, whatever its shape; an answer without data counts as not
    // told.
    const rows = async (path: string, body: object) => JSON.stringify((await post(path, { ...page, ...body })).data ?? '').includes(member)
    return [
      JSON.stringify((await post('/api/home-page/user/community', { ...page, userId: member })).data).includes(communityId),
      ((await get(`/api/user/community-avatar-info/${member}/${communityId}`)).data as { existsCard: number }).existsCard === 1,
      !!(await get(`/api/community/member-card/info/${communityId}/${member}`)).data,
      JSON.stringify((await get(`/api/home-page/community/special-list/${communityId}`)).data).includes(member),
      await rows('/api/community-search/user-list', { communityId, keyword: '' }),
      ...(viewer ? [
        await rows('/api/community/member/special-list', { communityId }),
        await rows('/api/home-page/site/near-list', { siteId }),
      ] : []),
    ]
  }
  // Collapses equal answers: [true] means that each one told, [false] that none did, and a mixture
  // matches neither.
  const everywhere = async (viewer: string) => [...new Set(await told(viewer))]
  for (const viewer of ['', outsider]) expect(await everywhere(viewer)).toEqual([true])
  // The member keeps it to themselves: outsiders learn nothing, those inside know anyway.
  db.run("update communityMember set privacy = 'private' where userId = ?", member)
  for (const viewer of ['', outsider]) expect(await everywhere(viewer)).toEqual([false])
  // The first answer is the member's own list, which respects their wish even towards insiders;
  // the other six of seven show them.
  expect((await told(owner)).slice(1)).toEqual(Array(6).fill(true))

  db.run("update communityMember set privacy = 'public'")
  db.run("update community set privacy = 'private'")
  // The member is public again, so it is the community's own setting that keeps outsiders out.
  for (const viewer of ['', outsider]) expect(await everywhere(viewer)).toEqual([false])
  expect(await everywhere(owner)).toEqual([true])
})

it('finds communities of a city only where one is named', async () => {
  const { core } = serve()
  const total = async (query: object) =>
    ((await as(core).post('/api/find/community-list', { ...page, ...query })).data as PageResult<CommunityRow>).total
  const all = await total({ type: 'recommend' })
  const near = await total({ type: 'city', regionId: people[1]!.regionId })
  expect(near).toBeGreaterThan(0)
  expect(near).toBeLessThan(all)
  // A city search without a region finds nothing rather than everything.
  expect(await total({ type: 'city' })).toBe(0)

  // Whoever is in one district of a municipality sees what its other districts have.
  core.db.run('update community set regionId = ?', regionOf('上海市/上海市/静安区'))
  expect(await total({ type: 'city', regionId: regionOf('上海市/上海市/黄浦区') })).toBe(all)
  core.db.run('update community set regionId = ?', regionOf('浙江省/宁波市'))
  // The same province isn't enough: Ningbo and Hangzhou are two cities.
  expect(await total({ type: 'city', regionId: regionOf('浙江省/杭州市/西湖区') })).toBe(0)
})

it('finds by a word what each list holds', async () => {
  const { core } = serve()
  const { db } = core
  // The caller owns a community with a shop window and a card, so each of the four lists has
  // something to find.
  const { communityId, userId } = db.one<{ communityId: string; userId: string }>(`select communityId, userId from communityMember
    where role = 'quanzhu' and communityId in (select communityId from communityWindow)
      and communityId in (select communityId from communityCard) limit 1`)!
  db.run("update community set name = '晨跑Club' where communityId = ?", communityId)
  db.run("update communityMember set nickname = '晨跑Club的人' where communityId = ? and userId = (select min(userId) from communityCard where communityId = ?)", communityId, communityId)
  // Taking the min picks a single row, so one entry alone holds the word and the total below must
  // be 1.
  db.run("update communityWindow set title = '晨跑Club的店' where linkId = (select min(linkId) from communityWindow where communityId = ?)", communityId)
  const caller = as(core, userId)
  for (const path of ['/api/find/community-list', '/api/community/me-list', '/api/community/member-card/list', '/api/community/show-window/list']) {
    const total = async (keyword: string) => ((await caller.post(path, { ...page, communityId, keyword })).data as PageResult<unknown>).total
    // Spaces around the word and its case make no difference. The path is compared too, so that a
    // failure names its list.
    expect([path, await total(' 晨跑club '), await total('nothing of the kind')]).toEqual([path, 1, 0])
    expect(await total('')).toBeGreaterThan(0)
  }
})
