import { ConversationType, type ChatMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { rong } from './im'
import { getUserId } from './session'
import { SQLite } from './sqlite'

interface Deed {
  reader: Id
  type: number
  id: Id
  /** Removed from the list, not only read. */
  isGone: boolean
  /** When the latest message known then was sent: what came after it hasn't been seen. */
  until: number
}

/** What was read or removed, until the chat service has heard of it: the app may end at any moment. */
const name = 'untoldReads'
/** Those of whoever is signed in; what somebody before them left is dropped. */
const untold = () => (storage.get<Deed[]>(name) ?? []).filter(({ reader }) => reader === getUserId())
const isSame = (one: Deed, { reader, type, id, isGone }: Deed) =>
  one.reader === reader && one.type === type && one.id === id && one.isGone === isGone

const tell = ({ type, id, isGone }: Deed, until?: number) =>
  isGone ? rong.setDeleteChat(id, type, until).catch(() => false) : rong.setCancelUserRead(id, type, until)

const forget = (told: Deed) =>
  storage.set(name, untold().filter((deed) => !isSame(deed, told) || deed.until > told.until))

const act = async (type: number, id: Id, isGone: boolean) => {
  const reader = getUserId()
  bus.emit('messagePage_Info', { init: 'read', data: { type, id } })
  const [latest] = await SQLite.executeSQL<{ until: number | null }>('SELECT MAX(sentTime) AS until FROM tb_chat WHERE userId = ?', [reader])
    .catch(() => [])
  if (getUserId() !== reader) return
  const deed = { reader, type, id, isGone, until: latest?.until ?? 0 }
  if (deed.until) storage.set(name, [...untold().filter((other) => !isSame(other, deed)), deed])
  if (await tell(deed)) forget(deed)
  await rong.setTabBarBadge()
}

/** Whoever looks at a conversation has read it: the service, the tab's badge and the conversation's row hear of it. */
export const markRead = (type: number, id: Id) => act(type, id, false)

/** The service forgets what was said so far: nothing of it comes back. */
export const removeConversation = (type: number, id: Id) => act(type, id, true)

/** A message that the service hands over once more, as after a broken line, doesn't bring back what was removed with it. */
export const isRemoved = ({ ownerId, type, targetId, sentTime }: ChatMessage) =>
  untold().some((deed) => deed.isGone && deed.reader === ownerId && deed.type === type && sentTime <= deed.until
    // All notices go by one id.
    && (String(deed.id) === targetId || type === ConversationType.SYSTEM))

/** The service can be reached again. */
export const repeatReads = async () => {
  const deeds = untold()
  for (const deed of deeds) if (deed.reader === getUserId() && (await tell(deed, deed.until))) forget(deed)
  if (deeds.length) bus.emit('messagePage_Info', { init: 'update', data: '' })
  await rong.setTabBarBadge()
}
