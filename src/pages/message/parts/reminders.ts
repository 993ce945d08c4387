import type { PageQuery, PageResult } from '@contracts/common'
import type { RemindInfo } from '@contracts/message'
import { usePager } from '@/components/list'
import { useReading } from './reading'

/** What names a reminder: nobody does the same twice in one moment. */
export const deedOf = ({ senderId, createTime, action, targetId }: RemindInfo) => [senderId, createTime, action, targetId].join()

/** What others did, all of it read by opening the list. */
export const useReminders = (
  read: (query: PageQuery) => Promise<PageResult<RemindInfo>>,
  markRead: (paging: PageQuery) => Promise<void>,
) => {
  useReading(markRead)
  return usePager<RemindInfo>((pageNum, pageSize) => read({ field: '', sort: '', pageNum, pageSize }), { key: deedOf })
}
