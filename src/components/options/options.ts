import type { AuthState } from '@contracts/user'

export type Key = string | number

export interface Option {
  title: string
  key: Key
}

/** Keys and states travel as numbers and as text. */
export const isSame = (one: unknown, other: unknown) => String(one) === String(other)

/** Nothing known counts as neither verified nor a member. */
export type Prerequisites = Partial<AuthState>

export const isVerified = ({ realState }: Prerequisites) => isSame(realState, 2)
export const isMember = ({ zorviMember }: Prerequisites) => isSame(zorviMember, 1)

/** Charging money is for verified members. */
export const isPaidOption = (key: Key) => isSame(key, 1)
export const mayCharge = (state: Prerequisites) => isVerified(state) && isMember(state)

/** Where a person goes on with the authentication; an unknown state leads nowhere. */
export const realNamePage = ({ realState }: Prerequisites) => {
  if (realState === '' || isSame(realState, 0)) return '/pages/my/setting/authId/index'
  return isSame(realState, 1) || isSame(realState, -1) ? '/pages/my/setting/authId/result' : undefined
}
