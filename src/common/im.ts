import { ChatError, ConversationType, type ChatMessage, type OutgoingMessage } from '@contracts/chat'
import type { RongToken } from '@contracts/login'
import { RongIMEmoji } from '@/platform/emoji'
import { uploadFile } from '@/platform/files'
import { ImClient, RongIMLib, type ConnectionStatus } from '@/platform/im'
import { storage } from '@/platform/storage'
import { removeTabBarBadge, setTabBarBadge, showToast } from '@/runtime'
import { env } from './config'
import { getUserId } from './session'

const MESSAGE_TAB = 2

const codeOf = (error: unknown) => (error as { code?: number } | undefined)?.code

const storedToken = () => storage.get<RongToken>('rongToken')

/** The client, or a rejection with this value where none was set up. */
const client = (otherwise?: unknown) => rong.im ?? Promise.reject(otherwise)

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
  Connected: () => void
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
    rong.setConnectIm(credentials.token).catch(() => {})
    return true
  },

  async setConnectIm(token: string): Promise<true> {
    const im = await client()
    try {
      await im.connect(token)
      return true
    } catch (error) {
      console.warn('chat', codeOf(error), (error as { message?: string }).message)
      return Promise.reject()
    }
  },

  setReset: (token: string) => rong.setConnectIm(token),

  setListener({ ReceiveMessage, Connected }: Listener) {
    rong.im?.watch({
      message: ReceiveMessage,
      status: (state) => {
        rong.imState = state
        if (state.status === 'connected') Connected()
      },
    })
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
    const [im, writer] = [await client(), getUserId()]
    return im.send({ type, targetId, messageType, content, messageUId }, writer).catch(() => Promise.reject())
  },

  sendCustomizedMsg: async (message: OutgoingMessage): Promise<ChatMessage> =>
    (await client()).send(message, getUserId()),

  async cancelMsg(message: { conversationType: number; targetId: string; messageUId: string; sentTime: number }) {
    const { conversationType: type, targetId, messageUId } = message
    const im = await client()
    return im.recall({ type, targetId, messageUId }).catch(() => Promise.reject())
  },

  async getChatList() {
    const im = await client()
    return withReconnect(() => im.conversations(300))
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

  getTotalUnreadCount: async () => (await client()).totalUnread(),

  async getUserRead(targetId: string, type: number | string): Promise<number> {
    if (!targetId) return 0
    const im = await client(0)
    return im.unread({ targetId: String(targetId), type: Number(type) }).catch(() => Promise.reject(0))
  },

  /** All of a conversation, or what was sent `until` then; answers whether the service has heard. */
  async setCancelUserRead(targetId: string, type: number | string, until?: number) {
    const answer = rong.im?.markRead({ targetId: String(targetId), type: Number(type), until })
    return answer ? answer.then(() => true, () => false) : false
  },

  async setDeleteChat(targetId: string, type: number | string): Promise<boolean> {
    if (!targetId) return false
    const im = await client(false)
    return im.remove({ targetId: String(targetId), type: Number(type) }).then(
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
    if (!storedToken()) return
    // After an ended session the service still counts for the person who was here.
    if (!getUserId()) return removeTabBarBadge({ index: MESSAGE_TAB })
    const count = await rong.getTotalUnreadCount().catch(() => undefined)
    if (count === undefined) return
    if (count > 0) setTabBarBadge({ index: MESSAGE_TAB, text: String(Math.min(count, 99)) })
    else removeTabBarBadge({ index: MESSAGE_TAB })
  },
}

const upload = async (options: Parameters<typeof uploadFile>[0]) => {
  const { status, body } = await uploadFile(options)
  if (status !== 200) throw new Error(`upload answered ${status}`)
  return body
}

/** Puts a recording or picture where the message that follows can point to it. */
export const File = {
  async upload({ path, name }: { path: string; name: string }, fileType: number = RongIMLib.FileType.FILE) {
    const im = await client()
    const leave = await im.fileToken(fileType, name ?? '')
    const data = await upload({ url: env.imFileUrl, path, fields: { token: leave.token } }).catch(() => undefined)
    if (data !== undefined) {
      const { hash, name: stored } = JSON.parse(data) as { hash: string; name: string }
      return im.fileUrl(fileType, { hash, name: stored, uploaded: { data } })
    }
    const url = leave.bos + leave.path
    await upload({ url, path, headers: { 'authorization': leave.bosToken, 'x-bce-date': leave.bosDate } })
    return im.fileUrl(fileType, { uploaded: { downloadUrl: url, isBosRes: true } })
  },
}
