import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { DynamicComment, DynamicInfo, DynamicPrivacy } from '@contracts/dynamic'
import { longest } from '@contracts/lengths'
import type { RemindInfo } from '@contracts/message'
import type { FavouriteRow } from '@contracts/user'
import type { Core } from '../core'
import { createParty } from '../party/party'
import { evening } from '../party/states/scene'
import { people } from '../user/people'
import { as, serve } from '../testing'
import { addDynamic } from './dynamic'

type Caller = ReturnType<typeof as>

const feed = async (caller: Caller, filters: object = { type: 'lately' }) =>
  (await caller.post('/api/find/dynamic-list', { pageNum: 1, pageSize: 100, ...filters })).data as PageResult<DynamicInfo>
const open = async (caller: Caller, dynamicId: string) =>
  (await caller.get(`/api/home-page/dynamic/${dynamicId}`)).data as DynamicInfo | null
const commentsOn = async (caller: Caller, dynamicId: string, posterOnly = false) =>
  (await caller.post('/api/home-page/dynamic-comment-list', { dynamicId, pageNum: 1, pageSize: 10, posterOnly })).data as PageResult<DynamicComment>
const reminders = async (caller: Caller) =>
  ((await caller.post('/api/info/remind-list', { pageNum: 1, pageSize: 10 })).data as PageResult<RemindInfo>).list
const favourites = async (caller: Caller) =>
  ((await caller.post('/api/user/collect/page', { pageNum: 1, pageSize: 10 })).data as PageResult<FavouriteRow>).list

interface Person { userId: string }

/** An author with a post, a reader, and a community of the author's. */
const meet = () => {
  const { core } = serve('empty')
  const found = core.transaction(() => core.enter('posts')) as
    { author: Person; reader: Person; communityId: string; dynamicId: string }
  return { ...found, core, write: as(core, found.author.userId), read: as(core, found.reader.userId) }
}

const join = (core: Core, communityId: string, userId: string, given: object = {}) =>
  core.db.insert('communityMember', { communityId, userId, role: 'member', nickname: '', ...given })

it('opens every post of the square to a visitor, with its comments and what it points at', async () => {
  const { core } = serve()
  const visitor = as(core)
  const { list } = await feed(visitor)
  expect(list.length).toBeGreaterThan(45)
  const paths = {
    'dynamic': '/api/home-page/dynamic/', 'article': '/api/home-page/dynamic/', 'user': '/api/home-page/user/',
    'party': '/api/v2/party/info-forward/', 'party-session': '/api/session/info-forward/', 'site': '/api/site/info-forward/',
    'community': '/api/community/info-forward/', 'talk': '/api/talk-group/info-forward/', 'pintuan': '/api/party-group/info/',
    'zorvi-card': '/api/promote/zorvi-card/info/',
  }
  for (const row of list) {
    expect(await open(visitor, row.dynamicId)).toEqual(row)
    expect((await commentsOn(visitor, row.dynamicId)).total).toBe(row.commentNum)
    if (row.targetType) expect((await visitor.get(paths[row.targetType] + row.targetId)).data).toBeTruthy()
  }
  expect(new Set(list.map(({ targetType }) => targetType).filter(Boolean))).toEqual(new Set(Object.keys(paths)))
  expect(new Set(list.map(({ type }) => type))).toEqual(new Set(['text', 'image', 'video', 'link', 'forward']))
})

it('shows a post to those it is meant for, in every list, by its address and to whoever wants to act on it', async () => {
  const { core, author, communityId, reader: stranger } = meet()
  const [fan, friend, member] = ['4', '6', '8'].map((userId) => ({ userId }))
  core.transaction(() => {
    for (const { userId } of [fan, friend, member]) core.db.insert('user', { userId, nickname: userId, tag: '', birthday: '' })
    for (const [userId, targetId] of [[fan, author], [friend, author], [author, friend]].map((pair) => pair.map((one) => one.userId))) {
      core.db.insert('follow', { userId, targetId, createTime: 0 })
    }
    join(core, communityId, member.userId)
  })
  const viewers = { author, friend, fan, member, stranger, visitor: { userId: '' } }

  const expected: [privacy: DynamicPrivacy, place: 'square' | 'community' | 'inside', seenBy: string][] = [
    ['all', 'square', 'author friend fan member stranger visitor'],
    ['fans-can', 'square', 'author friend fan'],
    ['fans-follow', 'square', 'author friend'],
    ['only-me', 'square', 'author'],
    ['all', 'community', 'author friend fan member stranger visitor'],
    ['community-can', 'community', 'author member'],
    ['fans-can', 'community', 'author friend fan'],
    ['only-me', 'community', 'author'],
    ['all', 'inside', 'author member'],
    ['community-can', 'inside', 'author member'],
    ['fans-can', 'inside', 'author'],
  ]
  for (const [privacy, place, seenBy] of expected) {
    const dynamicId = core.transaction(() => addDynamic(core, {
      userId: author.userId, content: '悄悄话', privacy,
      communityId: place === 'square' ? '' : communityId,
      publicShowState: Number(place !== 'inside'),
    }))
    for (const [name, { userId }] of Object.entries(viewers)) {
      const caller = as(core, userId)
      const isSeen = seenBy.split(' ').includes(name)
      const has = ({ list }: PageResult<DynamicInfo>) => list.some((row) => row.dynamicId === dynamicId)
      const seen = [
        has(await feed(caller)),
        has(await feed(caller, { keywords: '悄悄' })),
        has((await caller.post('/api/home-page/user-dynamic', { userId: author.userId, pageNum: 1, pageSize: 50 })).data),
        !!(await open(caller, dynamicId)),
        ...(place === 'square' ? [] : [
          has((await caller.post('/api/home-page/community/dynamic-list', { communityId, type: 'lately', pageNum: 1, pageSize: 50 })).data),
        ]),
      ]
      expect([name, privacy, place, ...seen]).toEqual([name, privacy, place, ...seen.map(() => isSeen)])
      if (!userId || isSeen) continue
      for (const [path, body] of [
        ['/api/dynamic/like', { id: dynamicId }],
        ['/api/dynamic/forward', { id: dynamicId }],
        ['/api/dynamic/comment', { dynamicId, content: '你好', resourceList: [] }],
        ['/api/user/collect/doCollect', { sourceId: dynamicId, sourceType: 'dynamic' }],
        ['/api/dynamic/create', { categoryName: 'dynamic', type: 'forward', targetType: 'dynamic', targetId: dynamicId }],
      ] as const) expect([path, (await caller.post(path, body)).code]).toEqual([path, 404])
    }
  }
})

it('leaves out a post without words for whom its party or room is not: to them it would be empty', async () => {
  const { core, write, read, author: { userId }, communityId } = meet()
  const inside = { communityId, privacy: 'community-can' as const }
  const { partyId, sessionIds } = core.transaction(() => {
    core.db.insert('user', { userId: '8', nickname: '8', tag: '', birthday: '' })
    join(core, communityId, '8')
    return createParty(core, { userId, subject: '内部局', ...inside }, [evening(core)])
  })
  const { talkId } = (await write.post('/api/talk-group/create', { subject: '内部群', ...inside })).data as { talkId: string }
  const viewers = [write, as(core, '8'), read, as(core)]
  for (const [targetType, targetId] of [['party', partyId], ['party-session', sessionIds[0]], ['talk', talkId]]) {
    for (const [content, seen] of [['', [true, true, false, false]], ['欢迎加入我们', [true, true, true, true]]] as const) {
      await write.post('/api/dynamic/create', { categoryName: 'dynamic', type: 'forward', targetType, targetId, content })
      const lists = await Promise.all(viewers.map((viewer) => feed(viewer)))
      expect([targetType, ...lists.map(({ list }) => list.some((row) => row.targetId === targetId && row.content === content))])
        .toEqual([targetType, ...seen])
    }
  }
})

it('lets two people talk under a post, and tells each of them once', async () => {
  const { write, read, author, reader, dynamicId } = meet()
  expect((await read.post('/api/dynamic/comment', { dynamicId, content: '', resourceList: [] })).msg).toBe('评论不能为空')
  // Sent again for want of an answer, it is still one comment.
  const said = { dynamicId, content: '在哪里拍的?', resourceList: [], requestKey: 'a' }
  for (let times = 0; times < 2; times++) await read.post('/api/dynamic/comment', said)
  const { list: [comment, ...others] } = await commentsOn(write, dynamicId)
  expect(others).toEqual([])
  expect(comment).toMatchObject({ userId: reader.userId, content: '在哪里拍的?', like: 0, replyNum: 0 })
  expect((await commentsOn(write, dynamicId, true)).total).toBe(0)

  const reply = { commentId: comment.commentId, replyId: '', resourceList: [] }
  expect((await write.post('/api/dynamic/comment-reply', { ...reply, content: '字'.repeat(151) })).msg).toBe('评论最多150字')
  for (let number = 1; number <= 6; number++) await write.post('/api/dynamic/comment-reply', { ...reply, content: `第${number}句` })
  await write.post('/api/dynamic/comment-like', { id: comment.commentId })
  const { list: [answered], total } = await commentsOn(read, dynamicId)
  expect(answered).toMatchObject({ likeNum: 1, like: 0, replyNum: 6 })
  expect(answered.replyList.map(({ content }) => content)).toEqual(['第1句', '第2句', '第3句', '第4句', '第5句'])
  expect(total).toBe((await open(read, dynamicId))!.commentNum)

  await read.post('/api/dynamic/comment-reply', { ...reply, replyId: answered.replyList[0].replyId, content: '明白' })
  const { data } = await read.post('/api/home-page/dynamic-reply-list', { commentId: comment.commentId, pageNum: 2, pageSize: 5 })
  expect(data).toMatchObject({ total: 7, list: [{}, { content: '明白', targetUserId: author.userId, targetNickname: '写字的小林' }] })

  // Liked, taken back, liked again: told once.
  for (let round = 0; round < 3; round++) await read.post('/api/dynamic/like', { id: dynamicId })
  expect(await open(read, dynamicId)).toMatchObject({ like: 1, likeNum: 1 })
  expect((await reminders(write)).map(({ targetType, action }) => `${targetType} ${action}`))
    .toEqual(['dynamic like', 'dynamic-comment reply', 'dynamic comment'])
  expect((await reminders(write)).at(-1)).toMatchObject({ content: '评论了您的动态: 在哪里拍的?' })
  expect(JSON.parse((await reminders(write))[0].extra)).toEqual({ dynamicId })
  expect((await reminders(read)).filter(({ action }) => action === 'like')).toHaveLength(1)

  // Only one's own words can be taken back, and a comment takes its replies along.
  expect((await write.post('/api/dynamic/delete-comment', { id: comment.commentId })).code).toBe(500)
  expect((await read.post('/api/dynamic/delete-reply', { id: answered.replyList[0].replyId })).code).toBe(500)
  await read.post('/api/dynamic/delete-comment', { id: comment.commentId })
  expect(await commentsOn(write, dynamicId)).toMatchObject({ total: 0 })
})

it('refuses the words of whoever is blocked', async () => {
  const { write, read, reader, dynamicId } = meet()
  await write.post('/api/user/black/create', { id: reader.userId })
  const said = { dynamicId, content: '你好', resourceList: [] }
  expect((await read.post('/api/dynamic/comment', said)).code).toBe(500)
  await write.post('/api/user/black/remove', { id: reader.userId })
  expect((await read.post('/api/dynamic/comment', said)).code).toBe(200)
})

it('keeps an article as one favourite under both of its names, and forgets it with the article', async () => {
  const { write, read, dynamicId: post } = meet()
  const article = {
    categoryName: 'article', type: 'text', title: '晚霞', contentHtml: '<h3>一</h3><p>看&nbsp;天</p><script>x</script>',
    resourceList: [{ type: 'image', url: '/local/art/sea/1.jpg', name: '1', scaling: '1200,900' }],
  }
  expect((await write.post('/api/dynamic/create', { ...article, resourceList: [] })).msg).toBe('请选择封面')
  await write.post('/api/dynamic/create', article)
  const { list: [{ dynamicId, content }] } = await feed(read, { type: 'article' })
  expect(content).toBe('一\n看 天')

  await read.post('/api/user/collect/doCollect', { sourceId: dynamicId, sourceType: 'dynamic' })
  expect(await favourites(read)).toMatchObject([{ sourceType: 'article', sourceId: dynamicId, subject: '晚霞' }])
  expect((await open(read, dynamicId))).toMatchObject({ collected: 1, collectNum: 1 })
  await read.post('/api/user/collect/doCollect', { sourceId: dynamicId, sourceType: 'article' })
  expect(await favourites(read)).toEqual([])

  for (const sourceId of [dynamicId, post]) await read.post('/api/user/collect/doCollect', { sourceId, sourceType: 'dynamic' })
  expect((await read.post('/api/dynamic/delete', { id: dynamicId })).code).toBe(500)
  await write.post('/api/dynamic/delete', { id: dynamicId })
  expect(await open(write, dynamicId)).toBeNull()
  expect(await favourites(read)).toMatchObject([{ sourceId: post }])
  expect((await read.get('/api/user/count-info')).data).toMatchObject({ collectNum: 1 })
})

it('counts each forward, and leaves an empty card once the original is gone', async () => {
  const { write, read, dynamicId } = meet()
  await read.post('/api/dynamic/create', { categoryName: 'dynamic', type: 'forward', targetType: 'dynamic', targetId: dynamicId })
  await read.post('/api/dynamic/forward', { id: dynamicId })
  expect(await open(write, dynamicId)).toMatchObject({ forwardNum: 2 })
  await write.post('/api/dynamic/delete', { id: dynamicId })
  const { list: [forward] } = await feed(read, { type: 'follow' })
  expect(forward).toMatchObject({ type: 'forward', targetId: dynamicId })
  expect(await read.get(`/api/home-page/dynamic/${forward.targetId}`)).toMatchObject({ code: 200, data: null })
})

it('lets only those publish in a community, and pass on from it, whom its managers allow', async () => {
  const { core, read, reader: { userId }, communityId, write } = meet()
  const rule = (column: string, value: string | number) =>
    core.transaction(() => core.db.run(`update community set ${column} = ? where communityId = ?`, value, communityId))
  const member = (column: string, value: string | number) =>
    core.transaction(() => core.db.run(`update communityMember set ${column} = ? where userId = ?`, value, userId))
  const publish = async (given: object = {}) =>
    (await read.post('/api/dynamic/create', { categoryName: 'dynamic', type: 'text', content: '你好', communityId, ...given })).msg
  const target = async () => (await read.get(`/api/community/info-drafts/${communityId}`)).data
  const forward = { communityId: '', type: 'forward', targetType: 'community', targetId: communityId }

  expect(await publish()).toBe('您还没有加入该社群')
  expect(await publish(forward)).toBe('您暂无转发该社群权限,请先加入该社群')
  expect(await target()).toBeNull()
  core.transaction(() => join(core, communityId, userId, { joinTime: core.now() }))
  expect(await target()).toEqual({ communityId, shareState: 1 })

  rule('oneDayPublishState', 1)
  expect([await publish(), await target()]).toEqual(['需加入24小时后可在该社群发布', null])
  member('joinTime', core.now() - 25 * 3_600_000)
  expect(await publish()).toBe('success')
  rule('publish', 'admin-or-special')
  expect([await publish(), await target()]).toEqual(['管理员暂未开放发布权限', null])
  member('role', 'special')
  expect(await publish()).toBe('success')
  member('forbiddenState', 1)
  expect(await publish()).toBe('管理员暂未开放发布权限')
  member('forbiddenState', 0)
  member('role', 'member')
  rule('publish', 'all')

  rule('shareState', 0)
  expect(await publish(forward)).toBe('所关联社群暂未开放转发分享权限')
  member('role', 'admin')
  expect(await publish(forward)).toBe('success')
  expect((await read.get(`/api/community/forward-auth/${communityId}`)).data).toEqual({ member: 1, state: 1 })
  member('role', 'member')
  await publish({ content: '只在群里说' })
  rule('privacy', 'private')
  await publish({ content: '只在群里说', publicShowState: 1 })
  expect((await feed(as(core), { keywords: '只在群里说' })).total).toBe(0)
  expect((await feed(write, { keywords: '只在群里说' })).list.map(({ privacy }) => privacy)).toEqual(['community-can', 'all'])
})

it('orders and narrows the feeds', async () => {
  const { core } = serve()
  const viewer = people[2].userId
  const caller = as(core, viewer)
  const followed = core.db.all<{ targetId: string }>('select targetId from follow where userId = ?', viewer).map(({ targetId }) => targetId)
  const { list: own } = await feed(caller, { type: 'follow' })
  expect(own.some(({ userId }) => userId === viewer)).toBe(true)
  expect(own.every(({ userId }) => userId === viewer || followed.includes(userId))).toBe(true)

  const likes = (await feed(caller, { type: 'recommend' })).list.map(({ likeNum }) => likeNum)
  expect(likes).toEqual([...likes].sort((one, other) => other - one))
  // An order nobody knows, one that every record has included, is the usual one.
  expect(await feed(caller, { type: 'constructor' })).toEqual(await feed(caller))
  const { list: answered } = await feed(caller, { type: 'comment' })
  expect(answered.findIndex(({ commentNum }) => !commentNum)).toBeGreaterThan(answered.findLastIndex(({ commentNum }) => commentNum))
  expect(new Set((await feed(caller, { type: 'article' })).list.map(({ categoryName }) => categoryName))).toEqual(new Set(['article']))
  expect(new Set((await feed(caller, { sex: 'female', ageMin: 25 })).list.map(({ sex }) => sex))).toEqual(new Set(['female']))
})

it('finds communities and parties by a word', async () => {
  const { core } = serve()
  const search = async (what: string, body: object) =>
    ((await as(core).post(`/api/search/${what}-list`, { pageNum: 1, pageSize: 50, ...body })).data as PageResult<{ name: string; subject: string }>).list
  const siteId = core.db.one<{ siteId: string }>("select siteId from site where name = '手作生活'")!.siteId
  expect((await search('community', { keyword: '咖啡' })).map(({ name }) => name)).toEqual(['手冲研究所'])
  expect((await search('community', { keyword: '', siteId })).map(({ name }) => name).sort()).toEqual(['周末去看展', '泥巴与釉'])
  expect((await search('party', { keyword: 'luna' })).map(({ subject }) => subject)).toEqual([expect.stringContaining('Luna Chen')])
})

it('offers the parties that one hosts, joined, or finds, to be recommended', async () => {
  const { core } = serve()
  const host = people[1].userId
  const choices = async (body: object) =>
    ((await as(core, host).post('/api/user/party/manage-list-forward', { pageNum: 1, pageSize: 100, keyword: '', ...body })).data as PageResult<{ targetId: string }>).list
      .map(({ targetId }) => core.db.one<{ userId: string }>('select userId from party where partyId = ?', targetId)!.userId === host)
  const [own, joined, all] = [await choices({ role: 'master' }), await choices({ role: 'member' }), await choices({})]
  expect([own.length > 0, own.every(Boolean), joined.length > 0, joined.some(Boolean)]).toEqual([true, true, true, false])
  expect(all.slice(0, own.length)).toEqual(own)
  expect(all.length).toBeGreaterThan(own.length + joined.length)
})

it('offers no party that is refused once the post is written, unless its community says so when it is chosen', async () => {
  const { core } = serve()
  const writer = as(core, people[9].userId)
  const offered = { role: '', type: 'recommend', pageNum: 1, pageSize: 40 }
  const { list } = (await writer.post('/api/v2/index/party-list', offered)).data as PageResult<{ partyId: string; communityId: string }>
  const ends = await Promise.all(list.map(async ({ partyId, communityId }) => {
    const { code } = await writer.post('/api/dynamic/create', { type: 'forward', targetType: 'party', targetId: partyId })
    const right = communityId ? (await writer.get(`/api/community/forward-auth/${communityId}`)).data : { member: 1, state: 1 }
    return [code, right]
  }))
  expect(new Set(ends.map((end) => JSON.stringify(end)))).toEqual(new Set(['[200,{"member":1,"state":1}]', '[500,{"member":1,"state":0}]']))
})

it('lists tell how a long article begins, and its page the whole', async () => {
  const { core, read } = meet()
  const { dynamicId, author } = core.transaction(() => core.enter('long-texts')) as { dynamicId: string; author: Person }
  const whole = (await open(read, dynamicId))!
  expect(whole.contentHtml.length).toBeGreaterThan(300_000)
  const [row] = (await feed(read)).list
  expect(row).toMatchObject({ dynamicId, contentHtml: '', content: `${whole.content.slice(0, longest.post)}...` })
  const article = { categoryName: 'article', type: 'text', title: '长文', contentHtml: whole.contentHtml, resourceList: [] }
  expect((await as(core, author.userId).post('/api/dynamic/create', article)).msg).toBe('内容太长')
})
