import type { Id } from '@contracts/common'
import { communityApi } from '@/api/communityApi'
import { go } from '@/common/navigation'
import { queryParams } from '@/common/utils'

/** A visitor sees the community's preview, everybody else its home. */
export const openAs = (role: string | undefined, communityId: Id) =>
  go.navigateTo(role === 'visitor' ? '/pages/community/view/index' : '/pages/community/index', queryParams({ communityId }))

export const openCommunity = async (communityId: Id) => {
  const { role } = await communityApi.getCommunityInfo(communityId)
  void openAs(role, communityId)
}
