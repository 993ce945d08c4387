import { randomBytes } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { WebSocket, WebSocketServer } from 'ws'
import { ChatError, ConversationType, type ChatConversation } from '@contracts/chat'
import { table } from '@/runtime/table'
import type { Core } from '../core'
import { Refusal, refuse } from '../refusal'
import { settings } from '../settings'
import { findUser } from '../user/user'
import { needed, record, text, whole } from '../values'
import { copies, isMember, send, shown, type CopyRow } from './chat'
import { filesPath } from './files'

const { PRIVATE, GROUP, SYSTEM } = ConversationType

/** How much of the past a device gets that a person uses for the first time. */
const FIRST_DELIVERY = 100
const HISTORY_PAGE = 20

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

const createAnswers = (core: Core, fileTokens: Map<string, string>) => {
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

  const answers = table<(line: Line, data: Data) => unknown>({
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

    /** All system notices together count as one, as in the list of conversations. */
    'total-unread': ({ userId }) =>
      db.one<{ n: number }>('select count(distinct iif(type = ?, 0, id)) n from chatCopy where userId = ? and isUnread', SYSTEM, userId)!.n,

    'unread': ({ userId }, data) =>
      db.one<{ n: number }>(`select count(*) n from chatCopy
        where userId = ? and type = ? and targetId = ? and isUnread`, userId, ...conversationOf(data))!.n,

    'mark-read': ({ userId }, data) => {
      db.run(`update chatCopy set isUnread = 0 where isUnread and userId = ? and type = ? and targetId = ? and exists
        (select 1 from chatMessage message where message.messageUId = chatCopy.messageUId and sentTime <= ?)`,
        userId, ...conversationOf(data), whole(data.until, Number.MAX_SAFE_INTEGER))
    },

    'remove': ({ userId }, data) => {
      db.run('update chatCopy set isUnread = 0, isListed = 0 where userId = ? and type = ? and targetId = ?',
        userId, ...conversationOf(data))
    },

    'file-token': (_line, { fileName }) => {
      const token = randomBytes(16).toString('hex')
      const place = randomBytes(16).toString('hex')
      fileTokens.set(token, place)
      const path = `/${place}/${encodeURIComponent(text(fileName, 200) || 'file')}`
      return { token, bos: filesPath, path, bosToken: token, bosDate: new Date(core.now()).toISOString() }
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
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 2 * 1024 * 1024 })
  const lines = new Set<Line>()

  const answer = (line: Line, raw: string) => {
    const { id, ask, data } = JSON.parse(raw) as { id: number; ask: string; data?: Data }
    try {
      if (ask !== 'connect' && !line.userId) refuse('not signed in', { code: ChatError.BAD_TOKEN })
      if (!answers[ask]) refuse(`no such request: ${ask}`, { code: ChatError.REFUSED })
      tell(line, { id, data: core.transaction(() => answers[ask](line, record(data))) ?? null })
    } catch (error) {
      if (!(error instanceof Refusal)) core.print(`chat ${ask} failed: ${(error as Error).stack}`)
      const { code, message } = error instanceof Refusal ? error : { code: ChatError.REFUSED, message: 'failed' }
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
      const line = { socket, clientId: new URLSearchParams(query).get('clientId') ?? '', userId: '' }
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
    if (except) chosen = chosen.filter(({ clientId }) => clientId !== except)
    // A phone shows a push notice once, however many tabs stand for it here.
    if (notice.kind.startsWith('push-')) chosen = [...new Map(chosen.map((line) => [line.clientId, line])).values()]
    for (const line of chosen) tell(line, notice)
  })
}
