/*
 * Checks through the API what a site shows, what its owner can hide, and how its pins are ordered.
 * Each test serves its own core, picks a seeded site by name and acts as that site's owner, so the
 * tests depend on those names being in the seed. Where a call cannot bring about a state, such as
 * every community being private, the test writes it straight into the database and reads the lists
 * again.
 */
import { expect, it } from 'vitest'
import { as, serve } from '../testing'

it('shows what its owner leaves to see, and lets nobody else decide', async () => {
  const { core } = serve()
  const site = core.db.one<{ siteId: string; userId: string }>("select siteId, userId from site where name = '周末去山里'")!
  const { siteId } = site
  const [owner, stranger] = [as(core, site.userId), as(core)]
  const list = async (path: string, caller = stranger, type = 'lately') =>
    ((await caller.post(path, { siteId, type, pageSize: 50 })).data as { list: Record<string, string>[] }).list
  // Two entries are wanted, so that the list still has something in it once the first is hidden.
  const [first, second] = (await list('/api/home-page/site/dynamic-list')) as [Record<string, string>, Record<string, string>]
  expect(second).toBeDefined()

  const guest = as(core, core.db.one<{ userId: string }>('select userId from user where userId <> ?', site.userId)!.userId)
  // Gives back the whole answer, because a refusal is read from its msg and a success from its
  // data.
  const hide = (caller = owner, dynamicId = first.dynamicId) => caller.post('/api/site-dynamic/manage/hidden', { siteId, dynamicId })
  expect((await hide(guest)).msg).toBe('仅站长可操作')
  expect((await hide()).data).toBe(1)
  const ids = async () => (await list('/api/home-page/site/dynamic-list')).map(({ dynamicId }) => dynamicId)
  expect(await ids()).not.toContain(first.dynamicId)
  // Hidden for a week, it comes back by itself.
  await owner.post('/api/site-dynamic/manage/hidden-time', { siteId, dynamicId: first.dynamicId, timeType: 'one-week' })
  // Eight days, one more than the week for which the entry was hidden.
  core.setClock(core.now() + 8 * 86_400_000)
  expect(await ids()).toContain(first.dynamicId)
  // An owner can hide only what belongs to the site; an unknown id is refused by name.
  expect((await hide(owner, '1')).msg).toBe('站点内没有该内容')

  const parties = await list('/api/home-page/site/party-list')
  expect(parties.length).toBeGreaterThan(0)
  const pins = (await stranger.get(`/api/home-page/site/top-list/${siteId}`)).data as object[]
  // The count in the site's info has to agree with the list of pins that the same stranger gets.
  expect((await stranger.get(`/api/home-page/site/info/${siteId}`)).data).toMatchObject({ topNum: pins.length, noticeNum: 2 })

  const people = () => list('/api/home-page/site/daren-list')
  expect((await people()).length).toBeGreaterThan(0)
  // The list was seen to hold people just before, so its being empty now comes from the privacy
  // alone.
  core.db.run("update community set privacy = 'private'")
  expect(await people()).toEqual([])
})

it('finds in a site only what it shows', async () => {
  const { core } = serve()
  const { siteId, userId } = core.db.one<{ siteId: string; userId: string }>("select siteId, userId from site where name = '动起来'")!
  const owner = as(core, userId)
  // Searches as the owner and keeps one column of the rows, the id that the hiding call needs.
  const find = async (path: string, key: string, body: object) =>
    ((await owner.post(path, { siteId, pageNum: 1, pageSize: 100, ...body })).data as { list: Record<string, string>[] }).list.map((row) => row[key]!)
  const kinds = [
    ['/api/find/dynamic-list', 'dynamicId', { keywords: '' }, 'dynamic'],
    ['/api/search/community-list', 'communityId', { keyword: '' }, 'community'],
    ['/api/site-search/party-list', 'partyId', { keyword: '' }, 'party'],
  ] as const
  // The kind builds both the paths and the table's name: 'party' leads to
  // /api/site-party/manage/hidden and, further down, to the table party.
  for (const [path, key, body, kind] of kinds) {
    const [first] = await find(path, key, body)
    expect(first, path).toBeDefined()
    await owner.post(`/api/site-${kind}/manage/hidden`, { siteId, [key]: first })
    // Even the owner, who hid it, no longer finds it by searching; it is left in the list of
    // hidden things only.
    expect(await find(path, key, body), path).not.toContain(first)
    const hidden = ((await owner.post(`/api/site-${kind}/manage/hidden-list`, { siteId })).data as { list: Record<string, string>[] }).list
    expect(hidden.find((row) => row[key] === first)).toMatchObject({ timeType: 'forever' })
    // The steps below have a privacy value for dynamics and parties only.
    if (kind === 'community') continue
    // Its author keeps it to themselves from now on.
    const privacy = { dynamic: 'only-me', party: 'private' }[kind]
    // The author changes together with the privacy: otherwise the caller might be the author, who
    // may still see it.
    core.db.run(`update ${kind} set privacy = ?, userId = '1' where ${key} = ?`, privacy, first!)
    const left = ((await owner.post(`/api/site-${kind}/manage/hidden-list`, { siteId })).data as { list: Record<string, string>[] }).list
    expect(left.some((row) => row[key] === first)).toBe(false)
  }
  // A community comes with the one who owns it.
  const { list } = (await owner.post('/api/site-search/community-list', { siteId, keyword: '' })).data as { list: Record<string, string>[] }
  expect(list.length).toBeGreaterThan(0)
  for (const row of list)
    expect(core.db.one("select userId from communityMember where communityId = ? and role = 'quanzhu'", row.communityId!)).toEqual({ userId: row.userId })
})

it('keeps the order that its owner gives to pins, and unpins one', async () => {
  const { core } = serve()
  const { siteId, userId } = core.db.one<{ siteId: string; userId: string }>("select siteId, userId from site where name = '周末去山里'")!
  const owner = as(core, userId)
  // Where each kind of pin keeps its id: a 'talk' is read from item.talk.groupId, while articles
  // and posts both use dynamicId.
  const ids = { article: 'dynamicId', post: 'dynamicId', party: 'partyId', talk: 'groupId', community: 'communityId', link: 'linkId' }
  const read = async () =>
    ((await owner.get(`/api/site-top/manage/list/${siteId}`)).data as { targetType: keyof typeof ids }[]).map((item) => {
      const nested = (item as unknown as Record<string, Record<string, string>>)[item.targetType]!
      return { targetType: item.targetType, targetId: nested[ids[item.targetType]]!, communityId: nested.communityId }
    })
  const pins = await read()
  expect(pins.length).toBeGreaterThan(2)
  // The last step relies on this: a pin without a community would not vanish along with the
  // communities.
  expect(pins.every(({ communityId }) => communityId)).toBe(true)
  // Copied first, as reverse works in place and would turn pins too.
  const turned = [...pins].reverse()
  // Weights are places in the new order, and the lowest comes first: A, B, C is sent as C 0, B 1,
  // A 2 and read back as C, B, A.
  await owner.post('/api/site-top/manage/top-weight', { siteId, recordList: turned.map((pin, weight) => ({ ...pin, weight })) })
  expect(await read()).toEqual(turned)
  // Sent for something already pinned, the call takes the pin away and leaves the others in their
  // order.
  await owner.post('/api/site-top/manage/top', { siteId, ...turned[0] })
  expect(await read()).toEqual(turned.slice(1))

  core.db.run('update community set isDismissed = 1')
  expect(await read()).toEqual([])
})
