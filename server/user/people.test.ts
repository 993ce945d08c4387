import { expect, it } from 'vitest'
import type { RemindInfo } from '@contracts/message'
import type { NearbyUser, UserHomeInfo, UserRow } from '@contracts/user'
import type { PageResult } from '@contracts/common'
import type { DynamicInfo } from '@contracts/dynamic'
import { sendText } from '../chat/chat'
import type { Core } from '../core'
import { addDynamic } from '../dynamic/dynamic'
import { as, serve } from '../testing'
import { people } from './people'

const [, { userId: ann }, { userId: bob }] = people as [never, ...{ userId: string }[]] & typeof people
const everybody = ({ db }: Core) => db.all('select 1 from user').length
const page = { pageNum: 1, pageSize: 100 }

it('tells somebody of a new fan once, however often that one comes back', async () => {
  const { core } = serve()
  core.db.run('delete from follow')
  const [one, other] = [as(core, ann), as(core, bob)]
  const unread = async () => ((await other.get('/api/info/count')).data as { fansRemindNoReadCount: number }).fansRemindNoReadCount
  for (let step = 0; step < 3; step++) await one.post('/api/user/follow', { id: bob })
  expect(await unread()).toBe(1)
  const { list } = (await other.post('/api/info/fans-remind-list', page)).data as PageResult<RemindInfo>
  expect(list.filter(({ senderId }) => senderId === ann)).toMatchObject([{ relationship: 'fans' }])
  await other.post('/api/info/remind-read-fans', page)
  expect(await unread()).toBe(0)
  expect((await one.post('/api/user/follow', { id: ann })).code).toBe(500)
})

it('keeps whom somebody has blocked from following and writing to them', async () => {
  const { core } = serve()
  core.db.run('delete from follow')
  const [one, other] = [as(core, ann), as(core, bob)]
  await one.post('/api/user/follow', { id: bob })
  await other.post('/api/user/follow', { id: ann })
  await one.post('/api/user/black/create', { id: bob })

  // One's own follow stays, the other's ends.
  expect((await one.get(`/api/user/check-relationship/${bob}`)).data).toBe('follow')
  expect((await other.post('/api/user/follow', { id: ann })).code).toBe(500)
  expect((await one.get(`/api/user/black/check/${bob}`)).data).toEqual({ otherBlack: '1', meBlack: '0' })
  expect((await other.get(`/api/user/black/check/${ann}`)).data).toEqual({ otherBlack: '0', meBlack: '1' })

  // Nor do they hear of what the other likes.
  const dynamicId = addDynamic(core, { userId: ann, content: '早' })
  core.db.run('delete from reminder')
  await other.post('/api/dynamic/like', { id: dynamicId })
  expect(core.db.all('select 1 from dynamicLike where targetId = ?', dynamicId).length).toBe(1)
  expect(core.db.all('select 1 from reminder where userId = ?', ann)).toEqual([])

  const got = (userId: string) => core.db.all("select 1 from chatCopy join chatMessage using (messageUId) where userId = ? and content like '%在吗%'", userId).length
  core.transaction(() => sendText(core, { from: bob, to: ann, text: '在吗' }))
  expect([got(bob), got(ann)]).toEqual([1, 0])

  expect((await one.post('/api/user/black/list', page)).data).toMatchObject({ total: 2, list: [{ userId: bob }, {}] })
  await one.post('/api/user/black/remove', { id: bob })
  expect((await one.get(`/api/user/check-relationship/${bob}`)).data).toBe('follow')
  expect((await other.post('/api/user/follow', { id: ann })).code).toBe(200)
})

it('finds people nearby by where they are and what they are', async () => {
  const { core } = serve()
  const near = async (userId: string, filter: object = {}) =>
    ((await as(core, userId).post('/api/find/user-list', { ...page, ...filter })).data as PageResult<NearbyUser>).list
  expect((await near('')).length).toBe(everybody(core))
  expect((await near(ann)).some(({ userId }) => userId === ann)).toBe(false)

  core.db.run("update user set birthday = ''")
  const year = new Date(core.now()).getFullYear()
  const born = (userId: string, age: number) => core.db.run('update user set birthday = ? where userId = ?', `${year - age}-06-01`, userId)
  born(ann, 40)
  born(bob, 25)
  const who = async (filter: object) => (await near('', filter)).map(({ userId }) => userId)
  expect(await who({ ageMin: 25, ageMax: 35 })).toEqual([bob])
  expect(await who({ ageMin: 41 })).toEqual([ann])
  expect(await who({ ageMin: 30, ageMax: 41 })).toEqual([ann])
  expect(await who({ ageMax: 39 })).toEqual([bob])
  expect((await who({ ageMin: '', ageMax: '', sex: '', regionId: '' })).length).toBe(everybody(core))
  core.db.run("update user set hometownId = 'x' where userId = ?", bob)
  expect(await who({ regionId: 'x' })).toEqual([bob])
})

it('finds who has told where they are', async () => {
  const { core } = serve()
  core.db.run('update user set latitude = null, longitude = null')
  const ask = (userId: string, latitude: string) => core.http.inject({
    method: 'GET', url: '/api/none',
    headers: { 'token': core.signIn(userId), 'terminal-latitude': latitude, 'terminal-longitude': '120.15' },
  })
  await ask(ann, '30.25')
  await ask(bob, '')
  const { data } = await as(core).get(`/api/home-page/user/${ann}`)
  expect((data as UserHomeInfo).address).toBe('浙江省/杭州市/西湖区')
  const row = core.db.all('select userId from user where latitude is not null')
  expect(row).toEqual([{ userId: ann }])
})

it('tells nobody where somebody is any closer than about a kilometre, however they ask', async () => {
  const { core } = serve()
  const communityId = core.db.one<{ communityId: string }>('select communityId from communityMember where userId = ?', ann)!.communityId
  core.db.run("update communityMember set role = 'member' where communityId = ? and userId <> ?", communityId, bob)
  const siteId = core.db.one<{ siteId: string }>('select siteId from siteCommunity where communityId = ?', communityId)!.siteId
  core.db.run('delete from dynamic')
  // Around her, far from her, and at her very door.
  const lookouts: [number, number][] = [[31.2301, 121.4702], [31.2349, 121.4652], [31.2278, 121.4741], [31.19, 121.5]]
  const seenAt = async (latitude: number, longitude: number) => {
    await as(core, ann, [latitude, longitude]).get('/api/none')
    const place = { address: '上海市/上海市/黄浦区/马当路', latitude, longitude }
    await as(core, ann).post('/api/dynamic/create', { type: 'text', content: '我在这里', privacy: 'all', ...place })
    const answers = []
    for (const lookout of lookouts) {
      const viewer = as(core, '', lookout)
      const member = as(core, bob, lookout)
      const posts = (await viewer.post('/api/find/dynamic-list', { ...page, keywords: '我在这里' })).data as PageResult<DynamicInfo>
      answers.push(
        (await viewer.get(`/api/home-page/user/${ann}`)).data,
        (await viewer.post('/api/find/user-list', page)).data,
        (await member.post('/api/community/member/member-list', { ...page, communityId, type: 'distance' })).data,
        (await member.post('/api/home-page/site/near-list', { ...page, siteId })).data,
        posts.list.map(({ distance, address }) => ({ distance, address })),
      )
    }
    core.db.run('delete from dynamic')
    return answers
  }
  const [one, other] = [await seenAt(31.2301, 121.4702), await seenAt(31.2344, 121.4659)]
  expect(other).toEqual(one)
  for (const answer of one.slice(0, 4)) expect(JSON.stringify(answer)).toContain(ann)
  expect(one[4]).toEqual([{ distance: 1000, address: '上海市/上海市/黄浦区' }])
  expect(await seenAt(31.26, 121.47)).not.toEqual(one)
})

it('searches and recommends the same people on whichever way they are asked for', async () => {
  const { core } = serve()
  const ids = async (path: string, keyword: string, pageNum = 1) =>
    ((await as(core, ann).post(path, { pageNum, pageSize: 10, keyword })).data as PageResult<UserRow>).list.map(({ userId }) => userId)
  for (const keyword of ['', '林']) {
    expect(await ids('/api/search/user-list', keyword)).toEqual(await ids('/api/search/recommend-user-list', keyword))
  }
  expect(await ids('/api/search/user-list', '小满')).toEqual([bob])
  const pages = await Promise.all([1, 2, 3, 4].map((number) => ids('/api/v2/index/user-list', '', number)))
  expect(new Set(pages.flat()).size).toBe(everybody(core))
})
