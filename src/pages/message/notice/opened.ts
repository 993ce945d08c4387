import type { Id } from '@contracts/common'
import type { NoticeInfo } from '@contracts/message'
import { storage } from '@/platform/storage'

const key = 'openedNotice'
storage.keepInWindow(key)

/** The list hands a notice over to its own page. An address could show anything as the platform's word. */
export const handNotice = (notice: NoticeInfo) => storage.set(key, notice)

/** The notice last opened; it stays, so that the page can be loaded again. */
export const takeNotice = (id?: Id) => {
  const notice = storage.get<NoticeInfo>(key)
  return notice && notice.id === id ? notice : undefined
}
