import type { PartyRow } from '@contracts/party'
import { useAnswer } from '@/common/answers'

/** Hands a party to the form that asked, `steps` pages below. */
export const useChosenParty = (steps = 1) => {
  const answer = useAnswer()
  return ({ partyId, targetId, subject, resourceList }: PartyRow) => {
    const data = { name: subject, targetId: partyId || targetId, targetType: 'party', icon: resourceList?.[0]?.url ?? '' }
    answer({ 'dynamicPage-info1': { init: 'update_type', data } }, steps)
  }
}
