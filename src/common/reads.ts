import type { Id } from '@contracts/common'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { rong } from './im'
import { getUserId } from './session'
import { SQLite } from './sqlite'

interface Read {
  reader: Id
  type: number
  id: Id
  /** When the latest message known then was sent: what came after it hasn't been seen. */
  until: number
}

/** What was read while the chat service couldn't hear of it. */
const name = 'untoldReads'
/** Those of whoever is signed in; what somebody before them left is dropped. */
const untold = () => (storage.get<Read[]>(name) ?? []).filter(({ reader }) => reader === getUserId())
const without = ({ type, id }: Pick<Read, 'type' | 'id'>) => untold().filter((read) => read.type !== type || read.id !== id)

/** Whoever looks at a conversation has read it: the service, the tab's badge and the conversation's row hear of it. */
export const markRead = async (type: number, id: Id) => {
  const reader = getUserId()
  bus.emit('messagePage_Info', { init: 'read', data: { type, id } })
  const [latest] = await SQLite.executeSQL<{ until: number | null }>('SELECT MAX(sentTime) AS until FROM tb_chat WHERE userId = ?', [reader])
    .catch(() => [])
  const isTold = await rong.setCancelUserRead(id, type)
  if (!isTold && latest?.until && getUserId() === reader) {
    storage.set(name, [...without({ type, id }), { reader, type, id, until: latest.until }])
  }
  await rong.setTabBarBadge()
}

/** The service can be reached again. */
export const repeatReads = async () => {
  const reads = untold()
  for (const read of reads) {
    const isTold = read.reader === getUserId() && (await rong.setCancelUserRead(read.id, read.type, read.until))
    if (isTold) storage.set(name, without(read))
  }
  if (reads.length) bus.emit('messagePage_Info', { init: 'update', data: '' })
  await rong.setTabBarBadge()
}
