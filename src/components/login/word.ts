import { useNavigation } from '@/common/navigation'
import { useTimers } from '@/runtime'
import { getUserInfo, toast } from '@/store/state'

/** Whether somebody is signed in. If not, it says that this is needed and leads to the login page. */
export const useLoginWord = () => {
  const { go } = useNavigation()
  const { after } = useTimers()
  return () => {
    if (getUserInfo()) return true
    toast('请先登录')
    after(300, () => go.navigateTo('/pages/login/index'))
    return false
  }
}
