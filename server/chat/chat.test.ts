/*
 * Drives the chat service from outside, through real WebSockets and HTTP requests against one
 * server on the loopback address, and from inside, by calling group, notice and push functions in
 * a transaction on the same core. A socket wrapper numbers its asks, matches answers by that
 * number and collects what comes unasked. The server and its database are shared by the tests, so
 * chat rows are emptied before each. Several tests ask for something harmless, such as the unread
 * total, just to wait: frames of one socket keep their order, so earlier events have arrived once
 * the answer has.
 */
import { connect, type AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { ChatError, type ChatConversation, type ChatMessage, type FileToken } from '@contracts/chat'
import { longest } from '@contracts/lengths'
import { createServer } from '../app'
import { dismissGroup, joinGroup, leaveGroup, openGroup, sendPush, sendSystemMessage } from './chat'
import { chatTokenOf, type Core } from '../core'
import { people } from '../user/people'

let core: Core
let port: number

beforeAll(async () => {
  core = createServer()
  // Port 0 lets the system pick a free one, so the real number can be read only after listening
  // has begun.
  await core.http.listen({ host: '127.0.0.1', port: 0 })
  port = (core.server.address() as AddressInfo).port
})
afterAll(() => core.http.close())

/**
 * Whatever arrives unasked, with just the fields that the tests look into; `payload` is JSON text,
 * as `sendPush` writes it.
 */
type Event = { kind: string; message?: ChatMessage; payload?: string }

/** One device's socket: asks get their answers, everything else is collected. */
const open = async (clientId: string) => {
  // The client id stands for the device, not the window: two sockets opened with the same id are
  // two windows of one device.
  const socket = new WebSocket(`ws://127.0.0.1:${port}/local/im?clientId=${clientId}`)
  const events: Event[] = []
  const answers = new Map<number, (answer: { data?: unknown; error?: { code: number } }) => void>()
  // Listens before the wait for `open`, so that nothing sent right after the handshake is missed.
  socket.on('message', (raw) => {
    const message = JSON.parse(String(raw))
    // Events carry a `kind`, answers the id of their ask. An answer with an id that was never
    // given out would throw here.
    if (message.kind) events.push(message)
    else answers.get(message.id)!(message)
  })
  await new Promise((resolve) => socket.once('open', resolve))
  let count = 0
  // Rejects with the bare error code, not an Error, which is why tests compare it with
  // `rejects.toBe(31004)`.
  const ask = <T = unknown>(name: string, data: object = {}) =>
    new Promise<T>((resolve, reject) => {
      // Counted per socket from 1, so several asks can be under way at once without mixing up
      // their answers.
      const id = ++count
      answers.set(id, ({ data, error }) => (error ? reject(error.code) : resolve(data as T)))
      socket.send(JSON.stringify({ id, ask: name, data }))
    })
  // Signs the person in anew at every call, so each line has a session of its own. Within `open`
  // this name hides the `connect` of node:net.
  const connect = (userId: string) =>
    ask('connect', { appKey: 'localrongkey1', token: chatTokenOf(core.transaction(() => core.signIn(userId))) })
  // Skips events without a message, such as read marks and push notices. A message whose content
  // has no text still adds an undefined entry.
  const texts = () => events.flatMap(({ message }) => (message ? [message.content.content] : []))
  return { socket, events, ask, connect, texts }
}

/**
 * The first entry of `people` is passed over; its `never` type keeps it from being used by
 * mistake.
 */
const [, { userId: ann }, { userId: bob }, { userId: cat }] = people as [never, ...{ userId: string }[]] & typeof people
/**
 * By default a message to a person; the tests pass 3 for a group, and notices come back as type 6.
 */
const text = (to: string, content: string, type = 1) => ({
  type, targetId: to, messageType: 'RC:TxtMsg', content: { content },
})

beforeEach(() => {
  core.enter('world')
  // Copies left waiting would be handed to the next test that connects with the same client id.
  // Groups, members and files are not emptied here.
  for (const table of ['chatMessage', 'chatCopy', 'chatWaiting']) core.db.run(`delete from ${table}`)
})

describe('the chat service', () => {
  it('refuses nothing for want of room: it can come again later', async () => {
    const line = await open('d1')
    await line.connect(ann)
    // SQLite does not cap a database below its present size: asking for 1 page means that it
    // cannot grow any further.
    const room = (pages: number) => core.db.one(`pragma max_page_count = ${pages}`)
    // Drops the free pages that deleted rows left behind; otherwise the long message could fit
    // into them in spite of the cap.
    core.db.run('vacuum')
    room(1)
    // Sent as a picture, since a text of 50,000 characters could be refused for its length
    // instead.
    const long = { ...text(bob, 'x'.repeat(50_000)), messageType: 'RC:ImgMsg' }
    await expect(line.ask('send', long)).rejects.toBe(30001)
    // Lifts the cap for the tests that follow as well, since they use the same database.
    room(2 ** 30)
    expect(await line.ask('send', long)).toMatchObject(long)
    line.socket.close()
  })

  it('lets in only who has the app key and a chat token', async () => {
    const line = await open('d1')
    await expect(line.ask('connect', { appKey: 'localrongkey1', token: 'x' })).rejects.toBe(31004)
    await expect(line.ask('connect', { appKey: 'other', token: 'x' })).rejects.toBe(31004)
    // A line that has not connected gets the same code as one with a bad token.
    await expect(line.ask('total-unread')).rejects.toBe(31004)
  })

  it('takes no message that would keep its receiver out', async () => {
    const [sender, receiver] = [await open('d1'), await open('d2')]
    await sender.connect(ann)
    // Arrays within arrays: `nested(2)` gives `[[[]]]`.
    const nested = (depth: number): object => (depth ? [nested(depth - 1)] : [])
    const send = (depth: number) => sender.ask('send', { ...text(bob, ''), content: { a: nested(depth) } })
    // Shallow enough to be stored, too deep to be handed over inside another record.
    await expect(send(3000)).rejects.toBeDefined()
    await send(5)
    await receiver.connect(bob)
    // One message, the shallow one: the refused one left no copy, and the receiver could still
    // connect.
    expect(receiver.events.filter(({ message }) => message)).toHaveLength(1)
  })

  it('takes no text that is longer than people write, and every picture that phones can show', async () => {
    const sender = await open('d1')
    await sender.connect(ann)
    const send = (length: number, given: object = {}) => {
      // Each pair is two characters but three bytes in UTF-8, so a limit counted in bytes would
      // refuse the longest allowed text. Lengths must be even, as `repeat` drops a fraction.
      const content = 'aا'.repeat(length / 2)
      // `given` comes last, so a content in it replaces the whole generated one, title included.
      return sender.ask('send', { ...text(bob, ''), content: { content, extra: { title: content } }, ...given })
    }
    // Plus 2 rather than 1, because the text is built from pairs: this is the shortest that goes
    // over.
    await expect(send(longest.message + 2)).rejects.toBe(ChatError.REFUSED)
    await expect(send(longest.message + 2, { messageType: 'QVT:Article' })).rejects.toBe(ChatError.REFUSED)
    // Each field alone is within the limit; it is their sum that must be refused.
    const fields = Array.from({ length: 100 }, () => 'a'.repeat(longest.message))
    await expect(send(0, { messageType: 'QVT:Article', content: { fields } })).rejects.toBe(ChatError.REFUSED)
    await send(longest.message)
    await send(100_000, { messageType: 'RC:ImgMsg' })
    // Far shorter than the picture accepted just before, so it is not its length that gets it
    // refused.
    const blank = { content: 'UklGRh4AAABXRUJQVlA4TBEAAAAvP9/bBQdQ5CIXuf+BiOh/AAA=' }
    await expect(send(0, { messageType: 'RC:ImgMsg', content: blank })).rejects.toBe(ChatError.REFUSED)
  })

  it('refuses pages of other sites', async () => {
    // A browser names the page's site in the Origin header; here the option sets it by hand.
    // Refusal shows as an error event during the handshake.
    const socket = new WebSocket(`ws://127.0.0.1:${port}/local/im`, { origin: 'http://elsewhere.example' })
    await expect(new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject))).rejects.toThrow()
  })

  it('outlives whatever a stranger sends to it', async () => {
    // Written by hand, because a proper client would not send such paths. The two empty strings at
    // the end make the blank line that closes the head.
    const head = (path: string) => [
      `GET ${path} HTTP/1.1`, `Host: 127.0.0.1:${port}`, 'Connection: Upgrade', 'Upgrade: websocket',
      'Sec-WebSocket-Version: 13', 'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==', '', '',
    ].join('\r\n')
    // Settles when the socket closes, whatever was answered: only the server's survival matters
    // here.
    const send = (path: string, frame = '') => new Promise((done) => {
      const socket = connect(port, '127.0.0.1', () => {
        socket.write(head(path))
        // As latin1 each character is one byte; UTF-8 would turn the three 0xff into six other
        // bytes.
        socket.write(frame, 'latin1')
        // Leaves the server 50 ms to react, then resets the connection instead of ending it
        // politely, so a reset is tried too.
        setTimeout(() => socket.resetAndDestroy(), 50)
      })
      socket.on('error', () => {}).on('close', done)
    })
    // An error that nobody listens for would fail this run, as it ends a process.
    for (const path of ['//', 'http://[', '*', '/elsewhere', '/local/im']) await send(path)
    // After a valid handshake, a frame whose first byte sets reserved bits and an unknown opcode.
    await send('/local/im', '\xff\xff\xff')
    const large = (await open('d1')).socket
    const closed = new Promise((done) => large.once('close', done))
    large.send('x'.repeat(3 * 1024 * 1024))
    // 1009 is the WebSocket close code for a message that is too big.
    expect(await closed).toBe(1009)
    // Proof that the server still takes connections after all this.
    await (await open('d1')).connect(ann)
  })

  it('carries a message to each device but the one it was written on, and counts it for the receiver', async () => {
    const [phone, tablet, other] = [await open('ann-1'), await open('ann-2'), await open('bob-1')]
    await phone.connect(ann)
    await tablet.connect(ann)
    await other.connect(bob)
    const sent = await phone.ask<ChatMessage>('send', text(bob, '你好'))
    // Waits until the message has reached this line; the tablet does the same below.
    await other.ask('total-unread')
    await tablet.ask('total-unread')

    // The writing window is left out through `except`, as it has the message already.
    expect(phone.texts()).toEqual([])
    // Each copy names the other side as its target: bob in ann's, ann in bob's.
    expect(tablet.events[0]!.message).toMatchObject({ ownerId: ann, targetId: bob, senderUserId: ann })
    expect(other.events[0]!.message).toMatchObject({ ...sent, ownerId: bob, targetId: ann, type: 1 })
    expect(await other.ask('unread', { type: 1, targetId: ann })).toBe(1)
    // A copy is unread only for people other than its sender.
    expect(await phone.ask('total-unread')).toBe(0)

    // Told late of what was read, the service still counts what came since.
    await other.ask('mark-read', { type: 1, targetId: ann, until: sent.sentTime - 1 })
    expect(await other.ask('total-unread')).toBe(1)
    await other.ask('mark-read', { type: 1, targetId: ann, until: sent.sentTime })
    expect(await other.ask('total-unread')).toBe(0)
  })

  it('hands over what a device has not stored, until it says so', async () => {
    const [sender, before] = [await open('ann-1'), await open('bob-1')]
    // Connecting once makes the device known, so that copies wait for it after it has closed.
    await sender.connect(ann)
    await before.connect(bob)
    before.socket.close()
    const first = await sender.ask<ChatMessage>('send', text(bob, 'one'))
    await sender.ask('send', text(bob, 'two'))

    const again = await open('bob-1')
    await again.connect(bob)
    expect(again.texts()).toEqual(['one', 'two'])
    // Confirms the first message alone, so the second keeps waiting for this device.
    await again.ask('received', { ownerId: bob, messageUId: first.messageUId })

    const later = await open('bob-1')
    await later.connect(bob)
    expect(later.texts()).toEqual(['two'])
  })

  it('hands a new device the latest of every conversation; the rest is read from there backwards', async () => {
    const [a, c, b] = [await open('a'), await open('c'), await open('b')]
    await a.connect(ann)
    await c.connect(cat)
    await c.ask('send', text(bob, 'long ago'))
    for (let i = 1; i <= 35; i++) await a.ask('send', text(bob, `${i}`))
    await b.connect(bob)
    // Three at most per conversation, all in order of time: cat's only one and the last three of
    // ann's 35.
    expect(b.texts()).toEqual(['long ago', '33', '34', '35'])

    const older = (before: number) =>
      b.ask<{ list: ChatMessage[]; hasMore: boolean }>('history', { type: 1, targetId: ann, before })
    // Event 1 is '33', so 32 messages lie before it. Pages run oldest first, hence the first entry
    // of one page is the bound for the next.
    const first = await older(b.events[1]!.message!.sentTime)
    const second = await older(first.list[0]!.sentTime)
    expect([...second.list, ...first.list].map(({ content }) => content.content)).toEqual(Array.from({ length: 32 }, (_, i) => `${i + 1}`))
    expect([first.hasMore, second.hasMore]).toEqual([true, false])

    // A removal that the service hears of late spares what came since.
    await b.ask('remove', { type: 1, targetId: ann, until: b.events[2]!.message!.sentTime })
    expect((await older(Number.MAX_SAFE_INTEGER)).list.map(({ content }) => content.content)).toEqual(['35'])
    const next = await open('b-2')
    await next.connect(bob)
    expect(next.texts()).toEqual(['long ago', '35'])
  })

  it('hands the latest again where they end with the page, but no conversation that was removed', async () => {
    const [a, c, b] = [await open('a'), await open('c'), await open('b')]
    for (const [line, who] of [[a, ann], [c, cat], [b, bob]] as const) await line.connect(who)
    await c.ask('send', text(bob, 'removed'))
    for (let i = 1; i <= 6; i++) await a.ask('send', text(bob, `${i}`))
    await b.ask('remove', { type: 1, targetId: cat })
    core.transaction(() => sendSystemMessage(core, cat, bob, '申请报名'))
    await b.ask('remove', { type: 6, targetId: cat })
    // The last text is still on its way into the page.
    for (const { message } of b.events.slice(0, 6)) {
      await b.ask('received', { ownerId: bob, messageUId: message!.messageUId, isLasting: false })
    }
    const waiting = async () => {
      const next = await open('b')
      await next.connect(bob)
      return next.texts()
    }
    // '3' to '5' come again although they were received, as that was not lasting; '6' was never
    // confirmed. The removed private conversation with cat stays away.
    expect(await waiting()).toEqual(['3', '4', '5', '6', '申请报名'])
    // Notices that were read stay until their row is removed.
    await b.ask('remove', { type: 6, targetId: '6' })
    expect(await waiting()).toEqual(['3', '4', '5', '6'])
  })

  it('neither reads nor sends for a session that has ended', async () => {
    const [a, b] = [await open('a'), await open('b')]
    await a.connect(ann)
    // Signs in by hand to keep the token, which `signOut` needs while the socket is still open.
    const token = core.transaction(() => core.signIn(bob))
    await b.ask('connect', { appKey: 'localrongkey1', token: chatTokenOf(token) })
    core.transaction(() => core.signOut(token))
    await a.ask('send', text(bob, 'secret'))
    await expect(b.ask('send', text(ann, 'still here'))).rejects.toBe(31004)
    await expect(b.ask('conversations')).rejects.toBe(31004)
    expect(b.events).toEqual([])
  })

  it('tells the other windows and devices of a person what was written and read in one', async () => {
    const [a, one, two] = [await open('a'), await open('b'), await open('b')]
    await a.connect(ann)
    await one.connect(bob)
    await two.connect(bob)
    await a.ask('send', text(bob, 'hi'))
    await one.ask('send', text(ann, 'hello'))
    await one.ask('mark-read', { type: 1, targetId: ann })
    // Marked a second time with nothing left unread, which must not cause another event.
    await one.ask('mark-read', { type: 1, targetId: ann })
    await two.ask('total-unread')
    expect(one.texts()).toEqual(['hi'])
    expect(two.texts()).toEqual(['hi', 'hello'])
    expect(two.events.slice(2)).toEqual([{ kind: 'read', type: 1, targetId: ann }])
  })

  it('keeps typing marks and unkept messages out of history, and control messages out of the count', async () => {
    const [a, b] = [await open('a'), await open('b')]
    await a.connect(ann)
    await b.connect(bob)
    // A status type, so `send` passes it on to whoever is there without storing a row.
    await a.ask('send', { ...text(bob, ''), messageType: 'RC:TypSts' })
    await a.ask('send', { ...text(bob, 'card'), isPersited: true, isCounted: false })
    expect(await b.ask('total-unread')).toBe(0)
    // Both arrive live; being stored or counted makes no difference to that.
    expect(b.events).toHaveLength(2)
    const { list } = await b.ask<{ list: ChatMessage[] }>('history', { type: 1, targetId: ann })
    expect(list.map(({ content }) => content.content)).toEqual(['card'])
  })

  it('lists conversations newest first; a removed one returns with its next message', async () => {
    const [a, b] = [await open('a'), await open('b')]
    await a.connect(ann)
    await b.connect(bob)
    await a.ask('send', text(bob, 'hi'))
    core.transaction(() => sendSystemMessage(core, cat, bob, '申请报名'))
    const list = async () => (await b.ask<ChatConversation[]>('conversations', { count: 300 })).map((row) => [
      row.type, row.targetId, row.latestMessage.content.content, row.unreadMessageCount,
    ])
    expect(await list()).toEqual([[6, cat, '申请报名', 1], [1, ann, 'hi', 1]])
    await b.ask('remove', { type: 1, targetId: ann })
    expect(await list()).toHaveLength(1)
    core.transaction(() => sendSystemMessage(core, ann, bob, '申请退出'))
    expect(await b.ask('total-unread')).toBe(1)
    await b.ask('mark-read', { type: 6, targetId: ann })
    await b.ask('remove', { type: 6, targetId: ann })
    await a.ask('send', text(bob, 'again'))
    // The unread count is 1, not 2: 'hi' went with the removal. Marking and removing ann's notice
    // left cat's alone.
    expect(await list()).toEqual([[1, ann, 'again', 1], [6, cat, '申请报名', 1]])
  })

  it('keeps groups to their members', async () => {
    // Opening makes ann a member without a notice, so the first one she sees is bob's 'Add'.
    core.transaction(() => openGroup(core, { groupId: 'g1', name: '周末徒步', userId: ann }))
    const [a, b] = [await open('a'), await open('b')]
    await a.connect(ann)
    await b.connect(bob)
    await expect(b.ask('send', text('g1', 'hi', 3))).rejects.toBe(22406)
    await expect(b.ask('history', { type: 3, targetId: 'g1' })).rejects.toBe(22406)
    core.transaction(() => joinGroup(core, 'g1', bob))
    // Group notices come from the server alone; even a member may not write one.
    await expect(b.ask('send', { ...text('g1', '', 3), messageType: 'RC:GrpNtf', content: { operation: 'Dismiss' } })).rejects.toBe(20000)
    await b.ask('send', text('g1', 'hi', 3))
    // Only 'hi' counts, since the 'Add' notice is of a type that `send` leaves uncounted.
    expect(await a.ask('unread', { type: 3, targetId: 'g1' })).toBe(1)
    core.transaction(() => leaveGroup(core, 'g1', bob, ann))
    // The notice goes out before the members are deleted; the other way round nobody would receive
    // it.
    core.transaction(() => dismissGroup(core, 'g1', ann))
    await expect(a.ask('send', text('g1', 'anybody?', 3))).rejects.toBe(22406)
    const notices = a.events.map(({ message }) => message!.content.operation ?? message!.content.content)
    expect(notices).toEqual(['Add', 'hi', 'Kicked', 'Dismiss'])
    expect(b.events.at(-1)!.message!.content.operation).toBe('Add')
  })

  it('takes a file to either store by a token that serves once', async () => {
    const a = await open('a')
    await a.connect(ann)
    const address = `http://127.0.0.1:${port}`
    const form = (token?: string) => {
      // The token has to precede the file: the server reads the parts in order and checks the
      // token once it meets the file.
      const body = new FormData()
      if (token) body.set('token', token)
      body.set('file', new Blob(['sound'], { type: 'audio/mpeg' }), '语音.mp3')
      return { method: 'POST', body }
    }
    const read = async (path: string) => (await fetch(address + path)).text()

    const first = await a.ask<FileToken>('file-token', { fileType: 3, fileName: '语音.mp3' })
    const answer = await fetch(`${address}/local/im/files`, form(first.token))
    const { downloadUrl } = await a.ask<{ downloadUrl: string }>('file-url', { fileType: 3, ...(await answer.json()) })
    expect(await read(downloadUrl)).toBe('sound')
    expect((await fetch(`${address}/local/im/files`, form(first.token))).status).toBe(401)

    // The other store's token outlives a failure of the first.
    const large = (body: FormData) => {
      // Replaces the small file by one of 21 MiB, just over the limit of 20.
      body.set('file', new Blob([new Uint8Array(21 * 1024 ** 2)]), 'a.png')
      return { method: 'POST', body }
    }
    const second = await a.ask<FileToken>('file-token', { fileType: 3, fileName: '语音.mp3' })
    // This token is spent even though the upload failed, because it is deleted before the file is
    // read.
    expect((await fetch(`${address}/local/im/files`, large(form(second.token).body))).status).toBe(413)
    const url = second.bos + second.path
    expect((await fetch(address + url, form())).status).toBe(401)
    const headers = { authorization: second.bosToken }
    // Not to where somebody else's file lies, or will lie.
    expect((await fetch(address + second.bos + first.path, { ...form(), headers })).status).toBe(401)
    // The refused attempt before did not use up the token: it is deleted only once its address
    // matches.
    expect((await fetch(address + url, { ...form(), headers })).status).toBe(200)
    expect(await read(url)).toBe('sound')
  })

  it('sends a push notice to one page of each device, with its ids as text', async () => {
    const [tab, otherTab, other] = [await open('a'), await open('a'), await open('b')]
    for (const line of [tab, otherTab]) await line.connect(ann)
    await other.connect(bob)
    // The id is beyond what a JavaScript number holds exactly, so `extra` stays JSON text and is
    // not parsed on the way.
    const payload = { targetType: 'party', action: 'homepage', extra: '{"partyId":1765432109876543211}' }
    core.transaction(() => sendPush(core, ann, payload))
    await Promise.all([tab, otherTab, other].map((line) => line.ask('total-unread')))
    const pushes = [tab, otherTab, other].map(({ events }) => events.filter(({ kind }) => kind === 'push-receive'))
    // Of ann's two windows on one device only the one connected later gets it, and bob gets none.
    expect(pushes.map(({ length }) => length)).toEqual([0, 1, 0])
    expect(JSON.parse(pushes[1]![0]!.payload!)).toEqual(payload)
  })
})
