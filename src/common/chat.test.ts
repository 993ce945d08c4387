import start from '@sqlite.org/sqlite-wasm'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { ChatMessage, LocalMessage } from '@contracts/chat'
import { connect } from '@/api/calls'
import { createEngine, type Statement } from '@/platform/sqlite.engine'
import { bus } from '@/runtime'
import { fetchOlder, rongIM } from './incoming'
import { completeNames } from './names'
import { SQLite } from './sqlite'

const world = vi.hoisted(() => ({
  user: { userId: '7', nickname: '阿澈', avatar: 'me.jpg' },
  /** What the backend knows; anything else fails. */
  backend: {} as Record<string, object>,
  people: {} as Record<string, object>,
  hanging: undefined as Promise<void> | undefined,
  unread: () => Promise.resolve(3),
  receive: (() => false) as (message: ChatMessage) => Promise<boolean> | boolean,
  badges: 0,
  /** Transactions that change something. */
  writes: 0,
  older: [] as ChatMessage[],
  /** What was deleted while there was no connection. */
  untoldReads: undefined as object[] | undefined,
  log: [] as string[],
}))

vi.mock('./session', () => ({ getUserInfo: () => world.user, getUserId: () => world.user.userId }))
vi.mock('@/platform/storage', () => ({ storage: { get: (key: string) => (key === 'rongToken' ? { token: 't' } : key === 'untoldReads' ? world.untoldReads : undefined), keys: () => [], set() {}, remove() {} } }))
vi.mock('@/runtime', async () => ({ ...(await vi.importActual('@/runtime/bus')), showToast: vi.fn() }))
vi.mock('./im', () => ({
  rong: {
    init: () => true,
    setListener: (listener: { ReceiveMessage: typeof world.receive }) => (world.receive = listener.ReceiveMessage),
    getUserRead: (id: string) => (id ? world.unread() : Promise.resolve(0)),
    getOlderMessages: async () => ({ list: world.older, hasMore: true }),
    setTabBarBadge: async () => void world.badges++,
  },
}))
vi.mock('@/platform/sqlite', () => {
  const library = start()
  const engine = createEngine(async () => new (await library).oo1.DB(':memory:'))
  let open = ''
  const run = async (statements: Statement[]) => {
    if (!open) throw new Error('not open')
    if (statements.some(({ sql }) => !sql.startsWith('SELECT'))) world.writes++
    return engine({ path: open, statements })
  }
  return {
    sqlite: {
      open: async (_name: string, path: string) => {
        world.log.push(`open ${path}`)
        open = path
      },
      close: async () => {
        world.log.push(`close ${open}`)
        open = ''
      },
      transaction: (_name: string, statements: Statement[]) => run(statements),
    },
  }
})

connect({
  get: async (path) => {
    // The first request takes longest.
    await new Promise((resolve) => setTimeout(resolve, path.includes('slow') ? 30 : 0))
    if (path.includes('hanging')) await world.hanging
    const ids = path.split('batch-avatar-info/')[1]?.split(',')
    if (ids) return ids.flatMap((userId) => (world.people[userId] ? [{ userId, ...world.people[userId] }] : [])) as never
    if (!world.backend[path]) throw new Error('no answer')
    return world.backend[path] as never
  },
  post: async () => undefined as never,
  make: async () => undefined as never,
})

const rows = <T>(table: string) => SQLite.executeSQL<T & Record<string, unknown>>(`SELECT * FROM ${table} ORDER BY id`)

const local = (given: Partial<LocalMessage> = {}): LocalMessage => ({
  chatId: 0, groupId: '', talkId: '', groupAvatar: '', groupName: '', userId: '7', toId: '8', toAvatar: 'b.jpg',
  toName: '小满', isMy: 0, type: 1, messageType: 'RC:TxtMsg', createTime: 1, sentTime: ++time, content: 'hi',
  duration: '', imageUri: '', remoteUrl: '', anmitionPlay: false, ...given,
})

let time = 1_800_000_000_000
let person = 100

beforeEach(() => {
  world.user = { ...world.user, userId: String(++person) }
  world.people = { 8: { nickname: '小满', avatar: 'b.jpg' }, 9: { nickname: '一粟', avatar: 'c.jpg' } }
  world.backend = { '/api/group-chat/info/g1': { groupId: 'g1', name: '周末徒步', groupAvatar: 'g.jpg' } }
  world.unread = () => Promise.resolve(3)
  world.log = []
  SQLite.init()
})
afterEach(() => vi.restoreAllMocks())

describe('the chat database', () => {
  it('opens a file for each person, after closing the former one, before any statement runs', async () => {
    const first = SQLite.dbPath
    expect(first).toBe(`_doc/velmora/velmoraDB-${world.user.userId}dev.db`)
    await SQLite.setCreateMessage(world.user, local())
    world.user = { ...world.user, userId: 'other' }
    SQLite.init()
    expect(await rows('tb_message')).toEqual([])
    expect(world.log.slice(-2)).toEqual([`close ${first}`, 'open _doc/velmora/velmoraDB-otherdev.db'])
    // A message can come before the next person's file was asked for.
    world.user = { ...world.user, userId: 'third' }
    await SQLite.setCreateMessage(world.user, local())
    expect(await rows('tb_message')).toHaveLength(1)
    expect(world.log.at(-1)).toBe('open _doc/velmora/velmoraDB-thirddev.db')
  })

  it('keeps one row for a conversation, however many messages come at once', async () => {
    const texts = [`it's "quoted"`, 'two', 'three']
    await Promise.all(texts.map((content) => SQLite.setCreateMessage(world.user, local({ content }))))
    expect(await rows('tb_chat')).toMatchObject([{ toId: '8', toName: '小满', type: '1', content: 'three', groupId: '' }])
    expect((await rows('tb_message')).map(({ content }) => content)).toEqual(texts)
  })

  it('keeps what is written at one moment in one go, and never past what was asked for in between', async () => {
    await rows('tb_chat')
    world.writes = 0
    const write = (toId: string) => SQLite.setCreateMessages(world.user, [local({ toId })])
    const [, , , between] = await Promise.all([write('1'), write('2'), SQLite.setUnsent('a', '{}'), rows('tb_message'), write('3')])
    expect(between).toHaveLength(2)
    expect(world.writes).toBe(2)
    await write('4')
    expect(await rows('tb_message')).toHaveLength(4)
    expect(await SQLite.executeSQL('SELECT messageUId FROM tb_outgoing')).toEqual([{ messageUId: 'a' }])
  })

  it('stores each kind of record as its pages look for it', async () => {
    const untyped = local({ type: '', toId: '20' })
    const group = local({ type: 3, groupId: 'g1', talkId: 'g1', groupName: '周末徒步', groupAvatar: 'g.jpg' })
    const system = local({ type: 6, toId: '' })
    const picture = local({ toId: '21', messageType: 'RC:ImgMsg', content: 'thumbnail' })
    const quoted = local({ toId: '22', content: '小满申请加入您的群聊' })
    const application = local({ type: 6, toId: '', content: '小满申请加入您的群聊' })
    for (const record of [untyped, group, system, picture, quoted, application]) {
      await SQLite.setCreateMessage(world.user, record)
    }
    expect(await rows('tb_chat')).toMatchObject([
      { toId: '20', type: '1' },
      { toId: 'g1', toName: '周末徒步', toAvatar: 'g.jpg', groupId: 'g1', talkId: 'g1', type: '3' },
      { toId: '6', groupId: '6', talkId: '6', type: '6', content: '小满申请加入您的群聊' },
      { toId: '21', content: '' },
      { toId: '22', content: '小满申请加入您的群聊' },
    ])
    expect(system).toMatchObject({ toId: 6, groupId: 6, talkId: 6 })
    const messages = await rows('tb_message')
    expect(messages.map(({ toId }) => toId)).toEqual(['20', expect.anything(), '6', '21', '22'])
    expect(messages[3]).toMatchObject({ content: 'thumbnail', userName: '阿澈', userAvatar: 'me.jpg', isRead: 0, chatId: 0 })
  })

  it('deletes a conversation with what was said in it, whatever comes meanwhile', async () => {
    const group = { type: 3, toId: '5', groupId: 'g1', talkId: 'g1' }
    for (const record of [local(), local({ toId: '9' }), local(group), local({ type: 6, toId: '' })]) {
      await SQLite.setCreateMessage(world.user, record)
    }
    // What is stored while it goes either goes with it or stands in a conversation of its own.
    await Promise.all([
      SQLite.setCreateMessage(world.user, local({ content: 'before' })),
      SQLite.deleteConversation(1, '8'),
      SQLite.setCreateMessage(world.user, local({ content: 'after' })),
    ])
    const left = async (table: string) => (await rows(table)).map(({ toId, content }) => [toId, content])
    expect((await left('tb_chat')).at(-1)).toEqual(['8', 'after'])
    expect((await left('tb_message')).filter(([toId]) => toId === '8')).toEqual([['8', 'after']])
    await SQLite.deleteConversation(3, 'g1')
    await SQLite.deleteConversation(6, '6')
    expect((await left('tb_chat')).map(([toId]) => toId)).toEqual(['9', '8'])
    // The notices themselves stay.
    expect((await left('tb_message')).map(([toId]) => toId)).toEqual(['9', '6', '8'])
  })

  it('adds a chat room once', async () => {
    const room = {
      userId: world.user.userId, groupId: 't1', type: 3, createTime: 1, sentTime: 2,
      groupName: '许愿', groupAvatar: 'w.jpg', content: '', messageType: 'RC:TxtMsg',
    }
    await Promise.all([SQLite.setCreateChatTalk(room), SQLite.setCreateChatTalk(room)])
    expect(await rows('tb_chat')).toMatchObject([{ toId: 't1', talkId: 't1', toName: '许愿' }])
  })

  it('logs and passes on what a statement fails with', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    await expect(SQLite.executeSQL('SELECT * FROM nothing')).rejects.toThrow('nothing')
    expect(log).toHaveBeenCalledWith('失败:', expect.stringContaining('nothing'))
  })
})

describe('incoming messages', () => {
  const message = (given: Partial<ChatMessage> = {}): ChatMessage => ({
    messageUId: String(++time), ownerId: world.user.userId, type: 1, targetId: '8', senderUserId: '8',
    messageType: 'RC:TxtMsg', content: { content: 'hi' }, sentTime: time, ...given,
  })
  const group = { type: 3, targetId: 'g1' }

  beforeEach(() => rongIM())

  it.each<[string, Partial<ChatMessage>, Partial<LocalMessage>]>([
    ['a private text', {}, { toId: '8', toName: '小满', isMy: 0, content: 'hi', readCount: 3, groupId: '' }],
    ['a text in a group', { ...group, senderUserId: '9' },
      { toId: '9', toName: '一粟', groupId: 'g1', talkId: 'g1', groupName: '周末徒步', groupAvatar: 'g.jpg' }],
    ['a system notice', { type: 6, content: { content: '申请报名' } }, { toId: 6, content: '小满-申请报名', readCount: 0 }],
    ['a custom card', { messageType: 'QVT:User', content: { userId: '9' } }, { content: '{"userId":"9"}', duration: '' }],
    ['a recording', { messageType: 'RC:HQVCMsg', content: { content: 'v.mp3', remoteUrl: 'v.mp3', duration: 5 } },
      { content: 'v.mp3', remoteUrl: 'v.mp3', duration: 5 }],
    ['a recording whose length is none', { messageType: 'RC:HQVCMsg', content: { content: 'v.mp3', duration: { a: 1 } } }, { content: 'v.mp3', duration: '' }],
    ['a new member', { ...group, messageType: 'RC:GrpNtf', content: { operation: 'Add' } }, { content: '小满 加入群组' }],
    ['a member who left',
      { ...group, messageType: 'RC:GrpNtf', content: { operation: 'Quit', message: '退出', data: { operatorNickname: '柚子' } } },
      { content: '柚子 退出' }],
  ])('builds, stores and announces %s', async (_, given, expected) => {
    const heard: unknown[] = []
    const off = ['messagePage_Info', 'talkPage_Info', 'partyGroupPage_Info', 'groupPage_Info', 'chatPage_Info'].map(
      (name) => bus.on<{ init: string; data: LocalMessage }>(name, ({ init, data }) => {
        expect(data).toMatchObject(expected)
        heard.push(init)
      }))
    expect(await world.receive(message(given))).toBe(true)
    off.forEach((stop) => stop())
    expect(heard).toEqual(['message', 'talk-message', 'party-group', 'group-message', 'chat-message'])
    expect(await rows('tb_message')).toMatchObject([{ content: expected.content ?? 'hi' }])
  })

  it('gives my own messages from elsewhere the name of the other person', async () => {
    await world.receive(message({ senderUserId: world.user.userId, messageType: 'RC:ImgMsg', content: { content: 'x' } }))
    expect(await rows('tb_message')).toMatchObject([{ isMy: 1, toId: '8', toName: '小满' }])
  })

  it('handles them in the order of arrival, and past one that fails', async () => {
    world.people.slow = { nickname: '慢', avatar: '' }
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const broken = message({ content: null as never })
    const done = [message({ senderUserId: 'slow', targetId: 'slow' }), broken, message()].map(world.receive)
    expect(await Promise.all(done)).toEqual([true, false, true])
    expect((await rows('tb_message')).map(({ toId }) => toId)).toEqual(['slow', '8'])
  })

  it('waits some seconds for names, once for all; those that come later take their place', async () => {
    await world.receive(message({ content: { content: 'before' } }))
    let answer = () => {}
    world.hanging = new Promise((resolve) => (answer = resolve))
    world.people.hanging = { nickname: '迟到', avatar: 'l.jpg' }
    const began = Date.now()
    const joined = { ...group, senderUserId: 'hanging', messageType: 'RC:GrpNtf', content: { operation: 'Add' } }
    await Promise.all([message({ targetId: 'hanging', senderUserId: 'hanging' }), message(joined), message()].map(world.receive))
    expect(Date.now() - began).toBeLessThan(5000)
    expect(await rows('tb_message')).toMatchObject([{ content: 'before' }, { toName: '' }, { content: '新成员 加入群组' }, { toName: '小满' }])
    answer()
    completeNames()
    await vi.waitFor(async () => expect((await rows('tb_chat')).map(({ toName }) => toName)).toEqual(['小满', '迟到', '周末徒步']))
    expect(await rows('tb_message')).toMatchObject([{ content: 'before' }, { toName: '迟到', toAvatar: 'l.jpg' }, { toName: '迟到' }, { toName: '小满' }])
  })

  it('asks again for a name whose request has failed late', async () => {
    let answer = () => {}
    world.hanging = new Promise((resolve) => (answer = resolve))
    const late = { targetId: 'hanging', senderUserId: 'hanging' }
    await world.receive(message(late))
    expect(await rows('tb_chat')).toMatchObject([{ toName: '' }])
    answer()
    await new Promise((resolve) => setTimeout(resolve))
    world.people.hanging = { nickname: '迟到', avatar: 'l.jpg' }
    await world.receive(message(late))
    expect(await rows('tb_chat')).toMatchObject([{ toName: '迟到' }])
  })

  it('stores what comes together in one go', async () => {
    world.hanging = new Promise(() => {})
    world.people.hanging = { nickname: '迟到', avatar: 'l.jpg' }
    await world.receive(message())
    const before = world.writes
    const first = world.receive(message())
    const many = Array.from({ length: 30 }, () => message({ targetId: 'hanging', senderUserId: 'hanging' }))
    await Promise.all([first, ...many.map(world.receive)])
    expect(world.writes - before).toBe(2)
  })

  it('names whoever could not be named before, also in what was stored', async () => {
    await Promise.all([message({ targetId: '30', senderUserId: '30' }), message({ ...group, senderUserId: '30' })].map(world.receive))
    expect(await rows('tb_message')).toMatchObject([{ toName: '' }, { toName: '' }])
    world.people[30] = { nickname: '新朋友', avatar: 'n.jpg' }
    const heard: unknown[] = []
    const off = bus.on<{ data: LocalMessage }>('chatPage_Info', ({ data }) => heard.push(data.toName))
    completeNames()
    await vi.waitFor(() => expect(heard).toEqual(['新朋友', '新朋友']))
    off()
    expect(await rows('tb_message')).toMatchObject([{ toName: '新朋友', toAvatar: 'n.jpg' }, { toName: '新朋友' }])
    expect(await rows('tb_chat')).toMatchObject([{ toName: '新朋友', toAvatar: 'n.jpg' }, { toName: '周末徒步' }])
  })

  it('leaves a deleted conversation away when its names come late', async () => {
    let answer = () => {}
    world.hanging = new Promise((resolve) => (answer = resolve))
    world.people.hanging = { nickname: '迟到', avatar: 'l.jpg' }
    const late = { targetId: 'hanging', senderUserId: 'hanging' }
    const kept = { ...group, senderUserId: 'hanging' }
    await Promise.all([message(late), message(kept)].map(world.receive))
    for (const table of ['tb_chat', 'tb_message']) await SQLite.executeSQL(`DELETE FROM ${table} WHERE toId = 'hanging' AND type = '1'`)
    const heard: unknown[] = []
    const off = bus.on('messagePage_Info', (told) => heard.push(told))
    answer()
    completeNames()
    await vi.waitFor(() => expect(heard).toHaveLength(1))
    off()
    expect(await rows('tb_chat')).toMatchObject([{ toId: 'g1' }])
  })

  it('stores older messages past one that fails, and says when none could be', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const broken = message({ content: null as never })
    world.older = [message(), broken, message()]
    expect(await fetchOlder(1, '8')).toBe(world.older[0]!.sentTime)
    expect(await rows('tb_message')).toHaveLength(2)
    world.older = [broken]
    await expect(fetchOlder(1, '8')).rejects.toThrow()

    const before = (await rows('tb_message')).length
    world.older = [message(), message()]
    world.untoldReads = [{ reader: world.user.userId, type: 1, id: '8', isGone: true, until: world.older[0]!.sentTime }]
    await fetchOlder(1, '8')
    world.untoldReads = undefined
    expect(await rows('tb_message')).toHaveLength(before + 1)
  })

  it('loses none when names and counts can not be read', async () => {
    await world.receive(message(group))
    world.people = world.backend = {}
    world.unread = () => Promise.reject(0)
    await world.receive(message({ ...group, content: { content: 'later' } }))
    await world.receive(message({ targetId: '30', senderUserId: '30' }))
    expect(await rows('tb_chat')).toMatchObject([
      { toId: 'g1', toName: '周末徒步', toAvatar: 'g.jpg', content: 'later' },
      { toId: '30', toName: '', toAvatar: '' },
    ])
  })

  it('leaves a conversation its last message when a group notice has no words', async () => {
    await world.receive(message(group))
    const before = await rows('tb_chat')
    const notice = { ...group, messageType: 'RC:GrpNtf', content: { operation: 'Rename', data: {} } }
    expect(await world.receive(message(notice))).toBe(true)
    expect(before).toMatchObject([{ toId: 'g1', content: 'hi' }])
    expect(await rows('tb_chat')).toEqual(before)
    expect(await rows('tb_message')).toHaveLength(1)
  })

  it('leaves status messages without a trace, and those for somebody else with the service', async () => {
    for (const messageType of ['RC:TypSts', 'RC:SRSMsg', 'QVT:Message_NoCounted']) {
      expect(await world.receive(message({ messageType }))).toBe(true)
    }
    expect(await world.receive(message({ ownerId: 'former' }))).toBe(false)
    expect(await rows('tb_chat')).toEqual([])
  })

  it('keeps a message once that is handed over again', async () => {
    const twice = message()
    await world.receive(twice)
    await world.receive(twice)
    // Another tab has no memory of it, but shares the file.
    await world.receive({ ...twice, messageUId: 'seen by another tab' })
    expect(await rows('tb_message')).toHaveLength(1)
  })
})
