/*
 * Gathers the invitation link and the two records of guests and members for the signed-in person.
 * Everything is loaded again whenever the page is shown, and the link follows by itself once both
 * the person and the configured address are there.
 */
import { computed, shallowRef } from 'vue'
import type { ConfigParams } from '@contracts/config'
import type { UserInfo } from '@contracts/user'
import { userApi } from '@/api/userApi'
import { useOwn } from '@/components/user/promote/own'
import { onShow } from '@/runtime'
import { getConfigParams, getUserInfo } from '@/store/state'

/** What the signed-in person's invitations have brought. */
export const usePromotion = () => {
  const person = shallowRef<UserInfo>()
  // Starts as an empty object so that the link can be computed before the configuration has come.
  const params = shallowRef<ConfigParams>({})
  const guests = useOwn(userApi.getPromoteUserInfo)
  const members = useOwn(userApi.getPromoteMasterInfo)

  const link = computed(() => {
    const url = params.value['promote.user.url']
    return url && person.value ? `${url}?inviteCode=${person.value.inviteCode}` : ''
  })

  const load = async () => {
    person.value = getUserInfo() || undefined
    const readParams = async () => (params.value = await getConfigParams())
    // Settling instead of failing together lets one lost answer leave the other two in place, and
    // load itself doesn't reject for it.
    await Promise.allSettled([readParams(), guests.load(), members.load()])
  }
  onShow(load)

  return { person, params, link, guests: guests.record, members: members.record, load }
}
