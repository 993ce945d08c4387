import { shallowRef } from 'vue'
import { ChatError, ConversationType, type ChatMessage, type LocalMessage, type OutgoingMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { openChannel } from '@/platform/channel'
import { mayPass, releaseFile, writeDataUrl } from '@/platform/files'
import { RongIMLib } from '@/platform/im'
import { newId } from '@/platform/socket'
import { sqlite } from '@/platform/sqlite'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { now } from './clock'
import { File, rong } from './im'
import { getName } from './pickers'
import { getUserId, getUserInfo } from './session'
import { SQLite } from './sqlite'

/** Where a message goes, with the name and picture that its conversation shows. */
export interface Addressee {
  type: typeof ConversationType.PRIVATE | typeof ConversationType.GROUP
  id: Id
  name?: string
  avatar?: string
}

/** A message that the service has not taken yet. It keeps its id through all tries, so that it can arrive only once. */
export interface Unsent extends Omit<OutgoingMessage, 'type' | 'targetId'> {
  messageUId: string
  ownerId: Id
  to: Addressee
  sentTime: number
  /** A picture or recording still to be uploaded, as a data URL. */
  file?: string
  /** The service said no: it waits for its writer. */
  isRefused?: boolean
}

/** What the signed-in person has written and is not out yet, in the order of writing. */
export const unsent = shallowRef<Unsent[]>([])

const { FileType, MessageType } = RongIMLib

const ownCopy = (to: Addressee, userId: Id, message: Pick<ChatMessage, 'messageUId' | 'messageType' | 'content' | 'sentTime'>): LocalMessage => {
  const { messageUId, messageType, content, sentTime } = message
  const { type, id, name = '', avatar = '' } = to
  const isGroup = type === ConversationType.GROUP
  const field = (key: string) => String(content[key] ?? '')
  const words = messageType === 'RC:TxtMsg' ? rong.RongIMEmoji.emojiToSymbol(field('content')) : field('content')
  return {
    messageUId,
    chatId: 0,
    groupId: isGroup ? id : 0,
    talkId: isGroup ? id : 0,
    ...(isGroup && { groupName: name, groupAvatar: avatar }),
    userId,
    toId: id,
    toName: name,
    toAvatar: avatar,
    isMy: 1,
    type,
    messageType,
    createTime: now(),
    sentTime,
    anmitionPlay: false,
    content: messageType.includes('QVT') ? JSON.stringify(content) : words,
    duration: field('duration') || '0',
    imageUri: field('imageUri'),
    remoteUrl: field('remoteUrl'),
  }
}

const addressed = ({ messageType, content }: Unsent, url: string) =>
  messageType === MessageType.IMAGE ? { ...content, imageUri: url } : { ...content, content: url, remoteUrl: url }

/** How it stands in its chat meanwhile. */
export const recordOf = (entry: Unsent) =>
  ownCopy(entry.to, entry.ownerId, entry.file ? { ...entry, content: addressed(entry, entry.file) } : entry)

const chatPages = [
  ['talkPage_Info', 'talk-message'],
  ['partyGroupPage_Info', 'party-group'],
  ['groupPage_Info', 'group-message'],
  ['chatPage_Info', 'chat-message'],
] as const

const without = (messageUId?: string) => unsent.value.filter((entry) => entry.messageUId !== messageUId)

/** When the last known message was written. What is written now comes after it, however late this device's clock is. */
let latest = 0
const follow = (time: unknown) => (latest = Math.max(latest, Number(time) || 0))

/** Tells every open chat of a record; each takes what belongs to it. */
export const announce = (data: LocalMessage) => {
  follow(data.sentTime)
  if (data.messageUId) {
    unsent.value = without(data.messageUId)
    storage.remove(noteOf(data.messageUId))
    answer(data.messageUId, true)
  }
  for (const [name, init] of chatPages) bus.emit(name, { init, data })
}

// Who sent something hears what became of it.

const asking = new Map<string, { resolve: (isOut: boolean) => void; reject: (error: unknown) => void }>()

const answer = (messageUId: string, isOut: boolean) => {
  asking.get(messageUId)?.resolve(isOut)
  asking.delete(messageUId)
}

// What is stored

/** Not in the database yet, or not for want of room or because another person signed in just then: held until it takes them. */
const unstored = new Set<string>()

/** Another window may have the database just now, and whoever has written may leave at once. */
const noted = 'unstored-'
/** In letters: a minute's recording. Writing down a photo takes a moment, and waits until the app is put aside. */
const LARGEST_NOTE = 400_000
const noteOf = (messageUId: string) => noted + messageUId
const note = (entry: Unsent) => storage.set(noteOf(entry.messageUId), entry)
globalThis.document?.addEventListener('visibilitychange', () => {
  if (document.hidden) unsent.value.filter(({ messageUId }) => unstored.has(messageUId)).forEach(note)
})

const takeNotes = (userId: Id) => {
  const notes = storage.keys().filter((key) => key.startsWith(noted)).map((key) => storage.get<Unsent>(key))
  const found = notes.filter((entry) => entry?.ownerId === userId && !isHere(entry)) as Unsent[]
  for (const { messageUId } of found) unstored.add(messageUId)
  if (found.length) unsent.value = [...unsent.value, ...found]
}

/** Other windows show the same, and send nothing that was removed here. */
const windows = openChannel('velmora-outgoing')
windows.onmessage = () => void load()

const keep = async (entry: Unsent) => {
  const { messageUId } = entry
  unsent.value = [...without(messageUId), entry].sort((one, other) => one.sentTime - other.sentTime)
  unstored.add(messageUId)
  if ((entry.file?.length ?? 0) < LARGEST_NOTE) note(entry)
  try {
    await SQLite.setUnsent(messageUId, JSON.stringify(entry))
    unstored.delete(messageUId)
    // Some browsers keep no files: the database ends with the page.
    if (sqlite.isLasting()) storage.remove(noteOf(messageUId))
    windows.postMessage('')
  } catch {
    // The next connect tries again.
  }
}

/** Whose stored messages are among those above. */
let loaded: Id = ''

/** Another run of the app may have left some, and another window may have sent or removed some. */
const load = async (): Promise<void> => {
  const userId = getUserId()
  if (!userId) return
  if (loaded !== userId) takeNotes(userId)
  const before = unsent.value
  const rows = await SQLite.executeSQL<{ record: string }>('SELECT record FROM tb_outgoing').catch(() => undefined)
  const [newest] = await SQLite.executeSQL<{ time: number }>('SELECT MAX(sentTime) AS time FROM tb_message').catch(() => [])
  follow(newest?.time)
  if (userId !== getUserId()) return
  if (rows && unsent.value !== before) return load()
  loaded = userId
  if (!rows) return
  // A note that its file is uploaded can be ahead of what the page stored before it ended.
  const uploaded = new Map(before.filter(({ file }) => !file).map((entry) => [entry.messageUId, entry]))
  const stored = rows.map(({ record }) => JSON.parse(record) as Unsent).map((entry) => (entry.file && uploaded.get(entry.messageUId)) || entry)
  // The window that has written one may have stored it meanwhile.
  for (const { messageUId } of stored) unstored.delete(messageUId)
  const others = before.filter(({ messageUId }) => unstored.has(messageUId))
  if (!stored.length && !before.length) return
  unsent.value = [...stored, ...others].sort((one, other) => one.sentTime - other.sentTime)
  await Promise.all(others.filter(({ ownerId }) => ownerId === userId).map(keep))
}

// What goes out

/** Without a word from the connection, the next try comes after this time. */
const PAUSE = 10_000
/** A store that is out of order gets a whole file at each try: each pause is twice as long as the one before. */
const LONGEST_PAUSE = 600_000

/** What waits for its next try. */
const resting = new Set<() => void>()
const rest = (ms: number) =>
  new Promise<void>((resolve) => {
    const end = () => {
      resting.delete(end)
      resolve()
    }
    resting.add(end)
    setTimeout(end, ms)
  })
const goOn = () => resting.forEach((end) => end())

const isMine = ({ ownerId, isRefused }: Unsent) => !isRefused && ownerId === getUserId()
const isHere = ({ messageUId }: Unsent) => unsent.value.some((entry) => entry.messageUId === messageUId)

/** Everything else than a refusal says something of the line or the session, not of the message. */
const isRefusal = (error: unknown) => {
  const { code } = (error ?? {}) as { code?: number }
  if (code) return code === ChatError.REFUSED || code === ChatError.NOT_IN_GROUP
  return error instanceof Error && !(error instanceof TypeError) && !mayPass(error)
}

const refuse = async (entry: Unsent, error: unknown) => {
  if (isMine(entry) && isHere(entry)) await keep({ ...entry, isRefused: true })
  asking.get(entry.messageUId)?.reject(error)
  asking.delete(entry.messageUId)
}

const settle = async ({ to, ownerId }: Unsent, sent: ChatMessage) => {
  const owner = getUserInfo()
  // Somebody else may have signed in meanwhile: the service keeps the copy for its owner.
  if (!owner || owner.userId !== ownerId) return
  const copy = ownCopy(to, ownerId, sent)
  const tellList = () => bus.emit('messagePage_Info', { init: 'update', data: copy })
  announce(copy)
  tellList()
  try {
    await SQLite.setCreateMessages(owner, [copy])
    rong.im?.received({ ...sent, ownerId })
  } catch {
    // The service brings the copy again at the next connect.
  }
  // Again, for a list that was read meanwhile.
  if (getUserId() === ownerId) tellList()
}

/** The service has them, and this device is about to store them. What was written next doesn't wait for that. */
const taken = new Set<string>()

const handOver = (entry: Unsent) => {
  const { to, messageUId, messageType, content, isPersited, isCounted } = entry
  const message = { type: to.type, targetId: to.id, messageUId, messageType, content, isPersited, isCounted }
  return rong.sendCustomizedMsg(message, () => isHere(entry))
}

/** Answers whether the service has decided on all of them. Their copies are stored together. */
const deliver = async (given: Unsent[]) => {
  // The next person's turn comes with what is theirs.
  const entries = given.filter(isMine)
  const outcomes = await Promise.allSettled(entries.map(handOver))
  const decided = await Promise.all(outcomes.map(async (outcome, place) => {
    const entry = entries[place]!
    if (outcome.status === 'fulfilled') {
      taken.add(entry.messageUId)
      void settle(entry, outcome.value).finally(() => taken.delete(entry.messageUId))
    } else if (isRefusal(outcome.reason)) await refuse(entry, outcome.reason)
    else return !isHere(entry)
    return true
  }))
  return decided.every(Boolean)
}

let isSending = false
let isLineGone = false

/** On their way at once, as of a message to many: each would wait for the answer to the one before. */
const MOST_AT_ONCE = 50

/** In the order of writing, and in a conversation one after another. What is still being uploaded holds up nobody. */
const sendReady = async () => {
  if (isSending) return
  isSending = true
  const next = async () => {
    // What an earlier run has left goes first.
    while (loaded !== getUserId() && getUserId()) await load()
    const byConversation = new Map<Id, Unsent>()
    for (const entry of unsent.value) {
      if (entry.file || taken.has(entry.messageUId) || !isMine(entry)) continue
      if (byConversation.has(entry.to.id) || byConversation.size === MOST_AT_ONCE) break
      byConversation.set(entry.to.id, entry)
    }
    return [...byConversation.values()]
  }
  for (let entries = await next(); entries.length; entries = await next()) {
    if (await deliver(entries)) continue
    for (const messageUId of [...asking.keys()]) answer(messageUId, false)
    isLineGone = true
    await rest(PAUSE)
    isLineGone = false
  }
  isSending = false
}

/** The files on their way, each with what stops it. */
const uploading = new Map<string, AbortController>()

const put = async ({ messageType, file }: Unsent, signal: AbortSignal) => {
  const path = writeDataUrl(file!)
  const type = messageType === MessageType.IMAGE ? FileType.IMAGE : FileType.AUDIO
  const { downloadUrl } = await File.upload({ path, name: getName() }, type, signal).finally(() => releaseFile(path))
  return downloadUrl
}

/** Tries until the store has decided, or until nobody waits for this try any more. */
const upload = async (entry: Unsent) => {
  const { messageUId } = entry
  const own = new AbortController()
  uploading.set(messageUId, own)
  const isWanted = () => !own.signal.aborted && isMine(entry) && isHere(entry)

  const isDecided = async () => {
    try {
      const url = await put(entry, own.signal)
      // The database may still be busy with the file.
      if (isWanted()) void keep({ ...entry, file: undefined, content: addressed(entry, url) })
    } catch (error) {
      if (!isRefusal(error)) return false
      if (isWanted()) await refuse(entry, error)
    }
    return true
  }

  for (let pause = PAUSE; isWanted() && !(await isDecided()); pause = Math.min(pause * 2, LONGEST_PAUSE)) {
    answer(messageUId, false)
    await rest(pause)
  }
  if (uploading.get(messageUId) === own) uploading.delete(messageUId)
  void sendReady()
}

const stopUpload = (messageUId: string) => {
  uploading.get(messageUId)?.abort()
  uploading.delete(messageUId)
}

const send = () => {
  for (const entry of unsent.value) if (entry.file && isMine(entry) && !uploading.has(entry.messageUId)) void upload(entry)
  void sendReady()
}

/** What an earlier run or a broken line has left goes out, as at each connect. */
export const sendWaiting = async () => {
  await load()
  goOn()
  send()
}

/** What a page says of messages that wait for the line. */
export const LATER = '网络不佳,恢复后会自动发送'

/**
 * Puts a message into its chat, where it stays until it has gone out or its writer removes it. Resolves with whether
 * it is out; if not, it goes by itself as soon as there is a connection. Rejects where the service refuses it.
 */
export const sendTo = async (to: Addressee, message: Omit<OutgoingMessage, 'type' | 'targetId'>, file?: string) => {
  const ownerId = getUserId()
  if (!ownerId) throw new Error('nobody is signed in')
  latest = Math.max(now(), latest + 1)
  const entry = { ...message, messageUId: message.messageUId ?? newId(), ownerId, to, sentTime: latest, file }
  const answered = new Promise<boolean>((resolve, reject) => asking.set(entry.messageUId, { resolve, reject }))
  const kept = keep(entry)
  if (isLineGone) answer(entry.messageUId, false)
  send()
  const [isOut] = await Promise.all([answered, kept])
  return isOut
}

export const sendAgain = async (messageUId: string) => {
  const entry = unsent.value.find((one) => one.messageUId === messageUId)
  if (!entry) return
  stopUpload(messageUId)
  await keep({ ...entry, isRefused: false })
  goOn()
  send()
}

export const dropUnsent = async (messageUId: string) => {
  stopUpload(messageUId)
  unsent.value = without(messageUId)
  storage.remove(noteOf(messageUId))
  await SQLite.executeSQL('DELETE FROM tb_outgoing WHERE messageUId = ?', [messageUId])
  windows.postMessage('')
}

/** A conversation was deleted with all that stood in it. */
export const dropUnsentTo = async (type: number, id: Id) => {
  await load()
  const there = unsent.value.filter(({ to }) => to.type === type && to.id === id)
  await Promise.all(there.map(({ messageUId }) => dropUnsent(messageUId)))
}
