import { ref } from 'vue'
import type { CommunityInfo } from '@contracts/community'
import { communityApi } from '@/api/communityApi'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { isOn } from '@/common/utils'
import { useLoginWord } from '@/components/login/word'
import { useTimers } from '@/runtime'
import { toast } from '@/store/state'

export interface MenuEntry {
  title: string
  tap: () => unknown
  /** The menu is still open after it. */
  stays?: boolean
}

export const runs = (record?: { role: string }) => record?.role === 'quanzhu' || record?.role === 'admin'

/** Passing a community on, and reporting it. */
export const useCommunityMenu = (record: () => CommunityInfo | undefined) => {
  const { askWhether } = useNavigation()
  const { send } = useSending()
  const { after } = useTimers()
  const isSignedIn = useLoginWord()

  const isSharing = ref(false)
  const share = () => {
    const community = record()
    if (!isSignedIn() || !community) return
    if (community.role === 'visitor') return toast('请先加入该社群')
    if (!isOn(community.shareState)) return toast('您暂无转发/分享权限')
    isSharing.value = true
  }

  const report = (communityId: string, title: string) =>
    send(async () => {
      if (!(await askWhether({ title }))) return
      await communityApi.setComplain({ id: communityId })
      after(100, () => toast('举报成功'))
    })

  return { isSharing, share, report }
}
