import type { UserInfo } from '@contracts/user'
import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { reportFault } from '@/common/faults'
import { getUserId } from '@/common/session'
import { storage } from '@/platform/storage'
import { bus } from '@/runtime'
import { state } from '@/store/state'

/** Keeps the record of the signed-in person, unless somebody else has come since it was read. */
export const keepUserInfo = (user: UserInfo) => {
  if (user.userId !== getUserId()) return
  storage.set('userInfo', user)
  state.userInfo = { ...user }
}

export const tellProfile = () => bus.emit('updateUserPage-info', { init: 'update' })

/** Stores one field. What the app keeps of the person follows by itself, also after the page has gone. */
export const saveField = async (...given: Parameters<typeof settingApi.setUserUpdateBaseInfo>) => {
  await settingApi.setUserUpdateBaseInfo(...given)
  tellProfile()
  myApi.getMyBaseInfo({ custom: { silent: true } }).then(keepUserInfo, reportFault)
}
