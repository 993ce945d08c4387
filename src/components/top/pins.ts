import type { Id } from '@contracts/common'
import type { TopItem, TopWeight } from '@contracts/community'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { turn } from '@/common/toggle'
import { usePager } from '@/components/list'
import { toast } from '@/store/state'
import { targetOf } from './item'

export type PinRow = TopItem & { targetId: Id }

interface Means {
  read: () => Promise<TopItem[]>
  setOrder: (recordList: TopWeight[]) => Promise<unknown>
  flip: (row: PinRow) => Promise<unknown>
  ordered?: () => void
  cancelled: () => void
}

/** What is pinned somewhere, for those who put it in order. */
export const usePins = ({ read, setOrder, flip, ordered, cancelled }: Means) => {
  const { askWhether } = useNavigation()
  const { isSending, send } = useSending()
  const pager = usePager<PinRow>(
    async () => (await read()).map((item) => ({ ...item, targetId: targetOf(item).targetId })),
    { key: 'targetId' },
  )

  const moveUp = (item: PinRow) =>
    send(async () => {
      pager.rows = [item, ...pager.rows.filter((row) => row !== item)]
      const order = pager.rows.map(({ targetId, targetType }, weight) => ({ targetId, targetType, weight }))
      await setOrder(order.filter(({ targetId }) => targetId))
      toast('设置成功')
      ordered?.()
    })

  const cancel = (item: PinRow) =>
    send(async () => {
      if (!(await askWhether({ title: '提示', content: '是否取消置顶' }))) return
      const isPinned = async () => Number((await read()).some((other) => targetOf(other).targetId === item.targetId))
      await turn(false, isPinned, () => flip(item))
      toast('取消成功')
      cancelled()
      pager.remove(item.targetId)
    })

  return { pager, isSending: () => isSending.value, moveUp, cancel }
}
