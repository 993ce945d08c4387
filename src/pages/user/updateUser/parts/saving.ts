import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { reportFault } from '@/common/faults'
import { bus } from '@/runtime'
import { keepUserInfo } from '@/store/signIn'

export const tellProfile = () => bus.emit('updateUserPage-info', { init: 'update' })

/** Stores one field. What the app keeps of the person follows by itself, also after the page has gone. */
export const saveField = async (...given: Parameters<typeof settingApi.setUserUpdateBaseInfo>) => {
  await settingApi.setUserUpdateBaseInfo(...given)
  tellProfile()
  myApi.getMyBaseInfo({ custom: { silent: true } }).then(keepUserInfo, reportFault)
}
