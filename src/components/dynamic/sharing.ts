import { ref } from 'vue'
import type { DynamicInfo } from '@contracts/dynamic'
import { communityApi } from '@/api/communityApi'
import { useNavigation } from '@/common/navigation'
import { toast } from '@/store/state'
import { useLoginWord } from '../login/word'

/** Opens the share sheet of a post, if its community lets this person forward it. */
export const useForwarding = (post: () => DynamicInfo, hostId: () => string = () => '') => {
  const { showModal } = useNavigation()
  const isSignedIn = useLoginWord()
  /** Undefined until the sheet is first opened. */
  const isSharing = ref<boolean>()

  const mayForward = async () => {
    const { communityId, targetType, targetId } = post()
    const ruling = hostId() || communityId || (targetType === 'community' ? targetId : '')
    if (!ruling) return true
    const { member, state } = await communityApi.getShareAuth(ruling)
    if (Number(member) === 0) {
      toast('您暂无转发该社群权限,请先加入该社群')
      return false
    }
    if (Number(state) !== 0) return true
    const content = '当前动态所关联社群，暂未开放转发分享权限，若需转发，请联系对应社群管理员开启该功能权限。'
    await showModal({ title: '转发动态', content, showCancel: false, confirmText: '我知道了' }).catch(() => {})
    return false
  }

  const share = async () => {
    if (isSignedIn() && (await mayForward())) isSharing.value = true
  }
  return { isSharing, share }
}
