import { ConversationType, type ChatMessage, type LocalMessage } from '@contracts/chat'
import type { RongToken } from '@contracts/login'
import type { UserInfo } from '@contracts/user'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { now } from './clock'
import { reportFault } from './faults'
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
const inTime = (answer: Promise<unknown>) => Promise.race([answer, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
/** When a name that could not be read is asked for again. */
const PAUSE = 10_000

interface Face {
  party?: Party
  isSettled?: boolean
  /** Whether the backend knew it. */
  answer: Promise<boolean>
  inTime: Promise<unknown>
}

/** Messages that come in a burst, as after a night, ask for each person and group once. */
const faces = new Map<string, Face>()
let isStoring = false

/** What comes later asks anew: a name may have changed, or could not be read. */
const forgetFaces = () => {
  if (isStoring) return
  for (const [id, { isSettled }] of faces) if (isSettled) faces.delete(id)
}

const faceOf = (id: string, read: (id: string) => Promise<Party | undefined>) => {
  const known = faces.get(id)
  if (known) return known
  const answer = read(id)
    .then((party) => !!(face.party = party), () => false)
    .finally(() => {
      face.isSettled = true
      forgetFaces()
    })
  const face: Face = { answer, inTime: inTime(answer) }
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
const nameOf = async (owner: UserInfo, id: string, face: Face): Promise<Party> => {
  await face.inTime
  if (face.party) return face.party
  const [row] = await SQLite.executeSQL<{ name: string; avatar: string }>(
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
  if (content.operation === 'Add') return `${nickname || operatorNickname} 加入群组`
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

/** Names that come after their messages take the place of those they were stored with; several that come at once in one go. */
const rename = (owner: UserInfo, messages: ChatMessage[], known: Faces[], then: (records: LocalMessage[]) => unknown) => {
  const late = new Set(known.flatMap(({ other, group }) => [other, group]).filter((face) => !!face && !face.party))
  let isDue = false
  const take = async () => {
    isDue = false
    if (getUserId() !== owner.userId) return
    const come = new Set([...late].filter((face) => face!.party))
    for (const face of come) late.delete(face)
    const records = messages.flatMap((message, place) =>
      Object.values(known[place]!).some((face) => come.has(face)) ? [build(owner, message, known[place]!)] : [])
    await then(await SQLite.setNames(owner, await Promise.all(records)))
  }
  for (const face of late) {
    void face!.answer.then((isKnown) => {
      if (!isKnown || isDue) return
      isDue = true
      setTimeout(() => void take().catch(reportFault))
    })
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
  const known = mine.map((message) => facesOf(owner, message))
  const records = await Promise.all(mine.map((message, place) => build(owner, message, known[place]!)))
  // The person may have changed while the names were fetched.
  if (getUserId() !== owner.userId) return []
  const notices = mine.filter(({ type }) => type === 6)
  await Promise.all(notices.map(({ targetId }) => SQLite.setCreateChatSystemList(owner, targetId)))
  await SQLite.setCreateMessages(owner, records)
  await tell(records)
  rename(owner, mine, known, tell)
  if (records.some(({ toName }) => !toName)) completeNames(PAUSE)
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
  const seen = list.filter(({ messageType }) => !unseen.has(messageType))
  const done = await storeEach(seen, async (messages) => {
    const known = messages.map((message) => facesOf(owner, message))
    await SQLite.setCreateMessages(owner, await Promise.all(messages.map((message, place) => build(owner, message, known[place]!))))
    rename(owner, messages, known, (records) => records.forEach(announce))
    return messages
  })
  if (seen.length && !done.length) throw new Error('no older message was stored')
  return hasMore ? list[0]?.sentTime : undefined
}

const keyOf = ({ ownerId, messageUId }: ChatMessage) => `${ownerId} ${messageUId}`

/** The service hands a message over again when the connection broke before it heard of its storing. */
const stored = new Set<string>()

const arrived: { message: ChatMessage; answer: (isDone: boolean) => void }[] = []

/** Stored together at most: a new device gets thousands at once, and shows the first while the names of others are read. */
const MOST = 100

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
  forgetFaces()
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
