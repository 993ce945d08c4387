/** 1 private chat, 3 group chat (a session's or a talk's id is its group's id), 6 system notices. */
export const ConversationType = { PRIVATE: 1, GROUP: 3, SYSTEM: 6 } as const

/** What a message says; which fields there are depends on its type. */
export type MessageContent = Record<string, unknown>

/** A message as the chat service hands it to one of the people it concerns. */
export interface ChatMessage {
  messageUId: string
  /** Whose copy this is. */
  ownerId: string
  type: number
  /** The conversation as the owner sees it: the other person, the group, or the notice's sender. */
  targetId: string
  senderUserId: string
  messageType: string
  content: MessageContent
  sentTime: number
}

export interface ChatConversation {
  type: number
  targetId: string
  latestMessage: ChatMessage
  unreadMessageCount: number
}

/** What sending takes; without the flags the service keeps and counts every message but the status kinds. */
export interface OutgoingMessage {
  type: number
  targetId: string
  messageType: string
  content: MessageContent
  isPersited?: boolean
  isCounted?: boolean
  /** Given again when a message is sent again for want of an answer: the service takes it once. */
  messageUId?: string
}

/** Leave to upload one file: to the first store by `token`, to the second by the others. */
export interface FileToken {
  token: string
  bos: string
  path: string
  bosToken: string
  bosDate: string
}

/** The service hangs up on a longer request, in bytes, without a word. */
export const LONGEST_REQUEST = 2 * 1024 * 1024

export const ChatError = { LOST: 30001, NOT_IN_GROUP: 22406, BAD_TOKEN: 31004, REFUSED: 20000 } as const

/**
 * A chat message as the app stores and announces it. The ids are texts;
 * chat pages write 0 for "no group", and a stored system notice has 6 in all three.
 */
export interface LocalMessage {
  /** The row's number, on records read from the database. */
  id?: number
  /** The message's id with the service, on records that have just come from there. */
  messageUId?: string
  chatId: number
  groupId: string | number
  talkId: string | number
  groupAvatar?: string
  groupName?: string
  userId: string
  /** Private: the other person. Group: the sender, or the group where it is my own. */
  toId: string | number
  toAvatar: string
  toName: string
  isMy: 0 | 1
  type: number | string
  messageType: string
  createTime: number
  sentTime: number
  /** The text, a picture's thumbnail, a recording's address, or a custom type's whole content as JSON text. */
  content: string
  duration: number | string
  imageUri: string
  remoteUrl: string
  anmitionPlay: boolean
  readCount?: number
}

/** What a push notice carries, as JSON text. */
export interface PushPayload {
  targetType: string
  action: string
  targetId?: string
  /** JSON text with the ids that the page to open needs. */
  extra?: string
}
