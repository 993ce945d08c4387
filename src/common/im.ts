import { ChatError, ConversationType, type ChatMessage, type OutgoingMessage } from '@contracts/chat'
import type { RongToken } from '@contracts/login'
import { loginApi } from '@/api/loginApi'
import { RongIMEmoji } from '@/platform/emoji'
import { uploadFile, UploadError } from '@/platform/files'
import { ImClient, RongIMLib, type ConnectionStatus } from '@/platform/im'
import { storage } from '@/platform/storage'
import { removeTabBarBadge, setTabBarBadge, showToast } from '@/runtime'
import { env } from './config'
import { readExact } from './json'
import { getUserId } from './session'

const MESSAGE_TAB = 2

const codeOf = (error: unknown) => (error as { code?: number } | undefined)?.code

const storedToken = () => storage.get<RongToken>('rongToken')

let joining: Promise<unknown> | undefined

/** A sign-in that was cut short has left no token, or that of whoever was here before. */
const askForToken = async () => {
  const userId = getUserId()
  const token = await loginApi.getUserRongToken({ custom: { silent: true } })
  if (getUserId() !== userId) return
  storage.set('rongToken', { userId, token })
  rong.init({ userId, token })
}

/** The client of whoever is signed in, or a rejection with this value where there is none. */
const client = async (otherwise?: unknown) => {
  if (!getUserId()) return Promise.reject(otherwise)
  if (storedToken()?.userId !== getUserId()) {
    joining ??= askForToken().finally(() => (joining = undefined))
    await joining.catch(() => Promise.reject(otherwise))
  }
  return rong.im ?? Promise.reject(otherwise)
}

/** A lost connection is made once more; when that fails, the first error stands. */
const withReconnect = async <T>(work: () => Promise<T>): Promise<T> => {
  try {
    return await work()
  } catch (error) {
    const token = storedToken()?.token
    if (codeOf(error) !== ChatError.LOST || !token) throw error
    await rong.setReset(token).catch(() => Promise.reject(error))
    return work()
  }
}

interface Listener {
  /** `false` keeps the message with the service until the next connect. */
  ReceiveMessage: (message: ChatMessage) => Promise<boolean> | boolean
  Read: (type: number, targetId: string) => void
  Connected: () => void
}
let listener: Listener | undefined

const watch = () => {
  if (!listener) return
  const { ReceiveMessage, Read, Connected } = listener
  rong.im?.watch({
    message: ReceiveMessage,
    read: ({ type, targetId }) => Read(type, targetId),
    status: (state) => {
      rong.imState = state
      if (state.status === 'connected') Connected()
    },
  })
}

/** The app's one chat client. Conversations are named by the other side's id and their type. */
export const rong = {
  im: undefined as ImClient | undefined,
  imState: undefined as ConnectionStatus | undefined,
  appkey: env.rongkey,
  RongIMLib,
  RongIMEmoji,
  clientid: '',

  init(credentials?: Partial<RongToken>) {
    if (!credentials?.token) return false
    rong.im?.disconnect()
    rong.im = new ImClient(env.imUrl, rong.appkey)
    watch()
    rong.setConnectIm(credentials.token).catch(() => {})
    return true
  },

  async setConnectIm(token: string): Promise<true> {
    if (!rong.im) return Promise.reject()
    try {
      await rong.im.connect(token)
      return true
    } catch (error) {
      // Whoever wants to chat next asks for another.
      if (codeOf(error) === ChatError.BAD_TOKEN && storedToken()?.token === token) storage.remove('rongToken')
      console.warn('chat', codeOf(error), (error as { message?: string }).message)
      return Promise.reject()
    }
  },

  setReset: (token: string) => rong.setConnectIm(token),

  /** Also hears the clients of whoever comes later. */
  setListener(next: Listener) {
    listener = next
    watch()
  },

  async setChangeUser(token: string) {
    await rong.im?.changeUser(token).catch(async () => {
      // Somebody else may have come meanwhile.
      if (storedToken()?.token === token) await rong.setConnectIm(token).catch(() => {})
    })
    // The badge still counts for the former person.
    await rong.setTabBarBadge()
  },

  imClose() {
    rong.im?.disconnect()
  },

  async sendMsg({ type, targetId, messageType, content, messageUId }: OutgoingMessage): Promise<ChatMessage> {
    const writer = getUserId()
    const im = await client()
    return im.send({ type, targetId, messageType, content, messageUId }, writer).catch(() => Promise.reject())
  },

  async sendCustomizedMsg(message: OutgoingMessage, isWanted?: () => boolean): Promise<ChatMessage> {
    const writer = getUserId()
    return (await client()).send(message, writer, isWanted)
  },

  async cancelMsg(message: { conversationType: number; targetId: string; messageUId: string; sentTime: number }) {
    const { conversationType: type, targetId, messageUId } = message
    const im = await client()
    return im.recall({ type, targetId, messageUId }).catch(() => Promise.reject())
  },

  /** All of them: one beyond the latest may be the one that isn't read. */
  async getChatList() {
    const im = await client()
    for (let count = 300; ; count *= 4) {
      const list = await withReconnect(() => im.conversations(count))
      if (list.length < count) return list
    }
  },

  async getUserChatList(targetId: string, type: number) {
    const im = await client(false)
    try {
      return await withReconnect(() => im.history({ targetId, type }))
    } catch (error) {
      if (codeOf(error) === ChatError.NOT_IN_GROUP) void showToast('您当前不在此群组.')
      throw error
    }
  },

  /** The messages before that time, the latest of them; `hasMore` tells whether others lie before those. */
  async getOlderMessages(targetId: string, type: number, before?: number) {
    return (await client()).history({ targetId, type, before })
  },

  getTotalUnreadCount: async () => (await client()).totalUnread(),

  async getUserRead(targetId: string, type: number | string): Promise<number> {
    if (!targetId) return 0
    // Nobody waits for a count while there is no line.
    const im = rong.imState?.status === 'disconnected' ? await Promise.reject<ImClient>(0) : await client(0)
    return im.unread({ targetId: String(targetId), type: Number(type) }).catch(() => Promise.reject(0))
  },

  /** All of a conversation, or what was sent `until` then; answers whether the service has heard. */
  async setCancelUserRead(targetId: string, type: number | string, until?: number) {
    return client().then((im) => im.markRead({ targetId: String(targetId), type: Number(type), until })).then(() => true, () => false)
  },

  async setDeleteChat(targetId: string, type: number | string, until?: number): Promise<boolean> {
    if (!targetId) return false
    const im = await client(false)
    return im.remove({ targetId: String(targetId), type: Number(type), until }).then(
      () => true,
      () => Promise.reject(false),
    )
  },

  async getSystemCancelRead(): Promise<number> {
    const system = (await rong.getChatList()).find(({ type }) => type === ConversationType.SYSTEM)
    return system?.unreadMessageCount ? 1 : 0
  },

  async setSystemCancelRead() {
    for (const { type, targetId } of await rong.getChatList()) {
      if (type !== ConversationType.SYSTEM) continue
      await rong.setCancelUserRead(targetId, type)
      await rong.setDeleteChat(targetId, type)
    }
  },

  async setDeleteNoCounted(userId: string) {
    const content = { content: 'del', extra: { userId } }
    const messageType = 'QVT:Message_NoCounted'
    rong
      .sendCustomizedMsg({ type: 1, targetId: getUserId(), messageType, content, isPersited: true, isCounted: false })
      .catch(() => {})
  },

  async setTabBarBadge() {
    if (!getUserId()) return removeTabBarBadge({ index: MESSAGE_TAB })
    const count = await rong.getTotalUnreadCount().catch(() => undefined)
    if (count === undefined) return
    if (count > 0) setTabBarBadge({ index: MESSAGE_TAB, text: String(Math.min(count, 99)) })
    else removeTabBarBadge({ index: MESSAGE_TAB })
  },
}

const upload = async (options: Parameters<typeof uploadFile>[0]) => {
  const { status, body } = await uploadFile(options)
  if (status !== 200) throw new UploadError(`upload answered ${status}`, status)
  return body
}

/** Puts a recording or picture where the message that follows can point to it. */
export const File = {
  async upload({ path, name }: { path: string; name: string }, fileType: number = RongIMLib.FileType.FILE, signal?: AbortSignal) {
    const im = await client()
    const leave = await im.fileToken(fileType, name ?? '')
    const data = await upload({ url: env.imFileUrl, path, fields: { token: leave.token }, signal }).catch(() => undefined)
    const stored = readExact(data) as { hash?: string; name: string } | undefined
    if (stored?.hash) return im.fileUrl(fileType, { hash: stored.hash, name: stored.name, uploaded: { data } })
    const url = leave.bos + leave.path
    await upload({ url, path, signal, headers: { 'authorization': leave.bosToken, 'x-bce-date': leave.bosDate } })
    return im.fileUrl(fileType, { uploaded: { downloadUrl: url, isBosRes: true } })
  },
}
