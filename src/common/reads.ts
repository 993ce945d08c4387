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

/** What was read or removed while the chat service couldn't hear of it. */
const name = 'untoldReads'
/** Those of whoever is signed in; what somebody before them left is dropped. */
const untold = () => (storage.get<Deed[]>(name) ?? []).filter(({ reader }) => reader === getUserId())
const without = ({ type, id, isGone }: Pick<Deed, 'type' | 'id' | 'isGone'>) =>
  untold().filter((deed) => deed.type !== type || deed.id !== id || !!deed.isGone !== isGone)

const tell = ({ type, id, isGone }: Pick<Deed, 'type' | 'id' | 'isGone'>, until?: number) =>
  isGone ? rong.setDeleteChat(id, type, until).catch(() => false) : rong.setCancelUserRead(id, type, until)

const act = async (type: number, id: Id, isGone: boolean) => {
  const reader = getUserId()
  bus.emit('messagePage_Info', { init: 'read', data: { type, id } })
  const [latest] = await SQLite.executeSQL<{ until: number | null }>('SELECT MAX(sentTime) AS until FROM tb_chat WHERE userId = ?', [reader])
    .catch(() => [])
  const isTold = await tell({ type, id, isGone })
  if (!isTold && latest?.until && getUserId() === reader) {
    storage.set(name, [...without({ type, id, isGone }), { reader, type, id, isGone, until: latest.until }])
  }
  await rong.setTabBarBadge()
}

/** Whoever looks at a conversation has read it: the service, the tab's badge and the conversation's row hear of it. */
export const markRead = (type: number, id: Id) => act(type, id, false)

/** The service forgets what was said so far: nothing of it comes back. */
export const removeConversation = (type: number, id: Id) => act(type, id, true)

/** The service can be reached again. */
export const repeatReads = async () => {
  const deeds = untold()
  for (const deed of deeds) {
    const isTold = deed.reader === getUserId() && (await tell({ ...deed, isGone: !!deed.isGone }, deed.until))
    if (isTold) storage.set(name, without({ ...deed, isGone: !!deed.isGone }))
  }
  if (deeds.length) bus.emit('messagePage_Info', { init: 'update', data: '' })
  await rong.setTabBarBadge()
}
