import { cover } from './art'
import { chatTokenOf, type Core } from './core'
import { missing } from './refusal'
import { createUser, findUser, ownRecord } from './user/user'
import { move } from './wallet/assets'
import { setPayPassword } from './identity/pay-password'

/** What the app stores of somebody who has signed in, so that a test can start as them. */
export const session = (core: Core, userId: string) => {
  const token = core.signIn(userId)
  return {
    userId,
    token,
    userInfo: ownRecord(findUser(core.db, userId) ?? missing('用户'), core.now()),
    rongToken: { userId, token: chatTokenOf(token) },
  }
}

export interface Means {
  nickname: string
  phone?: string
  /** In yuan. */
  money?: number
  hasPassword?: boolean
}

/** Everybody's pay password is 123456. */
export const meet = (core: Core, { nickname, phone = '', money = 0, hasPassword = !!phone }: Means) => {
  const { userId } = createUser(core, { nickname, phone, sex: 'female', avatar: cover('landscape', 1, 400, 400).url })
  if (money) move(core, userId, { amount: money * 100, comment: '账户充值' })
  if (hasPassword) setPayPassword(core.db, [userId], '123456')
  return session(core, userId)
}
