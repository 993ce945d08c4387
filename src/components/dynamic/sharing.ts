import { ref } from 'vue'
import type { DynamicInfo } from '@contracts/dynamic'
import { useShareRight } from '../community/shareRight'
import { useLoginWord } from '../login/word'
import { readForwarded } from './forwarded'
import { isForward } from './post'

/** Opens the share sheet of a post, if its community and that of what it forwards let this person pass them on. */
export const useForwarding = (post: () => DynamicInfo, hostId: () => string = () => '') => {
  const isSignedIn = useLoginWord()
  const mayShare = useShareRight('动态')
  /** Undefined until the sheet is first opened. */
  const isSharing = ref<boolean>()

  /** The community of the object that a forward would pass on with it. */
  const ownerOfForwarded = async () => {
    const { targetType, targetId } = post()
    if (!isForward(post()) || targetType === 'pintuan') return ''
    if (targetType === 'community') return targetId
    const forwarded = await readForwarded(post()).catch(() => undefined)
    return (forwarded as { communityId?: string } | undefined)?.communityId
  }

  const mayForward = async () => {
    const ruling = new Set([hostId() || post().communityId, await ownerOfForwarded()])
    for (const communityId of ruling) if (communityId && !(await mayShare(communityId))) return false
    return true
  }

  const share = async () => {
    if (isSignedIn() && (await mayForward())) isSharing.value = true
  }
  return { isSharing, share }
}
