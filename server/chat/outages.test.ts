/*
 * Runs a real service and five devices against each other, breaks them at random, then compares
 * what the service took with what each device shows and stores. A Device keeps its storage and
 * databases across many Runs, and each Run loads fresh app modules whose sockets are Lines. A Run
 * finds its Line through the number in the socket's address. The test first signs everybody in
 * undisturbed, then takes random steps, then calms and reconnects all devices before it checks
 * anything. Globals are stubbed in beforeAll, before any app module is loaded.
 */
import type { AddressInfo } from 'node:net'
import start from '@sqlite.org/sqlite-wasm'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { WebSocket } from 'ws'
import type { LocalMessage } from '@contracts/chat'
import { createEngine, type Statement } from '@/platform/sqlite.engine'
import { createServer } from '../app'
import { chatTokenOf, type Core } from '../core'
import { people } from '../user/people'
import { joinGroup, openGroup } from './chat'

/*
 * Several people write to each other on devices whose connection breaks at any moment, loses what it carries,
 * is shut and opened again, and changes hands. The app's own modules run here, each run of the app with modules
 * of its own; only the network, the database files and the clock's pace belong to the test.
 */

const [ann, bob, cat, dan] = people.slice(1, 5).map(({ userId }) => userId) as [string, string, string, string]
const group = 'g1'

/** The app's waits pass this much faster. */
const PACE = 20

/** The same numbers at every run. */
const random = (seed: number) => () => {
  // The seed is the generator's whole state, kept within 32 bits by `| 0`. The result is an
  // unsigned 32-bit number divided by 2 ** 32, so it can be 0 but never reaches 1, and pick can't
  // run past the end of its list.
  seed = (seed + 0x6d2b79f5) | 0
  let value = Math.imul(seed ^ (seed >>> 15), 1 | seed)
  value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value
  return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32
}

let core: Core
let port: number
const library = start()
/**
 * The real timer, taken before beforeAll replaces the global one. The replacement calls it too,
 * and would call itself without end if it looked up setTimeout by name.
 */
const later = setTimeout
const pause = (ms: number) => new Promise((resolve) => later(resolve, ms))

/** One run of the app, from its start until the phone ends it. */
class Run {
  static all: Run[] = []
  /**
   * push returns the new length, so the first run gets 0 and the number is its index in Run.all,
   * where Line looks it up.
   */
  readonly number = Run.all.push(this) - 1
  isOver = false
  line?: Line

  constructor(readonly device: Device) {}

  /**
   * From here on nothing of this run has an effect: its storage ignores writes, its database calls
   * never settle, and its Line neither delivers messages nor reports the close. Otherwise the old
   * modules would go on working beside those of the next run.
   */
  end() {
    this.isOver = true
    this.line?.cut()
  }
}

/** The app's side of a connection, over a network that the test spoils. */
class Line {
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  onclose?: () => void
  private readonly socket: WebSocket
  private readonly run: Run
  /** Nothing arrives any more, and neither side knows. */
  private isDead = false

  constructor(url: URL) {
    // The app passes nothing but an address, so the run's number travels in it; load puts it into
    // imUrl.
    this.run = Run.all[Number(url.searchParams.get('run'))]!
    this.run.line = this
    this.socket = new WebSocket(url)
    // A run can end while its socket is still connecting; then the connection is dropped as soon
    // as it opens.
    this.socket.on('open', () => (this.run.isOver ? this.cut() : this.onopen?.()))
    this.socket.on('message', (data) => this.carry(() => this.onmessage?.({ data: String(data) })))
    this.socket.on('close', () => !this.run.isOver && this.onclose?.())
    this.socket.on('error', () => {})
  }

  private carry(hand: () => void) {
    if (this.run.isOver || this.isDead) return
    // One number decides for one message, in either direction. Below 0.004 the line goes silent
    // for good, from there to 0.02 it is cut, and in both cases this message is lost; 0.5 would
    // hand it on. A silent line stays silent even when its device is calm, so the test cuts every
    // line before its checks.
    const fate = this.run.device.chance()
    if (fate < 0.004) this.isDead = true
    else if (fate < 0.02) this.cut()
    else hand()
  }

  send(text: string) {
    this.carry(() => this.socket.send(text))
  }

  cut() {
    this.socket.terminate()
  }

  close() {
    this.socket.terminate()
  }
}

/**
 * Keys that end in a slash are followed by an id in the request, which get splits off; the others
 * are whole paths.
 */
const backend: Record<string, (id: string, token: string) => unknown> = {
  '/api/user/base-info': (_, token) => {
    const userId = core.whose(token)
    return { userId, nickname: `name of ${userId}`, avatar: '' }
  },
  '/api/user/rong-cloud-token': (_, token) => chatTokenOf(token),
  '/api/home-page/user/': (userId) => ({ userId, nickname: `name of ${userId}`, avatar: '' }),
  '/api/group-chat/info/': (groupId) => ({ groupId, name: 'all', groupAvatar: '' }),
}

class Device {
  private readonly stored = new Map<string, string>()
  /**
   * The databases field is initialised after files, so this opener must not run while the device
   * is being constructed, only once a path is needed.
   */
  private readonly openFiles = () => createEngine(async (path) => {
    const file = this.databases.get(path) ?? new (await library).oo1.DB(':memory:')
    this.databases.set(path, file)
    // Closing a ':memory:' database would discard its rows. This keeps it alive, so a path opened
    // again, even by a later run, finds what was written before.
    file.close = () => file
    return file
  })
  private files = this.openFiles()
  private readonly databases = new Map<string, InstanceType<Awaited<typeof library>['oo1']['DB']>>()
  private run!: Run
  app!: Awaited<ReturnType<Device['load']>>
  isCalm = false
  /**
   * Messages announced to the pages while somebody other than their userId was signed in. The test
   * expects none.
   */
  readonly wrongly: unknown[] = []

  constructor(
    readonly owners: string[],
    private readonly next: () => number,
    /** In a private window the rows end with the page. */
    readonly isLasting = true,
  ) {}

  chance() {
    // 1 lies above every threshold that is compared with it, so nothing fails. Delays still come
    // from next, also on a calm device.
    return this.isCalm ? 1 : this.next()
  }

  private async load(run: Run) {
    if (!this.isLasting) {
      this.databases.clear()
      // A new engine is needed along with the emptied map, since the old one could still hold the
      // files it opened. What is in `stored` outlives the page even here.
      this.files = this.openFiles()
    }
    // Held as constants so that an ended run keeps its own engine when this.files is replaced.
    const { stored, files } = this
    // Without this the imports below would return the modules of an earlier run, with their state.
    // The mocks apply to imports that follow them, so they have to be registered first.
    vi.resetModules()
    // There is one global for all devices, replaced at each load. A module that looked it up later
    // would find the storage of the device loaded last.
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, text: string) => void (run.isOver || stored.set(key, text)),
      removeItem: (key: string) => void (run.isOver || stored.delete(key)),
      keys: () => [...stored.keys()],
    })
    vi.doMock('@/common/config', async () => {
      const actual = await vi.importActual<typeof import('@/common/config')>('@/common/config')
      return { ...actual, env: { ...actual.env, imUrl: `/local/im?run=${run.number}` } }
    })
    vi.doMock('@/platform/sqlite', () => {
      const opened = new Map<string, string>()
      const work = async (path: string | undefined, statements?: Statement[]) => {
        if (!path) throw new Error('not open')
        await pause(this.next() * 2)
        // A promise that never settles is what an ended app sees: neither a result nor an error
        // that its code could react to.
        if (run.isOver) return new Promise<never>(() => {})
        const rows = await files({ path, statements })
        // The app can end between the writing and the word of it.
        return run.isOver ? new Promise<never>(() => {}) : rows
      }
      return {
        sqlite: {
          isLasting: () => this.isLasting,
          open: async (name: string, path: string) => {
            // An empty list of statements goes to the engine on opening, none at all on closing.
            // The name is entered only after the engine has answered, so a transaction before that
            // fails with 'not open'.
            await work(path, [])
            opened.set(name, path)
          },
          close: async (name: string) => {
            const path = opened.get(name)
            // Forgotten before the wait, so a transaction that starts during the closing is turned
            // away instead of reaching the file.
            opened.delete(name)
            await work(path)
          },
          transaction: (name: string, statements: Statement[]) => work(opened.get(name), statements),
        },
      }
    })
    const [{ connect }, { bus, useEvent }, session, { storage }, { rong }, { rongIM }, { markRead }, { SQLite }] =
      await Promise.all([
        import('@/api/calls'), import('@/runtime'), import('@/common/session'), import('@/platform/storage'),
        import('@/common/im'), import('@/common/incoming'), import('@/common/reads'), import('@/common/sqlite'),
      ])
    const [{ finishSignIn }, { clearDevice }, { sendTo }, { useMessages }, { useConversations }] = await Promise.all([
      import('@/store/signIn'), import('@/store/signOut'), import('@/common/outgoing'),
      import('@/components/chat/messages'), import('@/pages/message/parts/conversations'),
    ])
    const get = async (path: string, options?: { custom?: { token?: string } }) => {
      await pause(this.next() * 3)
      // Of the paths in backend only the group's info lacks '/user/', so it alone can fail, about
      // one time in ten.
      if (this.chance() < 0.1 && !path.includes('/user/')) throw new Error('no answer')
      // '/api/group-chat/info/g1' gives '/api/group-chat/info/' and 'g1'. '/api/user/base-info'
      // doesn't end in an id, so it stays whole with an empty id.
      const [fixed, id] = /^(.*\/)(g?\d+)$/.exec(path)?.slice(1) ?? [path, '']
      return backend[fixed!]!(id!, options?.custom?.token ?? session.storedToken()) as never
    }
    connect({ get, post: async () => undefined as never, make: async () => undefined as never })
    bus.on('global_pageIMInfo', rongIM)
    for (const name of ['messagePage_Info', 'chatPage_Info', 'groupPage_Info']) {
      bus.on<{ data: LocalMessage }>(name, ({ data }) => {
        if (data.messageType && data.userId !== session.getUserId()) this.wrongly.push(data)
      })
    }
    return {
      ...session, bus, useEvent, storage, rong, rongIM, markRead, SQLite,
      finishSignIn, clearDevice, sendTo, useMessages, useConversations,
    }
  }

  /** Whether it waits in that person's file, whoever is signed in. */
  holds(userId: string, text: string) {
    // Reads the database directly, past the engine and its delays. The quotes around the text
    // matter: without them '1 from …' would also be found in '11 from …'.
    return this.isLasting && [...this.databases].some(([path, file]) =>
      path.includes(userId) && !!file.selectValue('SELECT COUNT(*) FROM tb_outgoing WHERE record LIKE ?', [`%"${text}"%`]))
  }

  /** The phone ended the app, and the person opens it again. */
  async open() {
    this.run?.end()
    this.run = new Run(this)
    this.app = await this.load(this.run)
    const { getUserInfo, rongIM, SQLite } = this.app
    // With nobody signed in there is nothing to connect or show; signIn does the rest then.
    if (!getUserInfo()) return
    rongIM()
    SQLite.init()
    this.look()
  }

  async signIn(userId: string) {
    // The service issues the token directly, so no sign-in form takes part; the app then goes
    // through its own steps after a login.
    await this.app.finishSignIn({ from: 'login', token: core.transaction(() => core.signIn(userId)) })
    this.look()
  }

  get user() {
    return this.app.getUserId()
  }

  cut() {
    this.run.line?.cut()
  }

  private pages?: EffectScope
  shown!: {
    type: number
    id: string
    chat: ReturnType<Device['app']['useMessages']>
    list: ReturnType<Device['app']['useConversations']>
  }

  /** Opens a chat, above the list of conversations. */
  look(type = 3, id = group) {
    const { useMessages, useConversations, useEvent, markRead } = this.app
    // Effects of the previous pages end here. Left running, they would go on reacting for a chat,
    // or a person, that is no longer on show.
    this.pages?.stop()
    this.pages = effectScope(true)
    this.pages.run(() => {
      const read = () => void markRead(type, id)
      const chat = useMessages(type === 3 ? 'group' : 'private', () => id, read)
      const list = useConversations()
      useEvent<{ init: string; data: never }>('messagePage_Info', ({ init, data }) => {
        if (init === 'message') list.setMsgList(data)
        else if (init === 'read') list.setRead(data)
        else if (init === 'update') void list.getChatList()
      })
      this.shown = { type, id, chat, list }
      // Reading may fail while the connection is being broken, and that is no failure of the test:
      // the checks at the end read again.
      void chat.readOlder().catch(() => {})
      void list.getChatList()
      read()
    })
  }
}

beforeAll(async () => {
  core = createServer()
  await core.http.listen({ host: '127.0.0.1', port: 0 })
  port = (core.server.address() as AddressInfo).port
  core.enter('world')
  core.transaction(() => {
    // The seeded messages go, because taken and the final queries cover all text messages the
    // service has, not just those of the test.
    for (const table of ['chatMessage', 'chatCopy', 'chatWaiting']) core.db.run(`delete from ${table}`)
    openGroup(core, { groupId: group, name: 'all', userId: ann })
    for (const userId of [bob, cat, dan]) joinGroup(core, group, userId)
  })
  vi.stubGlobal('location', { href: `http://127.0.0.1:${port}/`, origin: `http://127.0.0.1:${port}` })
  for (const kind of ['warn', 'error'] as const) vi.spyOn(console, kind).mockImplementation(() => {})
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('WebSocket', Line)
  // It joins the windows of one device, and each of these has only one.
  vi.stubGlobal('BroadcastChannel', class { postMessage() {} })
  // A wait of 1000 ms takes 50 here.
  vi.stubGlobal('setTimeout', (work: () => void, ms = 0) => later(work, ms / PACE))
})
afterAll(async () => {
  // Runs end before the server closes, so the apps don't hear of the closing and try to connect
  // again.
  for (const run of Run.all) run.end()
  vi.unstubAllGlobals()
  await core.http.close()
})

/**
 * The shape in which rows of the service and of a device are compared. `with` joins type and
 * target, as '3 g1' for the group; isMy is 1 for one's own messages and 0 for others'.
 */
interface Copy { content: string; sentTime: number; with: string; isMy: number }

/** What the service took, as one person sees it. */
const taken = (userId: string) =>
  core.db.all<Copy>(`select json_extract(message.content, '$.content') content, sentTime, copy.type || ' ' || targetId "with",
    senderUserId = copy.userId isMy from chatCopy copy join chatMessage message using (messageUId)
    where copy.userId = ? and messageType = 'RC:TxtMsg' order by sentTime`, userId)

it('loses, doubles and misplaces no message, whatever breaks', async () => {
  const next = random(7)
  const pick = <T>(list: T[]) => list[Math.floor(next() * list.length)]!
  // Ann has a lasting device and a private window, Bob has two devices, and Cat and Dan share one.
  const devices = [[ann], [bob], [bob], [cat, dan], [ann]].map((owners, index) => new Device(owners, random(index), index < 4))
  for (const device of devices) {
    device.isCalm = true
    await device.open()
    // Each has been here before: what comes from now on waits for them.
    for (const userId of [...device.owners].reverse()) {
      // The owners go in reverse, so the first of them is signed in when the random steps begin.
      await device.signIn(userId)
      await vi.waitFor(() => device.app.rong.getTotalUnreadCount(), 30_000)
    }
    device.isCalm = false
  }

  /** Each text with where it was written, and whether that device has kept it, out or not. */
  const said = new Map<string, { from: string; isKept: boolean }>()
  const say = (device: Device, type: 1 | 3, id: string) => {
    const { app, user } = device
    // The count in front makes each text unique and tells the order of writing, which the check of
    // the order reads back with parseInt.
    const text = `${said.size} from ${user} to ${id}`
    const one = { from: `${devices.indexOf(device)} ${user} ${id}`, isKept: false }
    said.set(text, one)
    // If the run ends first, this never resolves and isKept stays false. Such a message may arrive
    // or not; it is only never counted as lost.
    void app.sendTo({ type, id }, { messageType: 'RC:TxtMsg', content: { content: text } }).then((isOut) => {
      one.isKept = isOut || device.holds(user, text)
    })
  }

  for (let step = 0; step < 450; step++) {
    const device = pick(devices)
    // Of 100 steps about 2 reopen the app, 3 cut the line, 3 turn to another chat and 4 change the
    // owner; the rest write. On a device with one owner those 4 write as well.
    const fate = next()
    if (fate < 0.02) await device.open()
    else if (fate < 0.05) device.cut()
    else if (fate < 0.08) device.look(...pick<[number, string]>([[3, group], ...[ann, bob, cat, dan].map((id): [number, string] => [1, id])]))
    else if (fate < 0.12 && device.owners.length > 1) {
      const other = device.owners.find((userId) => userId !== device.user)!
      // Half the time the first person signs out properly, otherwise the next one signs in
      // straight over them.
      if (next() < 0.5) device.app.clearDevice()
      await device.signIn(other)
    } else {
      const to = next() < 0.4 ? group : pick([ann, bob, cat, dan].filter((userId) => userId !== device.user))
      say(device, to === group ? 3 : 1, to)
    }
    // The other half of the steps follow at once, so that sending, reopening and changing owners
    // overlap.
    if (next() < 0.5) await pause(next() * 6)
  }

  for (const device of devices) device.isCalm = true
  for (const device of devices) device.cut()
  // What somebody wrote before another took the device over goes out when they are back.
  for (const device of devices) {
    for (const userId of device.owners) {
      if (device.user !== userId) await device.signIn(userId)
      // Each person has a file of their own, so the table is that of whoever is signed in, and
      // each owner has to be waited for in turn.
      const left = () => device.app.SQLite.executeSQL('SELECT * FROM tb_outgoing')
      await vi.waitFor(async () => expect(await left()).toEqual([]), { timeout: 30_000, interval: 20 })
    }
  }

  // load empties its databases, so what its pages show below must come from the service again.
  await devices.find(({ isLasting }) => !isLasting)!.open()

  const texts = core.db.all<{ text: string; sender: string }>(`select json_extract(content, '$.content') text, senderUserId sender
    from chatMessage where messageType = 'RC:TxtMsg' order by sentTime`)
  expect(new Set(texts.map(({ text }) => text)).size).toBe(texts.length)
  // The text names its writer, so this finds a message that went out under the account of the
  // person who took the device over. The space after the id keeps one id from matching the
  // beginning of a longer one.
  expect(texts.filter(({ text, sender }) => !text.includes(`from ${sender} `))).toEqual([])
  const lost = [...said].filter(([text, { isKept }]) => isKept && !texts.some((one) => one.text === text))
  expect(lost).toEqual([])
  // Order is promised for one person writing to one target on one device. The numbers may have
  // gaps, as others wrote in between, but they must rise.
  for (const from of new Set([...said.values()].map((one) => one.from))) {
    const numbers = texts.filter(({ text }) => said.get(text)!.from === from).map(({ text }) => parseInt(text))
    expect(numbers).toEqual(numbers.toSorted((one, other) => one - other))
  }

  const holds = (check: () => Promise<void> | void) => vi.waitFor(check, { timeout: 30_000, interval: 20 })
  for (const device of devices) {
    const { chat, list, type, id } = device.shown
    const all = taken(device.user)
    // What stands on the pages has grown all the while; older messages come as the person scrolls.
    const latest = new Map(all.map((one) => [one.with, one]))
    const rows = [...latest.values()].sort((one, other) => other.sentTime - one.sentTime)
    await holds(() => expect(list.list.rows.map(({ type, target, content }) => [`${type} ${target}`, content]))
      .toEqual(rows.map((one) => [one.with, one.content])))
    // Older messages are read from the device first and fetched only when that yields nothing,
    // until the chat says it is complete.
    while (!chat.isComplete.value) if (!(await chat.readOlder())) await chat.fetchOlder()
    await holds(() => expect(chat.messageList.value.flatMap(({ messageType, content }) => (messageType === 'RC:TxtMsg' ? content : [])))
      .toEqual(all.flatMap((one) => (one.with === `${type} ${id}` ? one.content : []))))
    // The person signed in comes first, which saves a change. A private window is left out, as its
    // rows don't last.
    if (device.isLasting) for (const userId of [device.user, ...device.owners.filter((one) => one !== device.user)]) {
      if (device.user !== userId) await device.signIn(userId)
      const { SQLite } = device.app
      const held = () => SQLite.executeSQL<Copy>(`SELECT content, sentTime, isMy,
        type || ' ' || CASE type WHEN '3' THEN groupId ELSE toId END "with"
        FROM tb_message WHERE messageType = 'RC:TxtMsg' ORDER BY sentTime`)
      // Equality in both directions: a row that is lost, doubled, in the wrong conversation or out
      // of order fails here.
      await holds(async () => expect(await held()).toEqual(taken(userId)))
      expect(await SQLite.executeSQL('SELECT * FROM tb_message WHERE userId <> ?', [userId])).toEqual([])
    }
    // Checked last, so that it also covers the changes of owner made by the checks above.
    expect(device.wrongly).toEqual([])
  }
}, 180_000)
