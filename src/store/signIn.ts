import { nextTick } from 'vue'
import { loginApi } from '@/api/loginApi'
import { rong } from '@/common/im'
import { getUserId } from '@/common/session'
import { SQLite } from '@/common/sqlite'
import { storage } from '@/platform/storage'
import { bus, renewPages } from '@/runtime'
import type { UserInfo } from '@contracts/user'
import { state } from './state'

const keepToken = (token: string) => {
  storage.set('token', token)
  state.token = token
}

/** Keeps the record of the signed-in person, unless somebody else has come since it was read. */
export const keepUserInfo = (user: UserInfo) => {
  if (user.userId !== getUserId()) return
  storage.set('userInfo', user)
  state.userInfo = { ...user }
}

/** An outside sign-in that waits for a phone is dropped when the person leaves it. */
export const dropHalfOpenLogin = () => {
  if (!storage.get('token_openBind')) return false
  storage.remove('token_openBind')
  return true
}

/** Asked in the name of the session that waits for the phone. */
export const sendBindingCode = (phone: string) =>
  loginApi.sendBindPhoneCode({ phone }, { custom: { token: storage.get('token_openBind') } })

const begin = (token: string) => {
  keepToken(token)
  storage.remove('token_openBind')
}

/**
 * What every sign-in leaves in place: the session, the person's record, the chat database and connection, push.
 * Rejects where the record or the chat token can't be read; what came before stays.
 */
export const finishSignIn = async ({ from, token }: { from: 'login' | 'code'; token: string }) => {
  // Session and record change together: no window ever shows one person and asks in the name of another.
  const user = await loginApi.getUserInfo({ custom: { token } }).catch((error: unknown) => {
    if (!state.userInfo.userId) begin(token)
    throw error
  })
  storage.set('userInfo', user)
  begin(token)
  // What lies below was read, or half written, by the person before.
  if (state.userInfo.userId && state.userInfo.userId !== user.userId) renewPages()
  state.userInfo = { ...user }
  if (from === 'login') bus.emit('h5-UserLogin', { init: 'update' })

  const rongToken = { userId: user.userId, token: await loginApi.getUserRongToken() }
  await nextTick()
  await new Promise((resolve) => setTimeout(resolve, from === 'login' ? 100 : 300))

  SQLite.init()
  const isSwitch = Boolean(storage.get('rongToken') && rong.im)
  storage.set('rongToken', rongToken)
  if (isSwitch) void rong.setChangeUser(rongToken.token)
  else bus.emit('global_pageIMInfo', { init: 'IM', data: '' })
  bus.emit('global_pageUNIPushInfo', { init: 'uniPush', data: '' })
  bus.emit('global_netWork_Info', { state: 'update' })
  if (from === 'login') void rong.setTabBarBadge()
  else bus.emit('loginUpdate')
}
