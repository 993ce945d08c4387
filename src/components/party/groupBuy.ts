import type { Id } from '@contracts/common'
import { partyDetailApi } from '@/api/partyDetailApi'
import { useNavigation } from '@/common/navigation'
import { queryParams } from '@/common/utils'
import { toast } from '@/store/state'

/** Opens a group-buy that others shared, unless it has ended without a second buyer. */
export const useOpenGroupBuy = () => {
  const { go } = useNavigation()
  return async (groupId: Id) => {
    const group = await partyDetailApi.getGroupDetail(groupId)
    if (Number(group.state) === -1) return toast('拼团已取消')
    if (Number(group.state) === -2) return toast('拼团已失效')
    void go.navigateTo('/pages/party/groupDeatil/index', queryParams({ groupId: group.groupId }))
  }
}
