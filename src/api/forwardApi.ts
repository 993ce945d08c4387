import type { ById } from '@contracts/common'
import { post } from './calls'

/** The share counters. */
export const forwardApi = {
  setPartyForward: post<ById>('/api/v2/party/forward'),
  setUserForward: post<ById>('/api/user/forward'),
  setDynamicForward: post<ById>('/api/dynamic/forward'),
  setWishForward: post<ById>('/api/talk-group/forward'),
}
