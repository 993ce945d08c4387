import { expect, it } from 'vitest'
import type { FeedRow, PartyInfo, SessionInfo } from '@contracts/party'
import { as, serve } from '../testing'

const enter = (state: string) => {
  const { core } = serve('empty')
  return { core, found: core.transaction(() => core.enter(state)) as Record<string, never> & { sessionIds: string[] } }
}
const userIdOf = (person: unknown) => (person as { userId: string }).userId

it('opens every party of the feed to a visitor without a token', async () => {
  const { core } = serve()
  const visitor = as(core)
  const rows: FeedRow[] = []
  for (let pageNum = 1; pageNum <= 5; pageNum++) {
    const { data } = await visitor.post('/api/v2/index/party-list', { pageNum: String(pageNum), pageSize: 10, type: 'lately' })
    rows.push(...(data as { list: FeedRow[] }).list)
  }
  expect(new Set(rows.map(({ partyId }) => partyId)).size).toBe(40)
  for (const { targetId, subject } of rows) {
    const { code, data } = await visitor.get(`/api/home-page/party/${targetId}`)
    expect(code).toBe(200)
    expect(data).toMatchObject({ subject, join: 0, joinSessionNum: 0, collect: 0 })
  }
})

it('shows each viewer how they stand to every session', async () => {
  const { core, found } = enter('multi-session')
  const tips = async (userId = '') => {
    const { data } = await as(core, userId).post('/api/home-page/party/session-list', { partyId: found.partyId, pageNum: 1, pageSize: 30 })
    return (data as { list: SessionInfo[] }).list.map((session) => session.tips)
  }
  expect(await tips()).toEqual(['can-join', 'can-join', 'full', 'can-join'])
  expect(await tips(userIdOf(found.guest))).toEqual(['can-join', 'can-join', 'full', 'join'])
  expect(await tips(userIdOf(found.host))).toEqual(['join', 'join', 'join', 'join'])

  const { data: days } = await as(core).get(`/api/home-page/party/session-day-list/${found.partyId}`)
  expect(days).toHaveLength(4)
  const { data } = await as(core).post('/api/home-page/party/session-list', { partyId: found.partyId, dayList: [days[1]] })
  expect(data).toMatchObject({ total: 1, list: [{ sessionId: found.sessionIds[1], price: '50' }] })
})

it('marks a party as interesting, and takes it back', async () => {
  const { core, found } = enter('join-free')
  const guest = as(core, userIdOf(found.guest))
  const shown = async () => {
    const { collect, collectNum } = (await guest.get(`/api/home-page/party/${found.partyId}`)).data as PartyInfo
    return [collect, collectNum]
  }
  await guest.post('/api/v2/party/collect', { id: found.partyId })
  expect(await shown()).toEqual([1, 1])
  await guest.post('/api/v2/party/collect', { id: found.partyId })
  expect(await shown()).toEqual([0, 0])
})

it('lets only the host answer, once, and only people of the party fill its album', async () => {
  const { core, found } = enter('already-joined')
  const { partyId } = found
  const [host, guest] = [found.host, found.guest].map((person) => as(core, userIdOf(person)))
  const stranger = as(core, core.transaction(() => core.id()))

  expect(await guest.post('/api/party/question/create', { partyId, content: '在哪儿?', id: 0 })).toMatchObject({ msg: '好问题不能少于五个字哦' })
  const { data } = await guest.post('/api/party/question/create', { partyId, content: '需要带碗吗?', id: 0 })
  const reply = { partyId, id: (data as { id: string }).id, content: '不用,都有的' }
  expect(await guest.post('/api/party/question/reply', reply)).toMatchObject({ msg: '只有局主可以回答' })
  expect(await host.post('/api/party/question/reply', reply)).toMatchObject({ data: { replyState: 1, replyContent: reply.content } })
  expect(await host.post('/api/party/question/reply', reply)).toMatchObject({ msg: '该问题已回答' })

  const resourceList = ['1', '2'].map((name) => ({ type: 'image', url: `/local/art/food/${name}.jpg`, name, scaling: '1200,900' }))
  expect(await stranger.post('/api/party/story/create', { partyId, type: 'image', resourceList })).toMatchObject({ code: 500 })
  expect(await guest.post('/api/party/story/create', { partyId, type: 'image', resourceList })).toMatchObject({ code: 200 })
  expect(await as(core).post('/api/party/story/list', { partyId, type: 'image' })).toMatchObject({ data: { total: 2 } })
})

it('lists for a post what its author hosts, has joined, or may see', async () => {
  const { core, found } = enter('multi-session')
  const subjects = async (person: unknown, query: object) => {
    const { data } = await as(core, userIdOf(person)).post('/api/user/party/manage-list-forward', { pageNum: 1, pageSize: 10, keyword: '', ...query })
    return (data as { list: FeedRow[] }).list.map(({ partyId }) => partyId)
  }
  expect(await subjects(found.host, { role: 'master' })).toEqual([found.partyId])
  expect(await subjects(found.host, { role: 'member' })).toEqual([])
  expect(await subjects(found.guest, { role: 'member' })).toEqual([found.partyId])
  expect(await subjects(found.guest, {})).toContain(found.partyId)
  expect(await subjects(found.guest, { keyword: '没有这样的活动' })).toEqual([])
})

it('keeps what belongs to a community\'s own party from everybody else, but not from who holds a seat', async () => {
  const { core, found } = enter('already-joined')
  const { partyId, sessionIds: [sessionId] } = found
  core.db.run("update party set privacy = 'community-can', communityId = '77' where partyId = ?", partyId)
  const reads = async (userId = '') => {
    const viewer = as(core, userId)
    const paths = ['home-page/party', 'home-page/party/session-day-list', 'v2/party/form-item', 'v3/party/list-ticket-type'].map((path) => viewer.get(`/api/${path}/${partyId}`))
    const lists = [
      'home-page/party/session-list', 'home-page/session/member-list', 'party/question/list', 'party/story/list',
      'party-group/group-list', 'party-group/count-in-process',
    ].map((path) => viewer.post(`/api/${path}`, { partyId, sessionId, pageNum: 1, pageSize: 10 }))
    const bySession = ['home-page/session', 'v3/session/list-ticket-type'].map((path) => viewer.get(`/api/${path}/${sessionId}`))
    const answers = await Promise.all([...bySession, ...paths, ...lists])
    return new Set(answers.map(({ code, msg }) => (code === 200 ? 'open' : msg)))
  }
  expect(await reads()).toEqual(new Set(['仅社群成员可见']))
  expect(await reads(core.transaction(() => core.id()))).toEqual(new Set(['仅社群成员可见']))
  core.db.run("insert into community (communityId, name) values ('77', '夜跑团')")
  expect(await reads()).toEqual(new Set(['仅社群「夜跑团」的成员可见']))
  expect(await reads(userIdOf(found.guest))).toEqual(new Set(['open']))
  expect(await reads(userIdOf(found.host))).toEqual(new Set(['open']))
})
