/*
 * Makes a person who can act at once: the record comes first, then money and pay password where
 * asked for, and last the session that is returned.
 */
import { cover } from '../art'
import type { Core } from '../core'
import { createUser } from '../user/user'
import { move } from '../wallet/assets'
import { session } from './login'
import { setPayPassword } from './pay-password'

export interface Means {
  nickname: string
  phone?: string
  /** In yuan. */
  money?: number
  /**
   * Left out, it follows the phone: with one, a password is set.
   */
  hasPassword?: boolean
}

/** Everybody's pay password is 123456. */
export const meet = (core: Core, { nickname, phone = '', money = 0, hasPassword = !!phone }: Means) => {
  const { userId } = createUser(core, { nickname, phone, sex: 'female', avatar: cover('landscape', 1, 400, 400).url })
  // The amount goes in as hundredths of a yuan, so 12 becomes 1200.
  if (money) move(core, userId, { amount: money * 100, comment: '账户充值' })
  if (hasPassword) setPayPassword(core.db, [userId], '123456')
  return session(core, userId)
}
