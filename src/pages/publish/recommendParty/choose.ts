import type { PartyRow } from '@contracts/party'
import { useAnswer } from '@/common/answers'
import { usePager, type PageAnswer } from '@/components/list'

/** Parties by their id, which some lists name `partyId` and others `targetId`. */
export const usePartyPager = (read: (page: { field: ''; pageNum: number; pageSize: number }) => Promise<PageAnswer<PartyRow>>) =>
  usePager<PartyRow>(
    async (pageNum, pageSize) => {
      const answer = await read({ field: '', pageNum, pageSize })
      return answer && { ...answer, list: answer.list.map((row) => ({ ...row, targetId: row.partyId || row.targetId })) }
    },
    { key: 'targetId' },
  )

/** Hands a party to the form that asked, `steps` pages below. */
export const useChosenParty = (steps = 1) => {
  const answer = useAnswer()
  return ({ targetId, subject, resourceList }: PartyRow) => {
    const data = { name: subject, targetId, targetType: 'party', icon: resourceList?.[0]?.url ?? '' }
    answer({ 'dynamicPage-info1': { init: 'update_type', data } }, steps)
  }
}
