import type { Id } from '@contracts/common'
import { communityApi } from '@/api/communityApi'
import { go, useNavigation } from '@/common/navigation'
import { queryParams } from '@/common/utils'

/** A visitor sees the community's preview, everybody else its home. */
const routeFor = (role: string | undefined) => (role === 'visitor' ? '/pages/community/view/index' : '/pages/community/index')

export const openAs = (role: string | undefined, communityId: Id) =>
  go.navigateTo(routeFor(role), queryParams({ communityId }))

/** For whoever doesn't know the viewer's role yet. `messageFrom` tells the page what led there. */
export const useOpenCommunity = () => {
  const { go: goFromHere } = useNavigation()
  return async (communityId: Id, messageFrom?: string) => {
    const { role } = await communityApi.getCommunityInfo(communityId)
    void goFromHere.navigateTo(routeFor(role), queryParams({ communityId, messageFrom }))
  }
}
