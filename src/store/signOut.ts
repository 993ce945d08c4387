import { rong } from '@/common/im'
import { forgetPerson } from '@/common/session'
import { SQLite } from '@/common/sqlite'
import { storage } from '@/platform/storage'

/** Whoever comes next finds nothing of the person here; their own chats wait in their own file. */
export const clearDevice = () => {
  rong.imClose()
  forgetPerson()
  // An ended session may go on with it; who signs out means it.
  storage.remove('rongToken')
  SQLite.closeDB()
}
