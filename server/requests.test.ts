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

/** Everything that a person makes: an answer lost is one thing, a correction takes its place, and meant twice is two. */
it.each([
  ['party', '/api/v3/party/create', party, 'subject'],
  ['talk', '/api/talk-group/create', { subject: '去看海', resourceList }, 'subject'],
  ['community', '/api/community/create', { name: '跑步', avatar: '/a.jpg', websiteSuffix: 'running', resourceList, tag: '跑步' }, 'name'],
  ['dynamic', '/api/dynamic/create', { type: 'text', categoryName: 'dynamic', content: '晨跑' }, 'content'],
  ['ownTag', '/api/user/custom-tag/create', { name: '带伞来' }, 'name'],
  ['feedback', '/api/feed-back/create', { content: '希望可以按天气找活动', resourceList: [] }, 'content'],
])('makes one %s of one request, however often it is sent', async (table, path, body, field) => {
  const { core } = serve()
  const { userId } = core.db.one<{ userId: string }>('select userId from user where phone = ?', host)!
  const mine = as(core, userId)
  const names = () => core.db.all<Record<string, string>>(`select * from ${table}`).map((row) => row[field])
  const before = names().length
  const send = async (requestKey: string, change = {}) => {
    const { code, msg, data } = await mine.post(path, { ...body, ...change, requestKey })
    expect([code, msg]).toEqual([200, 'success'])
    return data as object | null
  }
  const first = await send('a')
  expect(await send('a')).toEqual(first)
  expect(names()).toHaveLength(before + 1)
  // A tag's answer says its name, too.
  expect({ ...(await send('a', { [field]: '改过的内容' })), name: '' }).toEqual({ ...first, name: '' })
  expect(names()).toHaveLength(before + 1)
  expect(names()).toContain('改过的内容')
  await send('b', { websiteSuffix: '' })
  expect(names()).toHaveLength(before + 2)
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

it('corrects a question until it is answered, and then asks another one', async () => {
  const { core } = serve()
  const { partyId, userId: owner } = core.db.one<{ partyId: string; userId: string }>("select partyId, userId from party where privacy = 'public'")!
  const { userId } = core.db.one<{ userId: string }>(`select userId from user where userId <> ?
    and userId not in (select targetId from block where userId = ?)`, owner, owner)!
  const ask = async (content: string) =>
    (await as(core, userId).post('/api/party/question/create', { partyId, content, id: 0, requestKey: 'a' })).data as { id: string }
  const { id } = await ask('需要带伞吗')
  expect((await ask('需要自己带伞吗')).id).toBe(id)
  for (const content of ['不用自己带', '不用,我们有伞']) {
    expect((await as(core, owner).post('/api/party/question/reply', { partyId, id, content, requestKey: 'b' })).code).toBe(200)
  }
  expect((await ask('结束后有车吗')).id).not.toBe(id)
  expect(core.db.all('select content, replyContent from question where userId = ? and partyId = ? order by id desc limit 2', userId, partyId)).toEqual([
    { content: '结束后有车吗', replyContent: '' }, { content: '需要自己带伞吗', replyContent: '不用,我们有伞' },
  ])
  const told = 'select 1 from reminder where userId = ? and senderId = ? and action = ? and targetId = ?'
  expect(core.db.all(told, userId, owner, 'reply', partyId)).toHaveLength(1)
})

/** What managers make for their community or site, each by the tables that say who runs it. */
it.each([
  ['communityLink', '/api/community-top/manage/link-top', 'communityId', { link: 'https://a.cn', title: '旧', describe: 'a' }, 'title'],
  ['communityWindow', '/api/community/show-window/create', 'communityId', { link: 'https://a.cn', title: '旧', cover: '/a' }, 'title'],
  ['communityCustomTitle', '/api/community/title/custom-create', 'communityId', { name: '旧', role: 'special' }, 'name'],
  ['siteNotice', '/api/site/notice/create', 'siteId', { content: '旧' }, 'content'],
])('keeps a %s from whoever made it and runs another place by now', async (table, path, home, body, field) => {
  const { core } = serve()
  const { db } = core
  const { userId } = db.one<{ userId: string }>('select userId from user')!
  const [left, own] = db.all<Record<string, string>>(`select ${home} from ${home.slice(0, -2)} order by ${home}`).map((row) => row[home]!)
  const run = (place: string, isRunning: boolean) => {
    if (home === 'siteId') return db.run('update site set userId = ? where siteId = ?', isRunning ? userId : '', place)
    db.run('delete from communityMember where communityId = ? and userId = ?', place, userId)
    if (isRunning) db.insert('communityMember', { communityId: place, userId, role: 'admin' })
  }
  const send = (place: string, text: string) => as(core, userId).post(path, { ...body, [home]: place, [field]: text, requestKey: 'a' })
  const made = () => db.all(`select ${home}, ${field} from ${table} where ${field} in ('旧', '新')`)
  run(left!, true)
  expect((await send(left!, '旧')).code).toBe(200)
  run(left!, false)
  run(own!, true)
  // Who has only lost the answer gets it.
  expect((await send(left!, '旧')).code).toBe(200)
  for (const place of [left!, own!]) expect((await send(place, '新')).code).not.toBe(200)
  expect(made()).toEqual([{ [home]: left, [field]: '旧' }])
})
