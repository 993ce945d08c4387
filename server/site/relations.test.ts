/*
 * Runs the dealings between a site and a community through the HTTP routes, from asking to
 * parting, and checks what each side may do. Each test serves its own core and reads the outcome
 * back through the lists or the tables. The states expected are the numbers of relations.ts: 2 is
 * joined, 1 applied, and a negative number tells how it ended.
 */
import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { CommunityCheckRecord } from '@contracts/community'
import type { SiteCandidate, SiteCommunityRelation, SiteJoinApplication } from '@contracts/site'
import { communities } from '../community/seed'
import { as, serve } from '../testing'
import { people } from '../user/people'

/**
 * Matches the milliseconds of core.now(), which the lapse test moves forward.
 */
const DAY = 86_400_000

/** A site and a community that have had nothing to do with each other. */
const begin = () => {
  // The pair is a named site and the first seeded community. The requests act as the site's owner,
  // the community's owner and a third person who should have rights on neither.
  const { core } = serve()
  const { siteId, userId: siteOwner } = core.db.one<{ siteId: string; userId: string }>("select siteId, userId from site where name = '好好吃饭'")!
  const { communityId, ownerId } = communities[0]!
  const [site, community, stranger] = [as(core, siteOwner), as(core, ownerId), as(core, people[26]!.userId)]
  const pair = { siteId, communityId }
  // The large page size keeps the rows a test looks for on the first page; body comes last and
  // could override it.
  const list = async <Row>(who: typeof site, path: string, body: object) =>
    ((await who.post(path, { pageSize: 100, ...body })).data as PageResult<Row>).list
  return {
    core, site, community, stranger, pair,
    apply: async (who = community) => (await who.post('/api/community/join-site', { communityId, siteIds: siteId })).msg,
    invite: async (who = site) => (await who.post('/api/site/invite', { siteId, communityIds: communityId })).msg,
    applications: () => list<SiteJoinApplication>(site, '/api/site/check/list', { siteId }),
    // The community's reviews may hold other askings, so only those from this site are kept.
    invitations: async () => (await list<CommunityCheckRecord>(community, '/api/community/check/list-new', { communityId }))
      .filter(({ siteInfo }) => siteInfo?.siteId === siteId),
    // An empty type matches no kind, so ended relations are listed too. The result is undefined
    // when the pair has no relation at all.
    state: async () => (await list<SiteCommunityRelation>(site, '/api/site-community/manage/join-list', { siteId, type: '' }))
      .find((row) => row.communityId === communityId)?.state,
    sites: async () => (await list<SiteCandidate>(community, '/api/home-page/community/site-list', { communityId })).map((row) => row.siteId),
    /** What the told that went out would open. */
    told: () => core.db.all<{ action: string }>("select action from reminder where targetType = 'site' and targetId = ?", siteId).map(({ action }) => action),
  }
}

it('lets a community in that applies, once its owner says so, and lets it go', async () => {
  const { core, site, community, stranger, pair, apply, invite, applications, state, sites, told } = begin()
  expect(await apply(stranger)).toBe('非管理权限!')
  expect(await apply()).toBe('success')
  // The second application succeeds without doing anything, because the pair already stands at 1.
  // That is why a single application is found below.
  expect(await apply()).toBe('success')
  // Who applies already isn't asked.
  await invite()
  expect(await state()).toBe(1)
  const [application, ...others] = await applications()
  expect(others).toEqual([])
  // Kept as a function so that the same record can be answered by the wrong side, by the owner,
  // and once more after it is settled.
  const ok = (who: typeof site) => who.post('/api/site/check/ok', { id: application!.recordId })
  expect((await ok(community)).msg).toBe('仅站长可操作')
  await ok(site)
  expect((await ok(site)).msg).toBe('申请已处理')
  expect(await sites()).toContain(pair.siteId)
  // The repeated application and the idle invitation added no reminders: one for the asking and
  // one for the answer.
  expect(told()).toEqual(['enroll-apply', 'enroll-check-ok'])

  const quit = (who: typeof site) => who.post('/api/community/quit-site', { communityId: pair.communityId, siteIds: pair.siteId })
  // Quitting is the community's right; the site's owner has a removal of their own.
  expect((await quit(site)).msg).toBe('非管理权限!')
  await quit(community)
  expect(await state()).toBe(-2)
  expect(await sites()).not.toContain(pair.siteId)

  // Nobody answers the next application: it leaves nothing behind.
  await apply()
  // Fifteen days is past the fourteen that an application may wait. The relation row is deleted,
  // hence undefined, while the application stays in the list as '-2', ahead of the older one that
  // passed.
  core.setClock(core.now() + 15 * DAY)
  expect(await state()).toBeUndefined()
  expect((await applications()).map((row) => row.state)).toEqual(['-2', '1'])
  expect(await apply()).toBe('success')
})

// Takes one pair through withdrawal, rejection, acceptance and removal. Each new invitation works
// because the state before it is negative.
it('invites a community, whose managers decide unless the invitation was withdrawn', async () => {
  const { site, community, stranger, pair, invite, invitations, state } = begin()
  const answer = async (id: string, deed = 'ok') => (await community.post(`/api/community/check/${deed}`, { id })).msg
  expect(await invite(stranger)).toBe('仅站长可操作')
  await invite()
  const [first] = await invitations()
  await site.post('/api/site/invite-cancel', pair)
  expect(await state()).toBe(-4)
  // Withdrawing deleted the waiting check, so the id read earlier leads nowhere.
  expect(await answer(first!.recordId)).toBe('申请不存在')

  await invite()
  expect(await answer((await invitations())[0]!.recordId, 'reject')).toBe('success')
  expect(await state()).toBe(-1)
  await invite()
  // The rejected invitation remains among the reviews, so the waiting one is found by its falsy
  // state.
  await answer((await invitations()).find((row) => !row.state)!.recordId)
  expect(await state()).toBe(2)
  // Only a waiting invitation can be withdrawn; from joined the step is refused.
  expect((await site.post('/api/site/invite-cancel', pair)).code).not.toBe(200)
  await site.post('/api/site/remove', pair)
  expect(await state()).toBe(-3)
})

it('leaves a match to the community, though either may refuse', async () => {
  const { core } = serve()
  const rows = core.db.all<{ recordId: string; siteId: string; communityId: string; userId: string }>(
    "select recordId, siteId, communityId, site.userId from siteApplication join site using (siteId) where checkType = 'match-join'")
  // Relies on the seeds holding at least two matches, one to be accepted and one to be refused.
  const [first, second] = rows as [(typeof rows)[0], (typeof rows)[0]]
  const managerOf = (communityId: string) => as(core, communities.find((community) => community.communityId === communityId)!.ownerId)
  const check = ({ siteId, communityId }: typeof first) =>
    core.db.one<{ recordId: string }>('select recordId from communityCheck where siteId = ? and communityId = ?', siteId, communityId)?.recordId
  const state = ({ siteId, communityId }: typeof first) =>
    core.db.one<{ state: number }>('select state from siteRelation where siteId = ? and communityId = ?', siteId, communityId)!.state

  // The owner of the site gets as far as the record, but passing a match is left to the community.
  expect((await as(core, first.userId).post('/api/site/check/ok', { id: first.recordId })).msg).toBe('该申请由社群管理员确认')
  await managerOf(first.communityId).post('/api/community/check/ok', { id: check(first) })
  expect(state(first)).toBe(2)
  await as(core, second.userId).post('/api/site/check/reject', { id: second.recordId })
  expect(state(second)).toBe(-1)
  // The site's refusal also takes the question away from the community.
  expect(check(second)).toBeUndefined()
})

it('takes ten sites at a time, and for an invitation only one\'s own', async () => {
  const { community, site, pair } = begin()
  // The ids are made up, which doesn't matter: the count is refused before a site is looked up.
  const siteIds = Array.from({ length: 11 }, (_, index) => String(index)).join(',')
  expect((await community.post('/api/community/join-site', { communityId: pair.communityId, siteIds })).msg).toBe('1次最多选择10个站点')
  const invite = (who: typeof site) => who.post('/api/community/invite-join-site', { communityId: pair.communityId, siteIds: pair.siteId })
  // This route starts from the community, yet it asks for the owner of the site.
  expect((await invite(community)).msg).toBe('仅站长可操作')
  expect((await invite(site)).msg).toBe('success')
  // The invitation is still waiting, so the owner has a site that the community isn't in, and the
  // answer is 1.
  expect((await site.get(`/api/site-community/manage/exists-not-join-site/${pair.communityId}`)).data).toBe(1)
})
