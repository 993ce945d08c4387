import type { PageQuery } from '@contracts/common'
import { reportFault } from '@/common/faults'
import { bus, onReady } from '@/runtime'

/** Opening a list of notices reads them all; the message tab then counts anew. */
export const useReading = (markRead: (paging: PageQuery) => Promise<void>) =>
  onReady(() => {
    markRead({ field: '', sort: '', pageNum: 0, pageSize: 0 }).then(
      () => bus.emit('messagePageRemind_Info', { init: 'read' }),
      reportFault,
    )
  })
