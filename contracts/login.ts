import type { Flag, Id } from './common'
import type { OpenAccount, OpenName } from './user'

export interface Token {
  token: string
}

/** What the login page hands to the code page; the code page sends it whole. */
export interface CodeLogin {
  phone: string
  verifyCode: string
  inviteCode?: string
  openId?: string
  unionId?: string
  openName?: OpenName | ''
  isSignUp?: Flag
  isBindPhone?: Flag
  is_back?: Flag | boolean
}

/** Without a token the outside account is unknown: its ids go along into the sign-up by phone. */
export type OpenLoginAnswer =
  | { token: string; bindPhone: Flag }
  | ({ token?: undefined } & Required<OpenAccount>)

export interface PayPasswordCheck {
  success: boolean
  /** Tries left. */
  count: number | string
}

/** What is kept of a sign-in for the chat service. */
export interface RongToken {
  userId: Id
  token: string
}
