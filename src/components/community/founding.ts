import { ref, shallowRef } from 'vue'
import { myApi } from '@/api/myApi'
import { useNavigation } from '@/common/navigation'
import { getUserInfo } from '@/store/state'
import { mayCharge, type Prerequisites } from '../options/options'
import { phonePage, phoneQuestion } from '../tabBarPopUp/parts/entries'

/** Whether somebody may found a community; else leads them to what comes first. The page shows `popupReal` with these. */
export const useFounding = () => {
  const { go, askWhether } = useNavigation()
  const authState = shallowRef<Prerequisites>({})
  const isAsking = ref(false)

  const mayFound = async () => {
    const user = getUserInfo()
    if (!user || !user.phone) {
      if (await askWhether(phoneQuestion)) void go.navigateTo(phonePage)
      return false
    }
    authState.value = await myApi.getUserAuthState()
    isAsking.value = !mayCharge(authState.value)
    return !isAsking.value
  }
  return { authState, isAsking, mayFound }
}
