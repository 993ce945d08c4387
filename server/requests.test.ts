import { expect, it } from 'vitest'
import { as, serve } from './testing'

const host = '13800000002'
const resourceList = [{ url: '/local/art/hiking/1.jpg', scaling: '4,3' }]
const day = (ahead: number) => new Date(Date.now() + ahead * 86_400_000).toLocaleDateString('sv')
const party = {
  subject: '起跑', describe: '慢慢跑', address: '龙井路', addressType: 'offline', categoryId: '2', resourceList, partyType: 'fast', multiSession: '0',
  startTime: `${day(2)} 19:00:00`, endTime: `${day(2)} 21:00:00`, privacy: 'public', formState: '0', formItem: '[]', enableCheck: '0', canPlayer: '',
  ticketTypeList: [], timeSlotList: [],
}

/** What has a page of its own is corrected, another short text is another one, and what was taken away is made again. */
it.each([
  ['party', '/api/v3/party/create', party, 'subject', 1, 'update partySession set cancelled = 1'],
  ['talk', '/api/talk-group/create', { subject: '去看海', resourceList }, 'subject', 1, 'update talk set isClosed = 1'],
  ['community', '/api/community/create', { name: '跑步', avatar: '/a.jpg', resourceList, tag: '跑步' }, 'name', 1, 'update community set isDismissed = 1'],
  ['promoteTeam', '/api/user/promote-team/create', { name: '新队', promoteMemberRate: 0.1, promoters: '1000000000000000003' }, 'name', 1, 'delete from promoteTeam'],
  ['dynamic', '/api/dynamic/create', { type: 'text', categoryName: 'dynamic', content: '晨跑' }, 'content', 1, 'delete from dynamic'],
  ['ownTag', '/api/user/custom-tag/create', { name: '带伞来' }, 'name', 2, 'delete from ownTag'],
  ['feedback', '/api/feed-back/create', { content: '希望可以按天气找活动', resourceList: [] }, 'content', 2, ''],
])('makes one %s of one request, however often it is sent', async (table, path, body, field, count, remove) => {
  const { core } = serve()
  const { userId } = core.db.one<{ userId: string }>('select userId from user where phone = ?', host)!
  const mine = as(core, userId)
  const names = () => core.db.all<Record<string, string>>(`select * from ${table} order by rowid`).map((row) => row[field])
  const before = names().length
  const send = async (requestKey: string, change = {}) => {
    const { code, msg, data } = await mine.post(path, { ...body, ...change, requestKey })
    expect([code, msg]).toEqual([200, 'success'])
    return data as object | null
  }
  const first = await send('a')
  expect(await send('a')).toEqual(first)
  expect(names()).toHaveLength(before + 1)
  const key = count > 1 ? 'another' : 'a'
  await send(key, { [field]: '改过的内容' })
  await send(key, { [field]: '改过的内容' })
  expect(names().slice(before)).toEqual([Reflect.get(body, field), '改过的内容'].slice(-count))
  const last = { [field]: '又一个' }
  await send('b', last)
  expect(names()).toHaveLength(before + count + 1)
  if (!remove) return
  core.db.run(remove)
  const left = names().length
  await send('b', last)
  expect(names()).toHaveLength(left + 1)
})

it('answers a key only to whom it belongs and where it was sent, and does a refused request once it is right', async () => {
  const { core } = serve()
  const people = core.db.all<{ userId: string }>('select userId from user order by userId limit 2')
  const [one, other] = people.map(({ userId }) => as(core, userId))
  const send = (who: typeof one, content: string) => who!.post('/api/feed-back/create', { content, resourceList: [], requestKey: 'a' })
  expect(await send(one, '')).toMatchObject({ code: 500 })
  await send(one, '一')
  await send(other, '二')
  expect(core.db.all('select content from feedback order by content')).toEqual([{ content: '一' }, { content: '二' }])
  const { feedbackId } = core.db.one<{ feedbackId: string }>('select feedbackId from feedback')!
  await one!.post('/api/dynamic/create', { type: 'text', categoryName: 'dynamic', content: '一', requestKey: 'a' })
  expect(core.db.all("select dynamicId from dynamic where content = '一'")).toHaveLength(1)
  expect(core.db.one('select 1 from dynamic where dynamicId = ?', feedbackId)).toBeUndefined()
})

it('tells whoever got no answer how their request ended, and does none later that it has called undone', async () => {
  const { core } = serve()
  const [one, other] = core.db.all<{ userId: string }>('select userId from user order by userId limit 2').map(({ userId }) => as(core, userId))
  const settle = async (who: typeof one, key: string) => (await who!.post('/api/request/settle', { key })).data
  const send = (requestKey: string) => one!.post('/api/community/tag/custom-create', { name: `标签${requestKey}`, requestKey })
  const { data } = await send('a')
  expect(await settle(other, 'a')).toBeNull()
  expect(await settle(one, 'a')).toEqual({ answer: data })

  expect(await settle(other, 'b')).toBeNull()
  expect((await send('b')).code).toBe(200)
  for (let times = 0; times < 2; times++) expect(await settle(one, 'c')).toBeNull()
  expect((await send('c')).msg).toBe('该操作已取消')
  expect(await settle(one, 'c')).toBeNull()
})

it('leaves a community that others have joined or run as it is', async () => {
  const { core } = serve()
  const [founder, friend] = core.db.all<{ userId: string }>('select userId from user where zorviMember = 1 order by userId').map(({ userId }) => userId)
  const mine = as(core, founder)
  const create = (name: string) =>
    mine.post('/api/community/create', { name, avatar: '/a.jpg', resourceList, tag: '跑步', requestKey: 'a' })
  const { communityId } = (await create('跑步')).data as { communityId: string }
  const member = { communityId, targetUserId: friend }
  expect((await as(core, friend).post('/api/community/join', { communityId, form: {} })).msg).toBe('success')
  expect((await create('散步')).msg).toBe('社群已创建且有成员加入,请在社群中修改')
  expect((await mine.post('/api/community/member/change-to-quanzhu', member)).msg).toBe('success')
  expect((await create('散步')).msg).toBe('仅圈主可操作')
  expect(core.db.all('select name from community where communityId = ?', communityId)).toEqual([{ name: '跑步' }])
})

const forms = {
  dynamic: ['/api/dynamic/create', { type: 'text', categoryName: 'dynamic', content: '谁带伞?' }, { content: '谁带狗?' }],
  talk: ['/api/talk-group/create', { subject: '看海' }, { subject: '看山' }],
  party: ['/api/v3/party/create', party, { subject: '游泳' }],
  community: ['/api/community/create', { name: '跑步', avatar: '/a.jpg', enableCheck: '1' }, { feeState: 1, monthPrice: 30 }],
} as const
const forward = (targetType: string) => (targetId: string) => ({ type: 'forward', targetType, targetId })

it.each<[keyof typeof forms, string, (id: string, sessionId: string) => object, string]>([
  ['dynamic', '/api/dynamic/comment', (dynamicId) => ({ dynamicId, content: '我带' }), '动态已发布且有人互动,无法再修改'],
  ['dynamic', '/api/dynamic/create', forward('dynamic'), '动态已发布且有人互动,无法再修改'],
  ['dynamic', '/api/user/collect/doCollect', (sourceId) => ({ sourceId, sourceType: 'dynamic' }), '动态已发布且有人互动,无法再修改'],
  ['talk', '/api/talk-group/join', (id) => ({ id }), '群聊已创建且有人参与,请在群聊中修改'],
  ['talk', '/api/talk-group/like', (id) => ({ id }), '群聊已创建且有人参与,请在群聊中修改'],
  ['party', '/api/party/question/create', (partyId) => ({ partyId, content: '需要带伞吗' }), '活动已发布且有人提问,请在活动中修改'],
  ['party', '/api/v2/party/collect', (id) => ({ id }), '活动已发布且有人互动,请在活动中修改'],
  ['party', '/api/dynamic/create', (_, sessionId) => forward('party-session')(sessionId), '活动已发布且有人互动,请在活动中修改'],
  ['community', '/api/community/join', (communityId) => ({ communityId, form: {} }), '社群已创建且有人申请加入,请在社群中修改'],
])('corrects no %s that somebody else has taken part in by %s', async (table, path, said, msg) => {
  const { core } = serve()
  const [writer, reader] = core.db.all<{ userId: string }>('select userId from user where zorviMember = 1 order by userId')
    .map(({ userId }) => as(core, userId))
  const [create, body, change] = forms[table]
  const send = (changed = {}) => writer!.post(create, { ...body, ...changed, requestKey: 'a' })
  const latest = (field: string, from: string) => core.db.one<{ id: string }>(`select ${field} id from ${from} order by rowid desc`)!.id
  const first = await send()
  expect((await reader!.post(path, said(latest(`${table}Id`, table), latest('sessionId', 'partySession')))).msg).toBe('success')
  expect(await send(change)).toMatchObject({ msg })
  expect(await send()).toEqual(first)
})

it('keeps a comment where it was written, and makes another one of another text or place', async () => {
  const { core } = serve()
  const [one, other] = core.db.all<{ dynamicId: string }>("select dynamicId from dynamic where communityId = '' and privacy = 'all' limit 2") as { dynamicId: string }[]
  const { userId } = core.db.one<{ userId: string }>('select userId from user where userId not in (select targetId from block) order by userId')!
  const say = async (dynamicId: string, content: string) =>
    expect((await as(core, userId).post('/api/dynamic/comment', { dynamicId, content, requestKey: dynamicId + content })).msg).toBe('success')
  const said = () => core.db.all<{ dynamicId: string; content: string }>("select dynamicId, content from comment where content like '要带%' order by rowid")
  const [umbrella, dog] = ['要带伞吗', '要带狗吗']
  for (const given of [[one, umbrella], [one, dog], [other, umbrella], [one, umbrella]] as const) await say(given[0]!.dynamicId, given[1])
  expect(said()).toEqual([{ ...one, content: umbrella }, { ...one, content: dog }, { ...other, content: umbrella }])
})

it('counts what was asked to go as gone, also the second time', async () => {
  const { core } = serve()
  const find = (sql: string) => core.db.one<Record<string, string>>(sql)!
  const { userId, commentId } = find('select * from comment')
  const { owner, communityId, member } = find(`select owner.userId owner, communityId, other.userId member from communityMember owner
    join communityMember other using (communityId) where owner.role = 'quanzhu' and other.role = 'member'`)
  const site = find(`select userId owner, siteId, communityId from siteCommunity join site using (siteId)`)
  for (const [who, path, body] of [
    [site.owner!, '/api/site/remove', { siteId: site.siteId, communityId: site.communityId }],
    [userId, '/api/dynamic/delete-comment', { id: commentId }],
    [owner!, '/api/community/member/remove', { communityId, targetUserId: member }],
  ] as const) {
    for (let times = 0; times < 2; times++) expect(await as(core, who).post(path, body)).toMatchObject({ msg: 'success' })
  }
})
