import type { PageQuery, PageResult } from '@contracts/common'
import type { HiddenTime } from '@contracts/site'
import { useNavigation } from '@/common/navigation'
import { useRowSending } from '@/common/sending'
import { turn } from '@/common/toggle'
import { usePager } from '@/components/list'
import { toast } from '@/store/state'

interface Means<Row> {
  list: (query: PageQuery) => Promise<PageResult<Row>>
  flip: (row: Row) => Promise<unknown>
  /** Where something can be hidden for a time. */
  setTime?: (row: Row, timeType: HiddenTime) => Promise<unknown>
  changed?: () => void
}

export const hiddenTimes: Record<HiddenTime, string> = { 'one-week': '遮蔽一周', 'one-month': '遮蔽一月', 'forever': '永久遮蔽' }

/** What is hidden of one kind, and how one of it is shown again; communities and sites keep it alike. */
export const useHidden = <Row extends object>(key: keyof Row, { list, flip, setTime, changed }: Means<Row>) => {
  const pager = usePager<Row>((pageNum, pageSize) => list({ field: '', sort: '', pageNum, pageSize }), { key })
  const { askWhether } = useNavigation()
  const { isSending, send } = useRowSending()

  const cancel = (row: Row) =>
    send(row[key], async () => {
      await turn(false, async () => Number(!!(await pager.ask(row[key]))), () => flip(row))
      toast('取消成功')
      changed?.()
      pager.remove(row[key])
    })

  const change = setTime && ((row: Row, timeType: HiddenTime) =>
    send(row[key], async () => {
      const title = hiddenTimes[timeType]
      const content = `是否确认${title},遮蔽后相关内容不可见`
      if (!(await askWhether({ title, content, confirmText: '确认遮蔽' }))) return
      await setTime(row, timeType)
      toast('修改成功')
      changed?.()
      await pager.refresh()
    }))

  return { pager, isSending: (row: Row) => isSending(row[key]), cancel, change }
}

export type Hiding<Row extends object> = ReturnType<typeof useHidden<Row>>
