import { post, postBare } from './calls'

export const smsCodeApi = {
  getSendCreatePayment: post<object>('/api/send-code/create-payment'),
  getSendPayPassword: postBare('/api/send-code/set-pay-password'),
  setCheckPayPassword: post<{ verifyCode: string }>('/api/check-code/set-pay-password'),
  setBindPhoneCode: post<{ phone: string }>('/api/send-code/bind-phone'),
}
