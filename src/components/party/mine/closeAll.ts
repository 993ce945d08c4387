import type { Id } from '@contracts/common'
import { partyApi } from '@/api/partyApi'
import { useNavigation } from '@/common/navigation'
import { toast } from '@/store/state'

/** Asks, and closes all sessions of a party that nobody has joined. Answers whether none is left. */
export const useCloseAll = () => {
  const { askWhether } = useNavigation()
  return async (partyId: Id) => {
    const isSure = await askWhether({
      title: '是否确认关闭该组局?',
      content: '若当前需关闭场次中，含待处理的场次，需完成该操作后手动处理进行关闭，是否确认关闭?',
    })
    if (!isSure) return false
    const left = Number(await partyApi.setPartyMultiClose({ id: partyId }))
    toast(left ? `经检测,您还有${left}个场次需进行协调` : '关闭成功')
    return !left
  }
}
