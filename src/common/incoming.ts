import type { ChatMessage, LocalMessage } from '@contracts/chat'
import type { RongToken } from '@contracts/login'
import type { UserInfo } from '@contracts/user'
import type { RequestOptions } from '@/api/calls'
import { messageApi } from '@/api/messageApi'
import { myApi } from '@/api/myApi'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { rong } from './im'
import { repeatReads } from './reads'
import { getUserId, getUserInfo } from './session'
import { SQLite } from './sqlite'

interface Party {
  name: string
  avatar: string
}

/** Typing, read marks and the control message leave no trace. */
const unseen = new Set(['QVT:Message_NoCounted', 'RC:TypSts', 'RC:SRSMsg'])

const chatPages = [
  ['talkPage_Info', 'talk-message'],
  ['partyGroupPage_Info', 'party-group'],
  ['groupPage_Info', 'group-message'],
  ['chatPage_Info', 'chat-message'],
] as const

/** Tells every open chat of a record; each takes what belongs to it. */
export const announce = (data: LocalMessage) => {
  for (const [name, init] of chatPages) bus.emit(name, { init, data })
}

/** Messages that come in a burst, as after a night, ask for each person and group once. */
const records = new Map<string, Promise<unknown>>()

const read = <T>(endpoint: (id: string, options: RequestOptions) => Promise<T>, id: string) => {
  const record = records.get(id) ?? endpoint(id, { custom: { silent: true } })
  records.set(id, record)
  return record as Promise<T>
}

/** How a conversation is known already, for when the backend can't say. */
const storedParty = async (owner: UserInfo, id: string): Promise<Party> => {
  const [row] = await SQLite.executeSQL<{ name: string; avatar: string }>(
    'SELECT toName AS name, toAvatar AS avatar FROM tb_chat WHERE userId = ? AND toId = ? ORDER BY id LIMIT 1',
    [owner.userId, id],
  )
  return row ?? { name: '', avatar: '' }
}

const person = async (owner: UserInfo, userId: string): Promise<Party> => {
  try {
    const found = await read(myApi.getUserInfo, userId)
    return { name: found.nickname, avatar: found.avatar }
  } catch {
    return storedParty(owner, userId)
  }
}

const group = async (owner: UserInfo, groupId: string): Promise<Party> => {
  try {
    const found = await read(messageApi.getGroupInfo, groupId)
    return { name: found.name, avatar: found.groupAvatar }
  } catch {
    return storedParty(owner, groupId)
  }
}

const text = (value: unknown) => (typeof value === 'string' ? value : '')

/** What a change of a group's members reads like; other notices have no text. */
const noticeText = ({ content }: ChatMessage, nickname: string) => {
  if (content.operation === 'Add') return `${nickname} 加入群组`
  if (!['Kicked', 'Quit', 'Dismiss'].includes(text(content.operation))) return text(content.content)
  const { operatorNickname = '' } = (content.data ?? {}) as { operatorNickname?: string }
  return `${operatorNickname} ${text(content.message)}`
}

const build = async (owner: UserInfo, message: ChatMessage): Promise<LocalMessage> => {
  const { type, targetId, senderUserId, messageType, content } = message
  const isMy = senderUserId === owner.userId
  const isCustom = messageType.includes('QVT')
  const other =
    isMy && type !== 1
      ? { name: owner.nickname, avatar: owner.avatar }
      : await person(owner, isMy ? targetId : senderUserId)
  const known = type === 1 || type === 3 || type === 6 ? other : { name: '', avatar: '' }
  const of = type === 3 ? await group(owner, targetId) : { name: '', avatar: '' }
  const groupId = type === 3 ? targetId : ''
  const toId = { 1: targetId, 3: senderUserId, 6: '' }[type] ?? '0'

  let words = text(content.content)
  if (messageType === 'RC:GrpNtf' && type === 3) words = noticeText(message, other.name)
  if (type === 6) words = `${other.name}-${words}`

  return {
    chatId: 0,
    groupId,
    talkId: groupId,
    groupAvatar: of.avatar,
    groupName: of.name,
    userId: owner.userId,
    toId,
    toAvatar: known.avatar,
    toName: known.name,
    isMy: isMy ? 1 : 0,
    type,
    messageType,
    createTime: Date.now(),
    sentTime: message.sentTime,
    anmitionPlay: false,
    readCount: await rong.getUserRead(groupId || toId, type).catch(() => 0),
    content: isCustom ? JSON.stringify(content) : words,
    duration: isCustom ? '' : ((content.duration as number | undefined) ?? ''),
    imageUri: isCustom ? '' : text(content.imageUri),
    remoteUrl: messageType === 'RC:HQVCMsg' ? text(content.remoteUrl) : '',
  }
}

/**
 * Stores one message and tells every chat page. Answers whether it is done with: a message for somebody
 * who isn't signed in here, or one that could not be stored, stays with the chat service.
 */
export const setMsgList = async (message: ChatMessage) => {
  const owner = getUserInfo()
  if (!owner || owner.userId !== message.ownerId) return false
  const record = await build(owner, message)
  // The person may have changed while the names were fetched.
  if (getUserId() !== owner.userId) return false
  if (message.type === 6) await SQLite.setCreateChatSystemList(owner, message.targetId)
  await SQLite.setCreateMessage(owner, record)
  if (getUserId() !== owner.userId) return true
  bus.emit('messagePage_Info', { init: 'message', data: record })
  announce(record)
  setTimeout(() => void rong.setTabBarBadge(), 200)
  return true
}

let last: Promise<unknown> = Promise.resolve()

/** The service hands a message over again when the connection broke before it heard of its storing. */
const stored = new Set<string>()

const receive = async (message: ChatMessage) => {
  const key = `${message.ownerId} ${message.messageUId}`
  if (stored.has(key)) return true
  const isDone = await setMsgList(message)
  if (isDone) stored.add(key)
  return isDone
}

/** One at a time, in the order of arrival; one that fails doesn't hold up the next. */
const ReceiveMessage = (message: ChatMessage): Promise<boolean> | boolean => {
  if (unseen.has(message.messageType)) return true
  const done = last.then(() => receive(message)).catch((error: unknown) => {
    console.error('a chat message was not stored', error instanceof Error ? error.message : '')
    return false
  })
  last = done
  void done.then(() => last === done && records.clear())
  return done
}

/** Connects with the stored credentials and listens. */
export const rongIM = () => {
  if (rong.init(storage.get<RongToken>('rongToken'))) rong.setListener({ ReceiveMessage, Connected: () => void repeatReads() })
}
