/*
 * Covers signing in by phone code, open account or web authorisation, binding a phone, and signing
 * out. A code is requested first and then sent back with the phone number.
 */
import type { Flag } from '@contracts/common'
import type { CodeLogin, OpenLoginAnswer, Token } from '@contracts/login'
import type { OpenProfile, UserInfo } from '@contracts/user'
import { get, post, postBare } from './calls'

/**
 * The `isSignUp` in the answer of sendCode may be absent. loginOut sends no body, which
 * endpoints.test.ts checks.
 */
export const loginApi = {
  sendCode: post<{ phone: string }, { isSignUp?: Flag }>('/api/send-code/sign-in'),
  sendBindPhoneCode: post<{ phone: string }>('/api/send-code/bind-phone'),
  loginOpen: post<OpenProfile, OpenLoginAnswer>('/api/sign-in/open'),
  getUserInfo: get<UserInfo>('/api/user/base-info'),
  loginPhone: post<CodeLogin, Token>('/api/sign-in/phone-code'),
  openBindLogin: post<CodeLogin, Token>('/api/sign-up/open-phone'),
  setWxWebLogin: post<{ authCode: string; appId: string; inviteCode?: string }, Token>('/api/sign-in/wxweb'),
  setOpenBindPhone: post<{ phone: string; verifyCode: string }>('/api/user-update/bind-phone'),
  loginOut: postBare('/api/user/logout'),
  getUserRongToken: get<string>('/api/user/rong-cloud-token'),
}
