/*
 * Follows a wish and the chat room that belongs to it through the API: creating, joining, removal,
 * applications, closing and questions. Each test starts from open, which serves a fresh core and
 * has the owner create one wish, and then plays the owner against a friend or a stranger. Rights
 * are mostly checked by the message of a refusal, followed by another look at the members or the
 * list.
 */
import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { people } from '../user/people'

/**
 * Three different seeded people, so that no one passes a check by also being the owner.
 */
const [owner, friend, stranger] = [people[6], people[1], people[20]].map((person) => person!.userId) as [string, string, string]

const open = async () => {
  const { core } = serve()
  const mine = as(core, owner)
  // The costs stand the wrong way round on purpose, and the requestKey is what marks a second
  // sending as the same wish.
  const wish = { subject: '一起去看海', privacy: 'public', costMin: '300', costMax: '100', startTime: '2027-05-01 18:30:00', requestKey: 'a' }
  const { talkId } = (await mine.post('/api/talk-group/create', wish)).data as { talkId: string }
  const members = async () =>
    ((await mine.post('/api/talk-group/member-list', { talkId })).data as { list: { userId: string }[] }).list.map(({ userId }) => userId)
  return { core, mine, talkId, wish, members }
}

it('opens one room for a wish that is sent twice, and lets its owner alone change it', async () => {
  const { core, mine, talkId, wish, members } = await open()
  // The same requestKey again returns the first talkId rather than making a second room.
  expect((await mine.post('/api/talk-group/create', wish)).data).toMatchObject({ talkId })
  expect(await members()).toEqual([owner])
  // Sends no requestKey, so each call stands for a new wish. A single space is taken as a subject;
  // an empty or absent one is not.
  const named = async (subject?: string) => (await mine.post('/api/talk-group/create', { subject })).msg
  expect([await named(' '), await named(''), await named()]).toEqual(['success', '请输入主题', '请输入主题'])
  expect(await as(core, friend).post('/api/talk-group/update', { talkId, subject: '我的了' })).toMatchObject({ msg: '仅群主可操作' })
  await mine.post('/api/talk-group/update', { talkId, subject: '去青岛看海' })
  // The costs come back in order and with two decimals, 100.00 to 300.00, and the start as
  // milliseconds of that local time.
  expect((await mine.get(`/api/talk-group/info/${talkId}`)).data)
    .toMatchObject({ subject: '去青岛看海', costMin: '100.00', costMax: '300.00', startTime: new Date('2027-05-01T18:30').getTime() })
  // The chat room goes by the wish's id, and its name follows the changed subject.
  expect((await mine.get(`/api/group-chat/info/${talkId}`)).data).toMatchObject({ name: '去青岛看海', dismiss: 1 })
})

it('lets people come and go, but whoever was removed asks first', async () => {
  const { core, mine, talkId, members } = await open()
  const guest = as(core, stranger)
  await guest.post('/api/talk-group/join', { id: talkId })
  expect(await members()).toEqual([owner, stranger])
  // The list names the owner too and ends in a comma: the owner stays, and the empty piece does no
  // harm.
  await mine.post('/api/talk-group/remove', { talkId, ids: `${owner},${stranger},` })
  expect(await members()).toEqual([owner])
  // After a removal, joining only leaves an application. The second try must not add another, as
  // the count below checks.
  await guest.post('/api/talk-group/join', { id: talkId })
  await guest.post('/api/talk-group/join', { id: talkId })
  expect(await members()).toEqual([owner])

  const waiting = core.db.all<{ recordId: string }>('select recordId from roomApplication where talkId = ?', talkId)
  expect(waiting).toHaveLength(1)
  const id = waiting[0]!.recordId
  expect(await as(core, friend).post('/api/party/check/ok', { id })).toMatchObject({ msg: '仅群主可操作' })
  expect(await mine.post('/api/party/check/ok', { id })).toMatchObject({ code: 200 })
  // An application is decided once; rejecting it after it was accepted changes nothing.
  expect(await mine.post('/api/party/check/reject', { id })).toMatchObject({ msg: '申请已处理' })
  expect(await members()).toEqual([owner, stranger])
  await guest.post('/api/talk-group/quit', { talkId })
  expect(await members()).toEqual([owner])
})

it('shows a room by its picture to whom an application tells of it, and by its owner without one', async () => {
  const { core, mine, talkId } = await open()
  const guest = as(core, stranger)
  const { avatar } = core.db.one<{ avatar: string }>('select avatar from user where userId = ?', owner)!
  // Puts things back before each round: with old applications gone and the stranger barred,
  // joining makes a new application instead of a member. The bar is still there in the second
  // round, hence 'or ignore'.
  const shown = async (groupAvatar: string) => {
    core.db.run('update chatGroup set groupAvatar = ? where groupId = ?', groupAvatar, talkId)
    core.db.run('delete from roomApplication where talkId = ?', talkId)
    core.db.run('insert or ignore into roomBarred values (?, ?)', talkId, stranger)
    await guest.post('/api/talk-group/join', { id: talkId })
    const first = async (path: string) => ((await mine.post(path, { pageNum: 1, pageSize: 1 })).data as { list: object[] }).list[0]
    // The same application is seen from two sides, the list of those waiting and the owner's
    // reminders, which name the picture differently.
    return [await first('/api/party/check/list-user'), await first('/api/info/remind-list')]
  }
  expect(await shown('/sea.jpg')).toMatchObject([{ cover: '/sea.jpg' }, { targetCover: '/sea.jpg' }])
  // Without a picture of its own, the room is shown by the owner's avatar in both.
  expect(await shown('')).toMatchObject([{ cover: avatar }, { targetCover: avatar }])
})

it('keeps a closed wish out of the lists, and a dissolved room shut', async () => {
  const { core, mine, talkId } = await open()
  // Read by somebody other than the owner, in a page large enough for the new wish to be on it.
  const listed = async () =>
    ((await as(core).post('/api/v2/index/talk-list', { pageSize: 100 })).data as { list: { talkId: string }[] }).list.some((row) => row.talkId === talkId)
  expect(await listed()).toBe(true)
  // Cancelling takes the wish out of the list but does not dissolve the room; that is a step of
  // its own below.
  await mine.post('/api/talk-group/cancel', { id: talkId })
  expect(await listed()).toBe(false)
  await as(core, friend).post('/api/talk-group/join', { id: talkId })
  expect(await as(core, friend).post('/api/group-chat/dismiss', { groupId: talkId })).toMatchObject({ msg: '仅群主可操作' })
  await mine.post('/api/group-chat/dismiss', { groupId: talkId })
  // Once the room is dissolved, nobody new gets in, and the refusal gives that as the reason.
  expect(await as(core, stranger).post('/api/talk-group/join', { id: talkId })).toMatchObject({ msg: '该群组已解散' })
})

it('answers each question once', async () => {
  const { core, mine, talkId } = await open()
  await as(core, friend).post('/api/talk-group/question/create', { talkId, content: '需要会游泳吗' })
  const read = async () => ((await mine.post('/api/talk-group/question/list', { talkId })).data as { list: { id: string }[] }).list[0]!
  const { id } = await read()
  // The friend asked the question, yet may not answer it.
  expect(await as(core, friend).post('/api/talk-group/question/reply', { id, content: '要' })).toMatchObject({ msg: '仅群主可回答' })
  await mine.post('/api/talk-group/question/reply', { id, content: '不用' })
  expect(await read()).toMatchObject({ replyState: 1, replyContent: '不用' })
  // A second answer is refused even from the owner, so the first one stands.
  expect(await mine.post('/api/talk-group/question/reply', { id, content: '要' })).toMatchObject({ msg: '该问题已回答' })
})

it('lists a wish that tells nothing but its subject', async () => {
  const { core, mine } = await open()
  // Everything but the subject is left out, so the optional fields have to be filled in by the
  // server.
  const { talkId } = (await mine.post('/api/talk-group/create', { subject: '随便走走' })).data as { talkId: string }
  const { list } = (await as(core).post('/api/v2/index/talk-list', { pageSize: 100 })).data as { list: object[] }
  expect(list).toContainEqual(expect.objectContaining({ talkId, address: '' }))
  // They come back as an empty text and an empty list, not as null.
  expect((await mine.get(`/api/talk-group/info/${talkId}`)).data).toMatchObject({ describe: '', resourceList: [] })
})
