/*
 * Binds the endpoints behind a user's own settings: identity checks, the pay password, linked
 * accounts, the black list, profile fields, notification rules and custom tags. Most entries fix
 * the body's shape, while the calls typed `Unfixed` leave the answer `unknown`, so callers must
 * narrow it before use.
 */
import type { ById, Id, Named, Resource, State } from '@contracts/common'
import type { PayPasswordCheck } from '@contracts/login'
import type { BlockedUser, OpenName, OpenProfile, RealNameForm, UserInfo } from '@contracts/user'
import { get, getBy, list, make, post, postTo, type Unfixed } from './calls'

/**
 * Says which profile field a `setUserUpdateBaseInfo` call is for. The type does not tie a field to
 * its key in the body, so the caller has to pair them. "hometown" is listed here too, but
 * `setUserUpdateHome` has its own body with a `regionId`.
 */
type ProfileField =
  | 'cover'
  | 'nickname'
  | 'sex'
  | 'birthday'
  | 'occupation'
  | 'school'
  | 'text-introduce'
  | 'profession'
  | 'marriage'
  | 'region'
  | 'hometown'
  | 'describe'
  | 'describe-html'
  | 'tag'

/**
 * `flipNotifyRule` sends no wanted state, so the outcome depends on the present one: a rule at 1
 * stops telling after one call and tells again after a second.
 */
export const settingApi = {
  setFeedback: make<{ content: string; resourceList: Resource[] }>('/api/feed-back/create'),
  setAuthReal: post<RealNameForm>('/api/user/auth/real'),
  setAuthMaster: post<Partial<RealNameForm>>('/api/user/auth/master'),

  setPayPasswordCreate: post<{ password: string }>('/api/pay-password/create'),
  getPayPasswordCheck: getBy<PayPasswordCheck>('/api/pay-password/check-pay-password/'),
  setPayPasswordUpdate: post<{ oldPassword: string; password: string }>('/api/pay-password/update'),

  setOpenBindWeixin: post<Unfixed, unknown>('/api/user/open/wechat-bind'),
  setthreeBind: post<OpenProfile>('/api/user/open/bind'),
  setOpenBindQQ: post<Unfixed, unknown>('/api/user/open/qq-bind'),
  setOpenRemove: post<{ openName: OpenName }>('/api/user/open/remove'),

  getBlackList: list<BlockedUser>('/api/user/black/list'),
  setBlackRemove: post<ById>('/api/user/black/remove'),

  setUserUpdateAvatar: post<{ avatar: string }>('/api/user-update/avatar'),
  /** "describe-html" takes the HTML in `describe`. */
  setUserUpdateBaseInfo: postTo<Partial<UserInfo> & { cover?: string }, ProfileField>('/api/user-update/'),
  setUserUpdateHome: post<{ regionId: Id }>('/api/user-update/hometown'),

  /** `state` 1: the person is told of it. */
  getNotifyRules: get<{ ruleId: string; state: State }[]>('/api/user/info-setting'),
  /** Turns it over. */
  flipNotifyRule: post<{ ruleId: string }>('/api/user/update-info-setting'),

  getTagsCustomList: get<Named[]>('/api/user/custom-tag/list'),
  setTagsCustomCreate: make<{ name: string }>('/api/user/custom-tag/create'),
  setTagsCustomDelete: post<ById>('/api/user/custom-tag/delete'),
}
