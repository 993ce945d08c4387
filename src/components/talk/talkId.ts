import { useNavigation } from '@/common/navigation'
import { onLoad, usePage } from '@/runtime'
import { toast } from '@/store/state'

/** The room that a page was opened for; without one it says so, and goes back unless it `stays`. */
export const useTalkId = ({ key = 'groupId', stays = false } = {}) => {
  const id = usePage().query[key] ?? ''
  const { go } = useNavigation()
  onLoad(() => {
    if (id) return
    void toast('参数错误')
    if (!stays) go.navigateBack()
  })
  return id
}
