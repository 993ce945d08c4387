import { computed, reactive } from 'vue'
import type { PartyBadge } from '@contracts/party'
import type { AvatarInfo, UserCounts, UserInfo } from '@contracts/user'
import { myApi } from '@/api/myApi'
import { partyApi } from '@/api/partyApi'
import { userApi } from '@/api/userApi'
import { getUserInfo } from '@/common/session'
import { onShow, useEvent, useTimers } from '@/runtime'

interface Mine {
  user: Partial<UserInfo>
  /** Badges of the avatar. */
  marks: Partial<AvatarInfo>
  counts: Partial<UserCounts>
  badge: Partial<PartyBadge>
}

const nobody = (): Mine => ({ user: {}, marks: {}, counts: {}, badge: {} })

/** What the my tab tells of the signed-in person. */
export const useMine = () => {
  const { after } = useTimers()
  const mine = reactive(nobody())
  /** Whose figures are shown. */
  let owner = ''

  const readStored = () => {
    const stored = getUserInfo()
    const userId = stored ? stored.userId : ''
    if (userId !== owner) Object.assign(mine, nobody())
    owner = userId
    mine.user = stored || {}
  }

  /** Each answer changes its own figures only, and none those of somebody who came since. */
  const take = async <T>(request: Promise<T>, keep: (answer: T) => unknown) => {
    const asker = owner
    // The person has been told of a failure.
    const answer = await request.catch(() => undefined)
    if (answer && asker === owner) await keep(answer)
  }

  const loadCounts = () => {
    void take(myApi.getUserCountInfo(), (counts) => (mine.counts = counts))
    void take(partyApi.getPartyBadgeRemind(), (badge) => (mine.badge = badge))
  }

  const load = () => {
    readStored()
    if (owner) {
      void take(myApi.getMyBaseInfo(), (user) => {
        mine.user = user
        return take(userApi.getUserAvatarList(user.userId), ([marks]) => (mine.marks = marks ?? { realState: 0, zorviMember: 0 }))
      })
      loadCounts()
    }
    return new Promise<void>((resolve) => after(owner ? 500 : 100, resolve))
  }

  onShow(readStored)
  useEvent('collectInfo', () => {
    if (owner) loadCounts()
  })
  useEvent<{ init?: string } | undefined>('myPage_Info', (event) => {
    if (event?.init === 'loginUpdate') readStored()
  })

  return { mine, isSignedIn: computed(() => Boolean(mine.user.userId)), load }
}
