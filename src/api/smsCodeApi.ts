/*
 * Binds the requests that send or check verification codes for payments, the pay password and
 * phone binding.
 */
import { post, postBare } from './calls'
import { loginApi } from './loginApi'

export const smsCodeApi = {
  getSendCreatePayment: post<object>('/api/send-code/create-payment'),
  getSendPayPassword: postBare('/api/send-code/set-pay-password'),
  setCheckPayPassword: post<{ verifyCode: string }>('/api/check-code/set-pay-password'),
  setBindPhoneCode: loginApi.sendBindPhoneCode,
}
