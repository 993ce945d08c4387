import { computed } from 'vue'
import type { DynamicInfo } from '@contracts/dynamic'
import { communityApi } from '@/api/communityApi'
import { remembered } from '@/common/reading'
import { isOn } from '@/common/utils'
import { useLookup } from '../user/lookup'

const readAlias = remembered(communityApi.getAvatar)

const readMemberCard = remembered(async (key) => {
  const [communityId = '', userId = ''] = key.split('/')
  // Most authors have none, and then one question is enough.
  const { existsCard } = await readAlias(`${userId}/${communityId}`)
  return isOn(existsCard) ? communityApi.getCardUserInfo(communityId, userId) : undefined
})

/** The author of a post as a community knows them: by their member card, where they have one. */
export const useAuthor = (post: () => Partial<DynamicInfo>, communityId: () => string, wait = 0) => {
  const key = () => (communityId() && post().userId ? `${communityId()}/${post().userId}` : '')
  const { answer: card, settled } = useLookup(key, readMemberCard, wait)
  return {
    name: computed(() => card.value?.nickname || post().nickname || ''),
    /** False until it is known by which name. */
    isKnown: computed(() => !key() || settled.value),
    existsCard: computed(() => Number(Boolean(card.value))),
  }
}
