import { ref } from 'vue'
import { getResetLocation } from '@/common/location'
import { useNavigation } from '@/common/navigation'
import { getLocation, goSetting } from '@/common/utils'
import { useTimers } from '@/runtime'
import { toast } from '@/store/state'

const systemOff = 2

/**
 * Where the person is, for lists of who is near: once `find` has resolved, every request says so. It rejects with
 * "refused", which has been explained by then, or "unknown".
 */
export const usePlace = () => {
  const { go, askEither, showSystemModal } = useNavigation()
  const { after } = useTimers()
  const isPlaced = ref(true)

  const explain = async () => {
    const question = {
      title: '尊敬的Velmora用户',
      content: '使用页面需要定位权限，才能正常使用！',
      confirmText: '去设置',
    }
    const answer = await askEither(question)
    if (answer === 'right') await goSetting()
    else if (answer === 'left') go.navigateBack()
  }

  const find = async () => {
    const permission = await getLocation()
    if (permission === 1) {
      await getResetLocation().catch(() => {
        isPlaced.value = false
        return Promise.reject<never>('unknown')
      })
      isPlaced.value = true
      return
    }
    if (permission === systemOff) void showSystemModal({ title: '系统定位已关闭', showCancel: false })
    else void explain()
    toast('访问位置被拒绝')
    await new Promise<void>((resolve) => after(200, resolve))
    isPlaced.value = false
    return Promise.reject<never>('refused')
  }
  return { isPlaced, find }
}
