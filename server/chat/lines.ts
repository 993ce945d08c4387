import { randomBytes } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { WebSocket, WebSocketServer } from 'ws'
import { ChatError, ConversationType, LONGEST_REQUEST, type ChatConversation } from '@contracts/chat'
import { longest } from '@contracts/lengths'
import { table } from '@/runtime/table'
import type { Core } from '../core'
import { isNoRoom } from '../database'
import { hasTooManyDots } from '../dots'
import { Refusal, refuse } from '../refusal'
import { settings } from '../settings'
import { findUser } from '../user/user'
import { needed, record, text, whole } from '../values'
import { copies, isMember, send, shown, type CopyRow } from './chat'
import { filesPath } from './files'

const { PRIVATE, GROUP, SYSTEM } = ConversationType

/** No card is nested deeper. What can't be written out again would keep its receivers from ever connecting. */
const DEEPEST = 20

const isDeep = (value: unknown, left = DEEPEST): boolean =>
  typeof value === 'object' && value !== null && (!left || Object.values(value).some((member) => isDeep(member, left - 1)))

const isLong = (value: unknown): boolean =>
  typeof value === 'string' ? value.length > longest.message : typeof value === 'object' && Object.values(value ?? {}).some(isLong)

/** Of all fields together, as they are written out: each receiver reads a card anew at each opening of its chat. */
const LONGEST_CONTENT = 10 * longest.message

/** How many messages of each conversation a device gets that a person uses for the first time; chats read the others. */
const FIRST_DELIVERY = 3
const HISTORY_PAGE = 20

interface Line {
  id: string
  socket: WebSocket
  clientId: string
  token: string
  /** Nobody once the session has ended. */
  readonly userId: string
}

type Data = Record<string, unknown>

const tell = ({ socket }: Line, message: object) => {
  if (socket.readyState === WebSocket.OPEN) socket.send(JSON.stringify(message))
}

const conversationOf = (data: Data) => [whole(data.type), text(data.targetId)] as const

const createAnswers = (core: Core, fileTokens: Map<string, string>) => {
  const { db } = core

  /** What this device has not stored yet. */
  const waiting = ({ userId, clientId }: Line) => {
    if (db.run('insert or ignore into chatDevice values (?, ?)', clientId, userId)) {
      // Notices leave the list when they are read; a removed conversation doesn't come back.
      db.run(`insert into chatWaiting select ?, id from
        (select id, row_number() over (partition by type, targetId order by id desc) place
          from chatCopy where userId = ? and (isListed or type = ?)) where place <= ?`, clientId, userId, SYSTEM, FIRST_DELIVERY)
    }
    return db.all<CopyRow>(`${copies} join chatWaiting waiting on waiting.copyId = copy.id
      where waiting.clientId = ? and copy.userId = ? order by copy.id`, clientId, userId).map(shown)
  }

  const ownMessage = (userId: string, messageUId: string) =>
    db.one<CopyRow>(`${copies} where copy.userId = ? and messageUId = ? and senderUserId = ?`, userId, messageUId, userId)

  const unread = (userId: string, type: number, targetId: string) =>
    db.one<{ n: number }>(`select count(*) n from chatCopy
      where userId = ? and type = ? and targetId = ? and isUnread`, userId, type, targetId)!.n

  /** A conversation's messages that were sent until then: a device may tell late of what it did. */
  const byThen = 'exists (select 1 from chatMessage message where message.messageUId = chatCopy.messageUId and sentTime <= ?)'
  const upTo = `userId = ? and type = ? and targetId = ? and ${byThen}`

  const answers = table<(line: Line, data: Data) => unknown>({
    'connect': (line, { appKey, token }) => {
      if (appKey !== settings.rongKey) return refuse('wrong app key', { code: ChatError.BAD_TOKEN })
      line.token = text(token)
      if (!line.userId) refuse('wrong token', { code: ChatError.BAD_TOKEN })
      for (const message of waiting(line)) tell(line, { kind: 'message', message })
      return { userId: line.userId }
    },

    'disconnect': (line) => {
      line.token = ''
    },

    'received': ({ clientId }, { ownerId, messageUId, isLasting }) => {
      const copy = db.one<{ id: number; type: number; targetId: string }>(
        'select id, type, targetId from chatCopy where userId = ? and messageUId = ?', text(ownerId), text(messageUId))
      if (!copy) return
      if (isLasting !== false) return void db.run('delete from chatWaiting where clientId = ? and copyId = ?', clientId, copy.id)
      // A page that only remembers it leaves the next one as it would a new device.
      db.run(`delete from chatWaiting where clientId = ? and copyId in
        (select copyId from chatWaiting waiting cross join chatCopy copy on copy.id = copyId
          where clientId = ? and copyId <= ? and userId = ? and type = ? and targetId = ? order by copyId desc limit -1 offset ?)`,
      clientId, clientId, copy.id, text(ownerId), copy.type, copy.targetId, FIRST_DELIVERY)
    },

    'send': ({ userId, id: lineId }, data) => {
      const [type, to] = conversationOf(data)
      const messageType = needed(data.messageType, 'a message needs a type')
      const messageUId = text(data.messageUId)
      // Sent again because the first answer got lost.
      const known = ownMessage(userId, messageUId)
      if (known) return shown(known)
      // What happens to a group only the service tells.
      if (messageType === 'RC:GrpNtf') refuse('not for people', { code: ChatError.REFUSED })
      if (type === GROUP && !isMember(core, to, userId)) refuse('not in this group', { code: ChatError.NOT_IN_GROUP })
      if (type !== GROUP && (type !== PRIVATE || !findUser(db, to))) refuse('nobody there', { code: ChatError.REFUSED })
      const flag = (value: unknown) => (typeof value === 'boolean' ? value : undefined)
      const [isKept, isCounted] = [flag(data.isPersited), flag(data.isCounted)]
      const content = record(data.content)
      if (isDeep(content)) refuse('nested too deep', { code: ChatError.REFUSED })
      // A picture's content is the picture itself, made small.
      const isTooLong = messageType !== 'RC:ImgMsg' && (isLong(content) || JSON.stringify(content).length > LONGEST_CONTENT)
      if (isTooLong) refuse('text too long', { code: ChatError.REFUSED })
      if (messageType === 'RC:ImgMsg' && hasTooManyDots(Buffer.from(text(content.content), 'base64'))) {
        refuse('picture too large', { code: ChatError.REFUSED })
      }
      return send(core, { type, from: userId, to, messageType, content, isKept, isCounted, messageUId, lineId })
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
      const before = whole(data.before, Number.MAX_SAFE_INTEGER)
      const rows = db.all<CopyRow>(`${copies} where copy.userId = ? and copy.type = ? and copy.targetId = ? and copy.isListed
        and sentTime < ? order by copy.id desc limit ?`, userId, type, targetId, before, HISTORY_PAGE + 1)
      return { list: rows.slice(0, HISTORY_PAGE).reverse().map(shown), hasMore: rows.length > HISTORY_PAGE }
    },

    /** All system notices together count as one, as in the list of conversations. */
    'total-unread': ({ userId }) =>
      db.one<{ n: number }>('select count(distinct iif(type = ?, 0, id)) n from chatCopy where userId = ? and isUnread', SYSTEM, userId)!.n,

    'unread': ({ userId }, data) => unread(userId, ...conversationOf(data)),

    'mark-read': ({ userId, id }, data) => {
      const [type, targetId] = conversationOf(data)
      const isChanged = db.run(`update chatCopy set isUnread = 0 where isUnread and ${upTo}`,
        userId, type, targetId, whole(data.until, Number.MAX_SAFE_INTEGER))
      if (isChanged && !unread(userId, type, targetId)) core.send({ userId, kind: 'read', type, targetId, except: id })
    },

    'remove': ({ userId, clientId }, data) => {
      const [type, targetId] = conversationOf(data)
      const until = whole(data.until, Number.MAX_SAFE_INTEGER)
      db.run(`update chatCopy set isUnread = 0, isListed = 0 where ${upTo}`, userId, type, targetId, until)
      // One sender's notices are removed once they are read, and still stand in the app; all of them go by this id.
      if (type === SYSTEM && targetId !== String(SYSTEM)) return
      db.run(`delete from chatWaiting where clientId = ? and copyId in
        (select id from chatCopy where userId = ? and type = ? and (targetId = ? or type = ${SYSTEM}) and ${byThen})`,
      clientId, userId, type, targetId, until)
    },

    'file-token': (_line, { fileName }) => {
      const [token, bosToken, place] = [0, 0, 0].map(() => randomBytes(16).toString('hex')) as [string, string, string]
      fileTokens.set(token, '').set(bosToken, place)
      const path = `/${place}/${encodeURIComponent(text(fileName, 200) || 'file')}`
      return { token, bos: filesPath, path, bosToken, bosDate: new Date(core.now()).toISOString() }
    },

    'file-url': (_line, { hash, name, uploaded }) => ({
      downloadUrl: hash ? `${filesPath}/${text(hash)}/${encodeURIComponent(text(name))}` : record(uploaded).downloadUrl,
    }),
  })
  return answers
}

/** Only the app's own pages may listen; a page of another site would send its own address along. */
const isOwnPage = ({ headers }: IncomingMessage) =>
  !headers.origin || (URL.canParse(headers.origin) && new URL(headers.origin).host === headers.host)

/** The service's side of the socket. */
export const openLines = (core: Core, fileTokens: Map<string, string>) => {
  const answers = createAnswers(core, fileTokens)
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_REQUEST })
  const lines = new Set<Line>()

  const answer = (line: Line, raw: string) => {
    const { id, ask, data } = JSON.parse(raw) as { id: number; ask: string; data?: Data }
    try {
      if (ask !== 'connect' && !line.userId) refuse('not signed in', { code: ChatError.BAD_TOKEN })
      if (!answers[ask]) refuse(`no such request: ${ask}`, { code: ChatError.REFUSED })
      tell(line, { id, data: core.transaction(() => answers[ask](line, record(data))) ?? null })
    } catch (error) {
      if (!(error instanceof Refusal)) core.print(`chat ${ask} failed: ${(error as Error).stack}`)
      const { code, message } = error instanceof Refusal ? error
        : isNoRoom(error) ? { code: ChatError.LOST, message: 'no room' } : { code: ChatError.REFUSED, message: 'failed' }
      tell(line, { id, error: { code, message } })
    }
  }

  core.server.on('upgrade', (request, stream, head) => {
    // Without a listener a broken connection would end the process, here and below.
    stream.on('error', () => stream.destroy())
    const [path, query] = request.url!.split('?')
    const isOurs = path === '/local/im'
    // The development build listens for sockets of its own.
    if (!isOurs && core.server.listenerCount('upgrade') > 1) return
    if (!isOurs || !isOwnPage(request)) return void stream.destroy()
    sockets.handleUpgrade(request, stream, head, (socket) => {
      const line: Line = {
        id: core.id(),
        socket,
        clientId: new URLSearchParams(query).get('clientId') ?? '',
        token: '',
        get userId() {
          return core.whoseChat(this.token)
        },
      }
      lines.add(line)
      socket.on('message', (raw) => {
        try {
          answer(line, String(raw))
        } catch {
          socket.close(1007)
        }
      })
      // It closes itself then.
      socket.on('error', () => {})
      socket.on('close', () => lines.delete(line))
    })
  })
  core.http.addHook('preClose', async () => lines.forEach(({ socket }) => socket.terminate()))

  core.onNotice(({ userId, except, ...notice }) => {
    let chosen = [...lines].filter((line) => !userId || line.userId === userId)
    if (except) chosen = chosen.filter(({ id }) => id !== except)
    // A phone shows a push notice once, however many tabs stand for it here.
    if (notice.kind.startsWith('push-')) chosen = [...new Map(chosen.map((line) => [line.clientId, line])).values()]
    for (const line of chosen) tell(line, notice)
  })
}
