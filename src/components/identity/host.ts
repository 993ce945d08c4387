import { configApi } from '@/api/configApi'
import { myApi } from '@/api/myApi'
import { userApi } from '@/api/userApi'
import type { AuthState, PromoteMasterInfo } from '@contracts/user'

export type HostStates = Pick<AuthState, 'realState' | 'masterState'> & Pick<PromoteMasterInfo, 'juzhuActive'>

export const readHostStates = async (): Promise<HostStates> => {
  const [{ juzhuActive }, { realState, masterState }] = await Promise.all([
    userApi.getPromoteMasterInfo(),
    myApi.getUserAuthState(),
  ])
  return { juzhuActive, realState, masterState }
}

type Target = [route: string, query?: string]

/** Where a host sends in the next thing: the name first, then the picture with the card in hand. */
export const applyPage = ({ realState }: Pick<AuthState, 'realState'>): Target =>
  ['0', '-1'].includes(String(realState))
    ? ['/pages/my/setting/authId/index', 'source=masterAuth']
    : ['/pages/my/setting/authMaster/upload']

/** The step that is due on the road to a verified host. */
export const hostPage = (states: HostStates): Target => {
  if (Number(states.juzhuActive) !== 1) return ['/pages/my/setting/authId/tamsel']
  return String(states.masterState) === '0' ? applyPage(states) : ['/pages/my/setting/authMaster/result']
}

/** What joining costs, from the server itself: a price kept on the phone may be missing. */
export const readActivePrice = async () =>
  (await configApi.getConfigParams())['promote.zorvi.card.active.cash.price'] ?? ''
