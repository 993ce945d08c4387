import type { Id } from '@contracts/common'
import { messageApi } from '@/api/messageApi'
import { useNavigation } from '@/common/navigation'
import { queryParams } from '@/common/utils'
import { getUserInfo, toast } from '@/store/state'

/** Opens the chat room of a wish, and joins it first where that is needed; who only looks sees the wish instead. */
export const useWishRoom = (isLooking = () => false) => {
  const { go } = useNavigation()
  return async (groupId: Id) => {
    if (!getUserInfo()) return go.navigateTo('/pages/login/index')
    const { member } = await messageApi.getTalkInfo(groupId)
    if (Number(member) === 0 && isLooking()) return go.navigateTo('/pages/partyWish/view', queryParams({ groupId }))
    if (Number(member) === 0) {
      await messageApi.setTalkJoin({ id: groupId })
      // Whoever was removed once is let in by the owner only.
      const now = await messageApi.getTalkInfo(groupId)
      if (Number(now.member) === 0) return toast('已申请加入，等待群主同意')
    }
    void go.navigateTo('/pages/message/group/index', queryParams({ groupId }))
  }
}
