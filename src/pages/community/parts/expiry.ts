import { ref, watch, type Ref } from 'vue'
import type { CommunityInfo } from '@contracts/community'
import { communityApi } from '@/api/communityApi'
import { reportFault } from '@/common/faults'
import { money } from '@/common/utils'

type Term = Pick<CommunityInfo, 'memberState' | 'remainDay'>

export const isLapsed = (record?: Pick<CommunityInfo, 'memberState'>) => Number(record?.memberState) === -3
export const isExpiring = (record: Term) => isLapsed(record) || Number(record.remainDay) === 1

/** Whether the duration that ends is still sold; once it isn't, that stays so for the page. */
export const useRenewable = (community: Ref<CommunityInfo | undefined>) => {
  const isRenewable = ref(true)
  watch(community, async (record) => {
    if (!record || !isExpiring(record)) return
    try {
      const packages = await communityApi.getCommunityPrice(record.communityId)
      const running = packages.find(({ feeDuration }) => feeDuration === record.feeDuration)
      if (running && money(running.price).eq(0)) isRenewable.value = false
    } catch (error) {
      reportFault(error)
    }
  })
  return isRenewable
}
