import {
  ChatError,
  ConversationType,
  type ChatConversation,
  type ChatMessage,
  type FileToken,
  type OutgoingMessage,
} from '@contracts/chat'
import { newId, socket, type SocketError } from './socket'
import { sqlite } from './sqlite'

export interface Conversation {
  type: number
  targetId: string
}

export interface ConnectionStatus {
  status: 'connected' | 'disconnected'
}

export interface Listener {
  /** `false` leaves the message with the service, which hands it over again at the next connect. */
  message: (message: ChatMessage) => Promise<boolean> | boolean
  /** Read to its end in another window or on another device. */
  read: (of: Conversation) => void
  status: (state: ConnectionStatus) => void
}

const FileType = { FILE: 1, IMAGE: 2, AUDIO: 3 } as const
const MessageType = { TEXT: 'RC:TxtMsg', VOICE: 'RC:HQVCMsg', IMAGE: 'RC:ImgMsg', GROUP_NOTICE: 'RC:GrpNtf' } as const

export const RongIMLib = { ConversationType, FileType, MessageType, ErrorCode: ChatError }

/** The chat service as one person uses it from this device. */
export class ImClient {
  private token = ''
  private signedIn?: Promise<{ userId: string }>
  private listener?: Listener
  private stop: (() => void)[] = []

  constructor(
    address: string,
    private readonly appKey: string,
  ) {
    socket.open(address)
  }

  /** Signs in, and again after each break of the connection until `disconnect`. */
  connect(token: string) {
    this.token = token
    this.signedIn = undefined
    return this.signIn()
  }

  changeUser(token: string) {
    return this.connect(token)
  }

  /** One listener at a time: a new one takes the former's place. */
  watch(listener: Listener) {
    this.unwatch()
    this.listener = listener
    this.stop = [
      socket.on<{ message: ChatMessage }>('message', async ({ message: found }) => {
        if (await listener.message(found)) this.received(found)
      }),
      socket.on<Conversation>('read', listener.read),
      socket.on('open', () => void this.signIn().catch(() => {})),
      socket.on('close', () => {
        this.signedIn = undefined
        listener.status({ status: 'disconnected' })
      }),
    ]
  }

  disconnect() {
    this.unwatch()
    if (this.token) socket.ask('disconnect').catch(() => {})
    this.token = ''
    this.signedIn = undefined
  }

  /**
   * Tried twice when the connection breaks: the service may have taken the message already, and knows it by its id.
   * Nothing goes out in the name of somebody else than its writer, as while one person follows another, nor what its
   * writer has removed while there was no connection.
   */
  send = (message: OutgoingMessage, writer: string, isWanted = () => true) => {
    const once = async () => {
      const { userId } = await this.present()
      if (userId !== writer) throw { code: ChatError.BAD_TOKEN, message: 'the person has changed' }
      if (!isWanted()) throw { code: ChatError.LOST, message: 'the message was removed' }
      return socket.ask<ChatMessage>('send', { ...message, messageUId })
    }
    const messageUId = message.messageUId ?? newId()
    return once().catch((error: SocketError) => (error.code === ChatError.LOST ? once() : Promise.reject(error)))
  }

  /**
   * This device has stored the message; until then the service hands it over at each connect. Where it lasts only as
   * long as the page, the next page is given the latest ones again.
   */
  received = ({ ownerId, messageUId }: ChatMessage) =>
    void socket.ask('received', { ownerId, messageUId, isLasting: sqlite.isLasting() }).catch(() => {})

  recall = (message: Conversation & { messageUId: string }) => this.ask<ChatMessage>('recall', message)
  conversations = (count: number) => this.ask<ChatConversation[]>('conversations', { count })
  history = (of: Conversation & { before?: number }) => this.ask<{ list: ChatMessage[]; hasMore: boolean }>('history', of)
  totalUnread = () => this.ask<number>('total-unread')
  unread = (of: Conversation) => this.ask<number>('unread', of)
  markRead = (of: Conversation & { until?: number }) => this.ask<null>('mark-read', of)
  remove = (of: Conversation & { until?: number }) => this.ask<null>('remove', of)
  fileToken = (fileType: number, fileName: string) => this.ask<FileToken>('file-token', { fileType, fileName })

  fileUrl = (fileType: number, file: { hash?: string; name?: string; uploaded: object }) =>
    this.ask<{ downloadUrl: string }>('file-url', { fileType, ...file })

  private unwatch() {
    this.stop.forEach((off) => off())
    this.stop = []
    this.listener = undefined
  }

  private signIn() {
    if (!this.token) return Promise.reject({ code: ChatError.LOST, message: 'not connected' })
    return (this.signedIn ??= socket.ask<{ userId: string }>('connect', { appKey: this.appKey, token: this.token }).then(
      (person) => {
        this.listener?.status({ status: 'connected' })
        return person
      },
      (error) => {
        this.signedIn = undefined
        throw error
      },
    ))
  }

  /** Who is signed in now; while one waited for that, somebody else may have come. */
  private async present() {
    for (;;) {
      const signedIn = this.signIn()
      const person = await signedIn
      if (signedIn === this.signedIn) return person
    }
  }

  private async ask<T>(name: string, data?: object) {
    await this.present()
    return socket.ask<T>(name, data)
  }
}
