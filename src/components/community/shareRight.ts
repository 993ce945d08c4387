import type { Id } from '@contracts/common'
import { communityApi } from '@/api/communityApi'
import { useNavigation } from '@/common/navigation'
import { toast } from '@/store/state'

/** Whether a community lets this person pass on what belongs to it. If not, they hear why. */
export const useShareRight = (kind: '动态' | '活动' | '聊天室') => {
  const { askWhether } = useNavigation()
  return async (communityId: Id) => {
    const { member, state } = await communityApi.getShareAuth(communityId)
    if (Number(member) === 0) {
      void toast('您暂无转发该社群权限,请先加入该社群')
      return false
    }
    if (Number(state) !== 0) return true
    const content = `当前${kind}所关联社群，暂未开放转发分享权限，若需转发，请联系对应社群管理员开启该功能权限。`
    await askWhether({ title: `转发${kind}`, content, showCancel: false, confirmText: '我知道了' })
    return false
  }
}
