import type { PartyRow } from '@contracts/party'
import { useAnswer } from '@/common/answers'
import { useShareRight } from '@/components/community/shareRight'
import { usePager, type PageAnswer } from '@/components/list'
import { usePage } from '@/runtime'

/** Parties by their id, which some lists name `partyId` and others `targetId`. */
export const usePartyPager = (read: (page: { field: ''; pageNum: number; pageSize: number }) => Promise<PageAnswer<PartyRow>>) =>
  usePager<PartyRow>(
    async (pageNum, pageSize) => {
      const answer = await read({ field: '', pageNum, pageSize })
      return answer && { ...answer, list: answer.list.map((row) => ({ ...row, targetId: row.partyId || row.targetId })) }
    },
    { key: 'targetId' },
  )

/**
 * Hands a party to the form that asked, `steps` pages below. What a community keeps to itself goes only into its own
 * posts; then the answer is false, and the person has heard why.
 */
export const useChosenParty = (steps = 1) => {
  const answer = useAnswer()
  const mayShare = useShareRight('活动')
  const { communityId: target } = usePage().query
  return async ({ targetId, communityId, subject, resourceList }: PartyRow) => {
    if (communityId && communityId !== target && !(await mayShare(communityId))) return false
    const data = { name: subject, targetId, targetType: 'party', icon: resourceList?.[0]?.url ?? '' }
    answer({ 'dynamicPage-info1': { init: 'update_type', data } }, steps)
    return true
  }
}
