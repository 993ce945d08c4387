import { messageApi } from '@/api/messageApi'
import { createHash, randomBytes } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import multipart from '@fastify/multipart'
import { WebSocket, WebSocketServer } from 'ws'
import {
  ChatError,
  ConversationType,
  type ChatConversation,
  type ChatMessage,
  type MessageContent,
  type PushPayload,
} from '@contracts/chat'
import type { Core, Family } from '../core'
import { Refusal, refuse } from '../refusal'
import { settings } from '../settings'
import { hasBlocked } from '../user/blocks'
import { findUser } from '../user/user'
import { needed, record, text, whole } from '../values'
import { seedChats } from './seed'

const { PRIVATE, GROUP, SYSTEM } = ConversationType

const filesPath = '/local/im/files'
const longestFile = 20 * 1024 * 1024

/** How much of the past a device gets that a person uses for the first time. */
const FIRST_DELIVERY = 100
const HISTORY_PAGE = 20

/** Seen by whoever is there; nobody hears of them later. */
const statusTypes = ['RC:TypSts', 'RC:SRSMsg']

interface Sent {
  type: number
  from: string
  /** A person, or a group's id. */
  to: string
  messageType: string
  content: MessageContent
  isKept?: boolean
  isCounted?: boolean
  messageUId?: string
  /** The device it was written on, which has it already. */
  clientId?: string
  /** Where the demo world's past needs another time than now. */
  at?: number
}

interface Group {
  groupId: string
  name: string
  groupAvatar: string
  /** The owner. */
  userId: string
  /** "talk-group" for a chat room, "party" for a session's group. */
  type: string
  partyId: string
  communityId: string
  state: string
}

type CopyRow = Omit<ChatMessage, 'content'> & { id: number; content: string }

const copies = `select copy.id, copy.userId ownerId, copy.type, copy.targetId, message.messageUId,
  message.senderUserId, message.messageType, message.content, message.sentTime
  from chatCopy copy join chatMessage message using (messageUId)`

const shown = (copy: CopyRow): ChatMessage => {
  const { ownerId, type, targetId, messageUId, senderUserId, messageType, sentTime } = copy
  const content = JSON.parse(copy.content) as MessageContent
  return { messageUId, ownerId, type, targetId, senderUserId, messageType, content, sentTime }
}

const members = ({ db }: Core, groupId: string) =>
  db.all<{ userId: string }>('select userId from chatMember where groupId = ?', groupId).map(({ userId }) => userId)

const isMember = ({ db }: Core, groupId: string, userId: string) =>
  !!db.one('select 1 from chatMember where groupId = ? and userId = ?', groupId, userId)

/** Everybody concerned gets a copy of their own, which waits for each of their devices until that has stored it. */
const send = (core: Core, sent: Sent): ChatMessage => {
  const { db } = core
  const { type, from, to, messageType, content, clientId = '', at = core.now() } = sent
  const { isKept = !statusTypes.includes(messageType), isCounted = isKept && messageType !== 'RC:GrpNtf' } = sent
  const last = db.one<{ time: number }>('select max(sentTime) time from chatMessage')?.time ?? 0
  const message = {
    messageUId: sent.messageUId || core.id(),
    senderUserId: from,
    messageType,
    content: JSON.stringify(content),
    // Never the same twice, so that time gives the order.
    sentTime: Math.max(at, last + 1),
  }
  if (isKept) db.insert('chatMessage', message)

  // Whoever is on the receiver's blacklist sees their message sent as ever.
  const pair = hasBlocked(db, to, from) ? [from] : [from, to]
  const people = { [PRIVATE]: pair, [GROUP]: members(core, to), [SYSTEM]: [to] }[type] ?? []
  for (const userId of new Set(people)) {
    const targetId = type === GROUP || (type === PRIVATE && userId === from) ? to : from
    const copy = { ownerId: userId, type, targetId, ...message, content }
    if (isKept) {
      const isUnread = Number(isCounted && userId !== from)
      db.insert('chatCopy', { userId, type, targetId, messageUId: message.messageUId, isUnread, isListed: 1 })
      db.run(`insert into chatWaiting select clientId, last_insert_rowid() from chatDevice
        where userId = ? and clientId <> ?`, userId, userId === from ? clientId : '')
    }
    core.send({ userId, kind: 'message', message: copy, except: userId === from ? clientId : '' })
  }
  return { ownerId: from, type, targetId: to, ...message, content }
}

// What other families say through the chat.

export const openGroup = ({ db }: Core, group: Pick<Group, 'groupId' | 'name' | 'userId'> & Partial<Group>) => {
  db.insert('chatGroup', { groupAvatar: '', type: 'party', partyId: '', communityId: '', state: '1', ...group })
  db.insert('chatMember', { groupId: group.groupId, userId: group.userId })
}

const notify = (core: Core, groupId: string, from: string, operation: string, message = '') => {
  const data = { operatorNickname: findUser(core.db, from)?.nickname ?? '' }
  const content = { operation, message, data }
  send(core, { type: GROUP, from, to: groupId, messageType: 'RC:GrpNtf', content })
}

export const joinGroup = (core: Core, groupId: string, userId: string) => {
  if (isMember(core, groupId, userId)) return
  core.db.insert('chatMember', { groupId, userId })
  notify(core, groupId, userId, 'Add')
}

/** `by` names who removed the person, where it was not their own wish. */
export const leaveGroup = (core: Core, groupId: string, userId: string, by = userId) => {
  if (!core.db.run('delete from chatMember where groupId = ? and userId = ?', groupId, userId)) return
  const nickname = findUser(core.db, userId)?.nickname ?? ''
  if (by === userId) notify(core, groupId, userId, 'Quit', '退出群组')
  else notify(core, groupId, by, 'Kicked', `将${nickname}移出群组`)
}

export const dismissGroup = (core: Core, groupId: string, by: string) => {
  notify(core, groupId, by, 'Dismiss', '解散群组')
  core.db.run("update chatGroup set state = '-2' where groupId = ?", groupId)
  core.db.run('delete from chatMember where groupId = ?', groupId)
}

/** An application notice: it reads "who-what" in the receiver's list. */
export const sendSystemMessage = (core: Core, from: string, to: string, content: string) =>
  send(core, { type: SYSTEM, from, to, messageType: 'RC:TxtMsg', content: { content } })

export const sendText = (core: Core, message: Pick<Sent, 'from' | 'to' | 'at'> & { type?: number; text: string }) => {
  const { from, to, at, type = PRIVATE, text } = message
  return send(core, { type, from, to, at, messageType: 'RC:TxtMsg', content: { content: text } })
}

/** Opens a page on each device on which the person uses the app. */
export const sendPush = (core: Core, userId: string, payload: PushPayload, kind: 'receive' | 'click' = 'receive') =>
  core.send({ userId, kind: `push-${kind}`, payload: JSON.stringify(payload) })

// The service's side of the socket.

interface Line {
  socket: WebSocket
  clientId: string
  userId: string
}

type Data = Record<string, unknown>

const tell = ({ socket }: Line, message: object) => {
  if (socket.readyState === WebSocket.OPEN) socket.send(JSON.stringify(message))
}

const conversationOf = (data: Data) => [whole(data.type), text(data.targetId)] as const

const createAnswers = (core: Core, fileTokens: Set<string>) => {
  const { db } = core

  /** What this device has not stored yet. */
  const waiting = ({ userId, clientId }: Line) => {
    if (db.run('insert or ignore into chatDevice values (?, ?)', clientId, userId)) {
      db.run(`insert into chatWaiting select ?, id from
        (select id from chatCopy where userId = ? order by id desc limit ?)`, clientId, userId, FIRST_DELIVERY)
    }
    return db.all<CopyRow>(`${copies} join chatWaiting waiting on waiting.copyId = copy.id
      where waiting.clientId = ? and copy.userId = ? order by copy.id`, clientId, userId).map(shown)
  }

  const ownMessage = (userId: string, messageUId: string) =>
    db.one<CopyRow>(`${copies} where copy.userId = ? and messageUId = ? and senderUserId = ?`, userId, messageUId, userId)

  const answers: Record<string, (line: Line, data: Data) => unknown> = {
    'connect': (line, { appKey, token }) => {
      if (appKey !== settings.rongKey) return refuse('wrong app key', { code: ChatError.BAD_TOKEN })
      line.userId = core.whoseChat(text(token)) || refuse('wrong token', { code: ChatError.BAD_TOKEN })
      for (const message of waiting(line)) tell(line, { kind: 'message', message })
      return { userId: line.userId }
    },

    'disconnect': (line) => {
      line.userId = ''
    },

    'received': ({ clientId }, { ownerId, messageUId }) => {
      db.run(`delete from chatWaiting where clientId = ? and copyId in
        (select id from chatCopy where userId = ? and messageUId = ?)`, clientId, text(ownerId), text(messageUId))
    },

    'send': ({ userId, clientId }, data) => {
      const [type, to] = conversationOf(data)
      const messageType = needed(data.messageType, 'a message needs a type')
      if (type === GROUP && !isMember(core, to, userId)) refuse('not in this group', { code: ChatError.NOT_IN_GROUP })
      if (type !== GROUP && (type !== PRIVATE || !findUser(db, to))) refuse('nobody there', { code: ChatError.REFUSED })
      const flag = (value: unknown) => (typeof value === 'boolean' ? value : undefined)
      const [isKept, isCounted] = [flag(data.isPersited), flag(data.isCounted)]
      const messageUId = text(data.messageUId)
      // Sent again because the first answer got lost.
      const known = ownMessage(userId, messageUId)
      if (known) return shown(known)
      const content = record(data.content)
      return send(core, { type, from: userId, to, messageType, content, isKept, isCounted, messageUId, clientId })
    },

    'recall': ({ userId }, { messageUId }) => {
      const uid = text(messageUId)
      const own = ownMessage(userId, uid)
      if (!own) return refuse('no such message', { code: ChatError.REFUSED })
      db.run('delete from chatWaiting where copyId in (select id from chatCopy where messageUId = ?)', uid)
      db.run('delete from chatCopy where messageUId = ?', uid)
      db.run('delete from chatMessage where messageUId = ?', uid)
      return shown(own)
    },

    'conversations': ({ userId }, { count }): ChatConversation[] =>
      db.all<CopyRow & { unread: number }>(`select latest.*, unread from (${copies}) latest join
        (select max(id) id, sum(isUnread) unread from chatCopy where userId = ? and isListed group by type, targetId)
        using (id) order by id desc limit ?`, userId, whole(count, 300))
        .map(({ unread, ...latest }) => ({
          type: latest.type,
          targetId: latest.targetId,
          latestMessage: shown(latest),
          unreadMessageCount: unread,
        })),

    'history': ({ userId }, data) => {
      const [type, targetId] = conversationOf(data)
      if (type === GROUP && !isMember(core, targetId, userId)) {
        refuse('not in this group', { code: ChatError.NOT_IN_GROUP })
      }
      const rows = db.all<CopyRow>(`${copies} where copy.userId = ? and copy.type = ? and copy.targetId = ?
        order by copy.id desc limit ?`, userId, type, targetId, HISTORY_PAGE + 1)
      return { list: rows.slice(0, HISTORY_PAGE).reverse().map(shown), hasMore: rows.length > HISTORY_PAGE }
    },

    'total-unread': ({ userId }) =>
      db.one<{ n: number }>('select count(*) n from chatCopy where userId = ? and isUnread', userId)!.n,

    'unread': ({ userId }, data) =>
      db.one<{ n: number }>(`select count(*) n from chatCopy
        where userId = ? and type = ? and targetId = ? and isUnread`, userId, ...conversationOf(data))!.n,

    'mark-read': ({ userId }, data) => {
      db.run('update chatCopy set isUnread = 0 where userId = ? and type = ? and targetId = ?',
        userId, ...conversationOf(data))
    },

    'remove': ({ userId }, data) => {
      db.run('update chatCopy set isUnread = 0, isListed = 0 where userId = ? and type = ? and targetId = ?',
        userId, ...conversationOf(data))
    },

    'file-token': (_line, { fileName }) => {
      const token = randomBytes(16).toString('hex')
      fileTokens.add(token)
      const path = `/${randomBytes(16).toString('hex')}/${encodeURIComponent(text(fileName, 200) || 'file')}`
      return { token, bos: filesPath, path, bosToken: token, bosDate: new Date(core.now()).toISOString() }
    },

    'file-url': (_line, { hash, name, uploaded }) => ({
      downloadUrl: hash ? `${filesPath}/${text(hash)}/${encodeURIComponent(text(name))}` : record(uploaded).downloadUrl,
    }),
  }
  return answers
}

/** Only the app's own pages may listen; a page of another site would send its own address along. */
const isOwnPage = ({ headers }: IncomingMessage) =>
  !headers.origin || URL.parse(headers.origin)?.host === headers.host

const openLines = (core: Core, fileTokens: Set<string>) => {
  const answers = createAnswers(core, fileTokens)
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 2 * 1024 * 1024 })
  const lines = new Set<Line>()

  const answer = (line: Line, raw: string) => {
    const { id, ask, data } = JSON.parse(raw) as { id: number; ask: string; data?: Data }
    try {
      if (ask !== 'connect' && !line.userId) refuse('not signed in', { code: ChatError.BAD_TOKEN })
      if (!Object.hasOwn(answers, ask)) refuse(`no such request: ${ask}`, { code: ChatError.REFUSED })
      tell(line, { id, data: core.transaction(() => answers[ask](line, record(data))) ?? null })
    } catch (error) {
      if (!(error instanceof Refusal)) core.print(`chat ${ask} failed: ${(error as Error).stack}`)
      const { code, message } = error instanceof Refusal ? error : { code: ChatError.REFUSED, message: 'failed' }
      tell(line, { id, error: { code, message } })
    }
  }

  core.server.on('upgrade', (request, stream, head) => {
    const url = new URL(request.url ?? '/', 'http://localhost')
    if (url.pathname !== '/local/im') return
    if (!isOwnPage(request)) return void stream.destroy()
    sockets.handleUpgrade(request, stream, head, (socket) => {
      const line = { socket, clientId: url.searchParams.get('clientId') ?? '', userId: '' }
      lines.add(line)
      socket.on('message', (raw) => {
        try {
          answer(line, String(raw))
        } catch {
          socket.close(1007)
        }
      })
      socket.on('close', () => lines.delete(line))
    })
  })
  core.http.addHook('preClose', async () => lines.forEach(({ socket }) => socket.terminate()))

  core.onNotice(({ userId, except, ...notice }) => {
    let chosen = [...lines].filter((line) => !userId || line.userId === userId)
    if (except) chosen = chosen.filter(({ clientId }) => clientId !== except)
    // A phone shows a push notice once, however many tabs stand for it here.
    if (notice.kind.startsWith('push-')) chosen = [...new Map(chosen.map((line) => [line.clientId, line])).values()]
    for (const line of chosen) tell(line, notice)
  })
}

/** Where recordings and pictures of chats lie: two stores, in case the first refuses. */
const openFiles = ({ db, http }: Core, fileTokens: Set<string>) =>
  http.register(async (scope) => {
    if (!scope.hasContentTypeParser('multipart/form-data')) await scope.register(multipart)

    const keep = (hash: string, name: string, type: string, data: Buffer) => {
      db.run('insert or ignore into chatFile values (?, ?, ?, ?)', hash, name, type, data)
      return { hash, name }
    }

    scope.post(filesPath, async (request, reply) => {
      let token = ''
      for await (const part of request.parts({ limits: { fileSize: longestFile } })) {
        if (part.type === 'field') {
          if (part.fieldname === 'token') token = text(part.value)
        } else if (!fileTokens.delete(token)) {
          return reply.status(401).send({ error: 'bad token' })
        } else {
          const data = await part.toBuffer()
          return keep(createHash('sha256').update(data).digest('hex'), part.filename || 'file', part.mimetype, data)
        }
      }
      return reply.status(400).send({ error: 'no file' })
    })

    scope.post<{ Params: { hash: string; name: string } }>(`${filesPath}/:hash/:name`, async (request, reply) => {
      if (!fileTokens.delete(text(request.headers.authorization))) return reply.status(401).send({ error: 'bad token' })
      const file = await request.file({ limits: { fileSize: longestFile } })
      if (!file) return reply.status(400).send({ error: 'no file' })
      return keep(request.params.hash, request.params.name, file.mimetype, await file.toBuffer())
    })

    scope.get<{ Params: { hash: string; name: string } }>(`${filesPath}/:hash/:name`, async ({ params }, reply) => {
      const file = db.one<{ type: string; data: Buffer }>('select type, data from chatFile where hash = ?', params.hash)
      if (!file) return reply.status(404).send()
      // Anything but media is only ever saved, never shown as a page of this address.
      const isMedia = /^(image\/(?!svg)|audio\/|video\/)/.test(file.type)
      reply.header('x-content-type-options', 'nosniff')
      if (!isMedia) reply.header('content-disposition', 'attachment')
      return reply.type(isMedia ? file.type : 'application/octet-stream').send(file.data)
    })
  })

export const chat: Family = (core) => {
  const { api, db, local, seed } = core
  db.schema(`
    create table if not exists chatMessage (
      messageUId text primary key, senderUserId text, messageType text, content text, sentTime integer
    );
    create index if not exists chatMessageTime on chatMessage (sentTime);
    create table if not exists chatCopy (
      id integer primary key, userId text, type integer, targetId text, messageUId text,
      isUnread integer, isListed integer
    );
    create index if not exists chatCopyOf on chatCopy (userId, type, targetId);
    create index if not exists chatCopyMessage on chatCopy (messageUId);
    create table if not exists chatDevice (clientId text, userId text, primary key (clientId, userId));
    create index if not exists chatDeviceOf on chatDevice (userId);
    create table if not exists chatWaiting (clientId text, copyId integer, primary key (clientId, copyId));
    create table if not exists chatGroup (
      groupId text primary key, name text, groupAvatar text, userId text, type text,
      partyId text, communityId text, state text
    );
    create table if not exists chatMember (groupId text, userId text, primary key (groupId, userId));
    create table if not exists chatFile (hash text primary key, name text, type text, data blob);
  `)
  const fileTokens = new Set<string>()
  openLines(core, fileTokens)
  openFiles(core, fileTokens)

  api.on(messageApi.getGroupInfo, { open: true }, ({ params, userId }) => {
    const group = db.one<Group>('select * from chatGroup where groupId = ?', params.id) ?? refuse('群聊不存在')
    const owner = findUser(db, group.userId)
    const isOwner = group.userId === userId
    const isIn = isMember(core, group.groupId, userId)
    return {
      ...group,
      nickname: owner?.nickname ?? '',
      avatar: owner?.avatar ?? '',
      memberNum: members(core, group.groupId).length,
      member: Number(isIn),
      quit: Number(isIn && !isOwner),
      dismiss: Number(isOwner && group.state !== '-2'),
    }
  })

  local.post('/local/push', ({ body }) => {
    const { targetType, action, targetId, extra } = record(body.payload)
    const payload = { targetType: text(targetType), action: text(action), targetId: text(targetId), extra: text(extra) }
    sendPush(core, text(body.userId), payload, body.kind === 'click' ? 'click' : 'receive')
  })

  seed(() => seedChats(core))
}
