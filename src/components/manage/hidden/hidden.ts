import type { Id, PageQuery, PageResult } from '@contracts/common'
import type { ManageState } from '@contracts/community'
import { useSending } from '@/common/sending'
import { turn } from '@/common/toggle'
import { usePager } from '@/components/list'
import { toast } from '@/store/state'

/** What is hidden of one kind, and how one of it is shown again; communities and sites keep it alike. */
export const useHidden = <Row extends { userId: Id }>(
  key: keyof Row,
  list: (query: PageQuery) => Promise<PageResult<Row>>,
  readState: (row: Row) => Promise<Pick<ManageState, 'hidden'>>,
  flip: (row: Row) => Promise<unknown>,
) => {
  const pager = usePager<Row>((pageNum, pageSize) => list({ field: '', sort: '', pageNum, pageSize }), { key })
  const { isSending, send } = useSending()
  const cancel = (row: Row) =>
    send(async () => {
      await turn(false, async () => (await readState(row)).hidden, () => flip(row))
      toast('取消成功')
      pager.remove(row[key])
    })
  return { pager, isSending, cancel }
}
