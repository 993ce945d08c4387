import { ConversationType, type ChatMessage, type LocalMessage } from '@contracts/chat'
import type { RongToken } from '@contracts/login'
import type { UserInfo } from '@contracts/user'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { now } from './clock'
import { rong } from './im'
import { completeNames, readGroup, readPerson, type Party } from './names'
import { announce, sendWaiting } from './outgoing'
import { isRemoved, repeatReads } from './reads'
import { getUserId, getUserInfo } from './session'
import { SQLite } from './sqlite'

/** Typing, read marks and the control message leave no trace. */
const unseen = new Set(['QVT:Message_NoCounted', 'RC:TypSts', 'RC:SRSMsg'])

/** How long a message waits for the names that belong to it, and then for how many are unread. */
const PATIENCE = 3000
const inTime = <T>(answer: Promise<T>) =>
  Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE, undefined))])
/** When a name that could not be read is asked for again. */
const PAUSE = 10_000

/** Messages that come in a burst, as after a night, ask for each person and group once. Later ones ask anew. */
const faces = new Map<string, Promise<Party | undefined>>()

const faceOf = (id: string, read: (id: string) => Promise<Party | undefined>) => {
  const face = faces.get(id) ?? inTime(read(id).catch(() => undefined))
  faces.set(id, face)
  return face
}

/** Whose names a message needs, asked for when this is called; none for what I say myself to several. */
const facesOf = (owner: UserInfo, { type, targetId, senderUserId }: ChatMessage) => {
  const isMy = senderUserId === owner.userId
  return {
    other: isMy && type !== 1 ? undefined : faceOf(isMy ? targetId : senderUserId, readPerson),
    group: type === 3 ? faceOf(targetId, readGroup) : undefined,
  }
}
type Faces = ReturnType<typeof facesOf>

/** Where the backend can't say, or takes its time, it is called as before. */
const nameOf = async (owner: UserInfo, id: string, face: Promise<Party | undefined>): Promise<Party> => {
  const party = await face
  if (party) return party
  const [row] = await SQLite.executeSQL<Party>(
    'SELECT toName AS name, toAvatar AS avatar FROM tb_chat WHERE userId = ? AND toId = ? ORDER BY id LIMIT 1',
    [owner.userId, id],
  )
  return row ?? { name: '', avatar: '' }
}

const text = (value: unknown) => (typeof value === 'string' ? value : '')
/** What could not be stored would come again at each connect, and hold up whatever is read with it. */
const seconds = (value: unknown) => (typeof value === 'number' ? value : text(value))

/** What a change of a group's members reads like; other notices have no text. */
const noticeText = ({ content }: ChatMessage, nickname: string) => {
  const { operatorNickname = '' } = (content.data ?? {}) as { operatorNickname?: string }
  if (content.operation === 'Add') return `${nickname || operatorNickname || '新成员'} 加入群组`
  if (!['Kicked', 'Quit', 'Dismiss'].includes(text(content.operation))) return text(content.content)
  return `${operatorNickname} ${text(content.message)}`
}

const build = async (owner: UserInfo, message: ChatMessage, faces: Faces): Promise<LocalMessage> => {
  const { type, targetId, senderUserId, messageType, content } = message
  const isMy = senderUserId === owner.userId
  const isCustom = messageType.includes('QVT')
  const other = faces.other
    ? await nameOf(owner, isMy ? targetId : senderUserId, faces.other)
    : { name: owner.nickname, avatar: owner.avatar }
  const known = type === 1 || type === 3 || type === 6 ? other : { name: '', avatar: '' }
  const of = faces.group ? await nameOf(owner, targetId, faces.group) : { name: '', avatar: '' }
  const groupId = type === 3 ? targetId : ''
  const toId = { 1: targetId, 3: senderUserId, 6: '' }[type] ?? '0'

  let words = text(content.content)
  if (messageType === 'RC:GrpNtf' && type === 3) words = noticeText(message, other.name)
  if (type === 6 && other.name) words = `${other.name}-${words}`

  return {
    messageUId: message.messageUId,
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
    createTime: now(),
    sentTime: message.sentTime,
    anmitionPlay: false,
    content: isCustom ? JSON.stringify(content) : words,
    duration: isCustom ? '' : seconds(content.duration),
    imageUri: isCustom ? '' : text(content.imageUri),
    remoteUrl: messageType === 'RC:HQVCMsg' ? text(content.remoteUrl) : '',
  }
}

/** Whoever can't be named by now is once the backend can tell. */
const buildAll = async (owner: UserInfo, messages: ChatMessage[]) => {
  const records = await Promise.all(messages.map((message) => build(owner, message, facesOf(owner, message))))
  if (records.some(({ toName, groupId, groupName }) => !toName || (groupId && !groupName))) completeNames(PAUSE)
  return records
}

/** Tells the list of conversations and every chat. Each conversation's count is asked for once. */
const tell = async (records: LocalMessage[]) => {
  const counts = new Map<string, Promise<number | undefined>>()
  for (const record of records) {
    const { groupId, toId, type } = record
    // Notices are counted by their senders.
    const id = Number(type) === ConversationType.SYSTEM ? '' : String(groupId || toId)
    const key = `${type}-${id}`
    const count = counts.get(key) ?? rong.getUserRead(id, type).catch(() => undefined)
    counts.set(key, count)
    void count.then((found) => (record.readCount = found))
  }
  await inTime(Promise.all(counts.values()))
  for (const record of records) {
    if (getUserId() !== record.userId) return
    bus.emit('messagePage_Info', { init: 'message', data: record })
    announce(record)
  }
}

/**
 * Stores what has come and tells every chat page. Answers which messages are done with: one for somebody
 * who isn't signed in here stays with the chat service.
 */
export const setMsgList = async (messages: ChatMessage[]) => {
  const owner = getUserInfo()
  const mine = owner ? messages.filter(({ ownerId }) => ownerId === owner.userId) : []
  if (!owner || !mine.length) return []
  const records = await buildAll(owner, mine)
  // The person may have changed while the names were fetched.
  if (getUserId() !== owner.userId) return []
  const notices = mine.filter(({ type }) => type === 6)
  await Promise.all(notices.map(({ targetId }) => SQLite.setCreateChatSystemList(owner, targetId)))
  await SQLite.setCreateMessages(owner, records)
  await tell(records)
  setTimeout(() => void rong.setTabBarBadge(), 200)
  return mine
}

/** Answers which were stored: one that can't be doesn't hold up the others. */
const storeEach = async (messages: ChatMessage[], store: (some: ChatMessage[]) => Promise<ChatMessage[]>): Promise<ChatMessage[]> => {
  try {
    return await store(messages)
  } catch (error) {
    const done: ChatMessage[] = []
    if (messages.length > 1) for (const message of messages) done.push(...(await storeEach([message], store)))
    else console.error('a chat message was not stored', error instanceof Error ? error.message : '')
    return done
  }
}

/** Stores what was said before that time and only the service has; answers where to go on, if there is more. */
export const fetchOlder = async (type: number, id: string, before?: number) => {
  const owner = getUserInfo()
  if (!owner) return undefined
  const { list, hasMore } = await rong.getOlderMessages(id, type, before)
  const seen = list.filter((message) => !unseen.has(message.messageType) && !isRemoved(message))
  const done = await storeEach(seen, async (messages) => {
    await SQLite.setCreateMessages(owner, await buildAll(owner, messages))
    return messages
  })
  if (!isStoring) faces.clear()
  if (seen.length && !done.length) throw new Error('no older message was stored')
  return hasMore ? list[0]?.sentTime : undefined
}

const keyOf = ({ ownerId, messageUId }: ChatMessage) => `${ownerId} ${messageUId}`

/** The service hands a message over again when the connection broke before it heard of its storing. */
const stored = new Set<string>()

const arrived: { message: ChatMessage; answer: (isDone: boolean) => void }[] = []

/** Stored together at most: a new device gets thousands at once, and shows the first while the names of others are read. */
const MOST = 100

let isStoring = false

/** In the order of arrival. What comes meanwhile is stored together. */
const storeArrived = async () => {
  if (isStoring) return
  isStoring = true
  while (arrived.length) {
    const all = arrived.splice(0, MOST)
    const fresh = new Map(all.map(({ message }) => [keyOf(message), message]))
    for (const key of fresh.keys()) if (stored.has(key)) fresh.delete(key)
    for (const message of await storeEach([...fresh.values()], setMsgList)) stored.add(keyOf(message))
    for (const { message, answer } of all) answer(stored.has(keyOf(message)))
  }
  isStoring = false
  faces.clear()
}

const ReceiveMessage = (message: ChatMessage): Promise<boolean> | boolean => {
  if (unseen.has(message.messageType) || isRemoved(message)) return true
  const owner = getUserInfo()
  // Those that wait for others have their names by the time it is their turn.
  if (owner && owner.userId === message.ownerId) facesOf(owner, message)
  return new Promise((answer) => {
    arrived.push({ message, answer })
    void storeArrived()
  })
}

const Read = (type: number, targetId: string) => {
  // All notices stand in one row.
  const id = type === ConversationType.SYSTEM ? String(type) : targetId
  bus.emit('messagePage_Info', { init: 'read', data: { type, id } })
  void rong.setTabBarBadge()
}

const Connected = () => {
  completeNames()
  void repeatReads()
  void sendWaiting()
  bus.emit('chatConnected')
}

/** Listens, and connects with the credentials of whoever is signed in. */
export const rongIM = () => {
  rong.setListener({ ReceiveMessage, Read, Connected })
  const credentials = storage.get<RongToken>('rongToken')
  if (credentials?.userId === getUserId()) rong.init(credentials)
  // Makes up for a token that never came.
  else void rong.setTabBarBadge()
}
