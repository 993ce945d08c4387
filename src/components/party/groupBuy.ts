import type { Id } from '@contracts/common'
import type { PinTuanInfo } from '@contracts/party'
import { partyDetailApi } from '@/api/partyDetailApi'
import { useNavigation } from '@/common/navigation'
import { queryParams } from '@/common/utils'
import { table } from '@/runtime/table'
import { toast } from '@/store/state'

export const lapsedWord = '拼团已失效'
const ended = table({ '-1': '拼团已取消', '-2': lapsedWord })

/** How a group-buy has ended without a second buyer, if so. */
export const endedWord = ({ state }: Pick<PinTuanInfo, 'state'>) => ended[String(state)]

/** Opens a group-buy that others shared, unless it has ended without a second buyer. */
export const useOpenGroupBuy = () => {
  const { go } = useNavigation()
  return async (groupId: Id) => {
    const group = await partyDetailApi.getGroupDetail(groupId)
    const word = endedWord(group)
    if (word) return toast(word)
    void go.navigateTo('/pages/party/groupDeatil/index', queryParams({ groupId: group.groupId }))
  }
}
