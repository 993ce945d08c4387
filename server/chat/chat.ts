import { ConversationType, type ChatMessage, type MessageContent, type PushPayload } from '@contracts/chat'
import type { Core } from '../core'
import { hasBlocked } from '../user/blocks'
import { findUser } from '../user/user'

const { PRIVATE, GROUP, SYSTEM } = ConversationType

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
  /** The window it was written in, which has it already. */
  lineId?: string
  /** Where the demo world's past needs another time than now. */
  at?: number
}

export interface Group {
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

export type CopyRow = Omit<ChatMessage, 'content'> & { id: number; content: string }

export const copies = `select copy.id, copy.userId ownerId, copy.type, copy.targetId, message.messageUId,
  message.senderUserId, message.messageType, message.content, message.sentTime
  from chatCopy copy join chatMessage message using (messageUId)`

export const shown = (copy: CopyRow): ChatMessage => {
  const { ownerId, type, targetId, messageUId, senderUserId, messageType, sentTime } = copy
  const content = JSON.parse(copy.content) as MessageContent
  return { messageUId, ownerId, type, targetId, senderUserId, messageType, content, sentTime }
}

export const members = ({ db }: Core, groupId: string) =>
  db.all<{ userId: string }>('select userId from chatMember where groupId = ? order by rowid', groupId).map(({ userId }) => userId)

export const isMember = ({ db }: Core, groupId: string, userId: string) =>
  !!db.one('select 1 from chatMember where groupId = ? and userId = ?', groupId, userId)

/** Whether somebody has used the app on this device. */
export const isDeviceOf = ({ db }: Core, clientId: string, userId: string) =>
  !!db.one('select 1 from chatDevice where clientId = ? and userId = ?', clientId, userId)

/** Everybody concerned gets a copy of their own, which waits for each of their devices until that has stored it. */
export const send = (core: Core, sent: Sent): ChatMessage => {
  const { db } = core
  const { type, from, to, messageType, content, lineId = '', at = core.now() } = sent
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
      // The device that sent it too: should it be closed before it has stored its copy, it gets one at the next connect.
      db.run(`insert into chatWaiting select clientId, copy.id from chatDevice join chatCopy copy using (userId)
        where userId = ? and messageUId = ?`, userId, message.messageUId)
    }
    core.send({ userId, kind: 'message', message: copy, except: userId === from ? lineId : '' })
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
export const sendSystemMessage = (core: Core, from: string, to: string, content: string, at?: number) =>
  send(core, { type: SYSTEM, from, to, at, messageType: 'RC:TxtMsg', content: { content } })

export const sendText = (core: Core, message: Pick<Sent, 'from' | 'to' | 'at'> & { type?: number; text: string }) => {
  const { from, to, at, type = PRIVATE, text } = message
  return send(core, { type, from, to, at, messageType: 'RC:TxtMsg', content: { content: text } })
}

/** Opens a page on each device on which the person uses the app. */
export const sendPush = (core: Core, userId: string, payload: PushPayload, kind: 'receive' | 'click' = 'receive') =>
  core.send({ userId, kind: `push-${kind}`, payload: JSON.stringify(payload) })
