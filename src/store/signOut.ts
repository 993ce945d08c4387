import { rong } from '@/common/im'
import { forgetPerson } from '@/common/session'
import { SQLite } from '@/common/sqlite'
import { storage } from '@/platform/storage'

/** Whoever comes next finds nothing of the person here; their own chats wait in their own file. */
export const clearDevice = () => {
  rong.imClose()
  forgetPerson()
  // After an ended session the person may go on with these; who signs out means it.
  for (const key of ['rongToken', 'global_draft']) storage.remove(key)
  SQLite.closeDB()
}
