import type { SharePosterContent } from '@/components/sharePop/kinds'
import { getUserInfo } from '@/store/state'

/** What the share sheet and the poster tell of whoever invites: the person who is signed in now. */
export const invitationOf = (url: string | undefined): SharePosterContent => {
  const { userId = '', nickname = '', avatar = '', inviteCode = '' } = getUserInfo() || {}
  return { userId, nickname, avatar, inviteCode, url: url ?? '' }
}
