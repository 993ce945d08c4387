import type { CommunityRow } from '@contracts/community'
import { isOn } from '@/common/utils'

/** What of a community's record decides how one joins it. */
export type Joinable = Pick<
  CommunityRow,
  'communityId' | 'name' | 'avatar' | 'role' | 'privacy' | 'joinState' | 'applyJoin' | 'enableCheck' | 'formState' | 'feeState'
>

/** Told in a dialog and not in passing. */
export const inviteOnly = '该社群必须通过管理员邀请才可以加入,请联系该社群管理员.'
export const ownerStays = '请先通过完成社群的转让'

/** Why somebody can't join, if so. Who was shown the community by somebody else sees no private one from within. */
export const refusalOf = ({ role, privacy, joinState, applyJoin }: Joinable, isShared = false) => {
  if (role !== 'visitor' && role !== 'quanzhu') return '您已加入该社群'
  if (Number(joinState) === 0) return inviteOnly
  if (isShared && privacy === 'private') return '该社群为私密群，暂不允许加入'
  if (role === 'quanzhu') return ownerStays
  if (Number(joinState) !== 1) return inviteOnly
  return isOn(applyJoin) ? '您的入群申请正在审核中' : ''
}
