import { ConversationType, type ChatMessage, type LocalMessage, type OutgoingMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { bus } from '@/runtime'
import { rong } from './im'
import { announce } from './incoming'
import { getUserId, getUserInfo } from './session'
import { SQLite } from './sqlite'

/** Where a message goes, with the name and picture that its conversation shows. */
export interface Addressee {
  type: typeof ConversationType.PRIVATE | typeof ConversationType.GROUP
  id: Id
  name?: string
  avatar?: string
}

const ownCopy = (to: Addressee, userId: Id, { messageType, content, sentTime }: ChatMessage): LocalMessage => {
  const { type, id, name = '', avatar = '' } = to
  const isGroup = type === ConversationType.GROUP
  const field = (key: string) => String(content[key] ?? '')
  const words = messageType === 'RC:TxtMsg' ? rong.RongIMEmoji.emojiToSymbol(field('content')) : field('content')
  return {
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
    createTime: Date.now(),
    sentTime,
    anmitionPlay: false,
    content: messageType.includes('QVT') ? JSON.stringify(content) : words,
    duration: field('duration') || '0',
    imageUri: field('imageUri'),
    remoteUrl: field('remoteUrl'),
  }
}

/** Sends a message, keeps this device's copy and tells every chat page and the list of conversations. Rejects when it did not go out. */
export const sendTo = async (to: Addressee, message: Omit<OutgoingMessage, 'type' | 'targetId'>) => {
  const owner = getUserInfo()
  if (!owner) throw new Error('nobody is signed in')
  const outgoing = { ...message, type: to.type, targetId: to.id }
  const isCustom = message.messageType.includes('QVT')
  const sent = await (isCustom ? rong.sendCustomizedMsg(outgoing) : rong.sendMsg(outgoing))
  const copy = ownCopy(to, owner.userId, sent)
  // Somebody else may have signed in meanwhile: the service keeps the copy for its owner.
  if (sent.senderUserId !== getUserId()) return copy
  try {
    await SQLite.setCreateMessage(owner, copy)
    rong.im?.received({ ...sent, ownerId: owner.userId })
  } catch {
    // It has gone out, so it shows; the service brings the copy again at the next connect.
  }
  if (getUserId() !== owner.userId) return copy
  announce(copy)
  bus.emit('messagePage_Info', { init: 'update', data: copy })
  return copy
}
