import { computed } from 'vue'
import type { Id } from '@contracts/common'
import { communityApi } from '@/api/communityApi'
import { useRecord } from '@/common/record'

/** Who runs a community, each group under the community's own title for it. */
export const useTeam = (communityId: Id) => {
  const owner = useRecord(() => communityApi.getQuanZhu(communityId))
  const titles = useRecord(() => communityApi.getCommunityRole(communityId))
  const admins = useRecord(() => communityApi.getCommunityAdminList(communityId))
  const specials = useRecord(() => communityApi.getSpecialList(communityId))
  const title = (place: number) => titles.data?.[place]?.title ?? ''
  const team = computed(() => ({
    quanzhu: { title: title(1), rows: [owner.data ?? { userId: '', avatar: '' }] },
    admin: { title: title(2), rows: admins.data ?? [] },
    special: { title: title(0), rows: specials.data ?? [] },
  }))
  const load = () => Promise.all([owner, titles, admins, specials].map((record) => record.load()))
  return { team, load }
}

export type Team = ReturnType<typeof useTeam>['team']['value']
