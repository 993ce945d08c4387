import { reactive } from 'vue'
import { configApi } from '@/api/configApi'
import { myApi } from '@/api/myApi'
import { dayjs } from '@/common/utils/calendar'
import { locate } from '@/common/location'
import { go } from '@/common/navigation'
import { getToken, getUserInfo, storedToken, system, type AddressRecord } from '@/common/session'
import { storage } from '@/platform/storage'
import { decode, showToast } from '@/runtime'
import type { ConfigParams } from '@contracts/config'
import type { SessionInfo, TicketType } from '@contracts/party'
import type { UserInfo } from '@contracts/user'

export { showModal as confirm } from '@/common/navigation'
export {
  actionSheetUploadImg,
  actionSheetUploadVideo,
  actionUploadVideo,
  chooseImage,
  getImgName,
  getName,
  uploadPromise,
} from '@/common/pickers'
export { getToken, getUserId, getUserInfo, isViewer } from '@/common/session'

export const KEYMAP = {
  /** Names of the outside sign-in providers as the backend expects them. */
  openName: { weixin: 'wechat', qq: 'qq' },
  system,
  week: { 0: '周日', 1: '周一', 2: '周二', 3: '周三', 4: '周四', 5: '周五', 6: '周六' } as Record<number, string>,
  default: { image: '/static/party_list_default.png' },
}

/** A session on its way to a sign-up, with its ticket kinds once they are known. */
export interface ChosenSession extends SessionInfo {
  ticketTypeList?: TicketType[]
}

/** What pages share while the app runs. */
export const state = reactive({
  userInfo: (getUserInfo() || {}) as Partial<UserInfo>,
  token: storedToken(),
  imgTextList: [] as unknown[],
  edit_text: '',
})

/**
 * Goes on only for a signed-in person. Anyone else sees the login page, or a word that it is needed,
 * and the caller's next step never runs.
 */
export const checkLogin = (openLogin?: boolean): Promise<'success'> =>
  new Promise((resolve) => {
    if (getToken()) return resolve('success')
    if (openLogin) void go.navigateTo('/pages/login/index?is_back=1')
    else toast('当前未登录')
  })

export const toast = (title: string, icon: 'none' | 'success' | 'error' = 'none') => showToast({ title, icon })

export const userAuthInfo = () => myApi.getUserAuthState()
export const userWalletInfo = () => myApi.getMyWalletInfo()

export const getConfigParams = async (): Promise<ConfigParams> =>
  storage.get<ConfigParams>('configParams') || configApi.getConfigParams()

export const isPhone = (value: unknown) => String(value ?? '').length === 11

export const formatPhone = (phone: string) => `${phone.slice(0, 3)} ${phone.slice(3, -4)} ${phone.slice(-4)}`

/** A value as text for a page's query, and back. */
export const setPathData = (value: unknown) => encodeURIComponent(JSON.stringify(value))

export const getPathData = <T>(text: string | undefined): T | undefined => {
  try {
    return JSON.parse(decode(text)) as T
  } catch {
    return undefined
  }
}

export const isIOS = () => /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(navigator.userAgent)

export const getAddress = (address: string | undefined, last?: boolean) => {
  if (!address) return ''
  const parts = address.split('/')
  if (parts.length < 2) return address
  return (last ? parts.at(-1) : parts[1]) ?? ''
}

export { getDistance } from '@/common/utils'

export const getLocation = () => locate()

/** Monday and Sunday of this week; a Sunday already counts to the next one. */
export const getCurrWeekDays = () => {
  const today = dayjs()
  const monday = today.add(1 - today.day(), 'day')
  return [monday.format('YYYY-MM-DD'), monday.add(6, 'day').format('YYYY-MM-DD')]
}

export const getDiff = (a: dayjs.ConfigType, b: dayjs.ConfigType, unit: dayjs.OpUnitType = 'days') =>
  dayjs(a).startOf('day').diff(dayjs(b).startOf('day'), unit)

export const swapArray = <T>(list: T[], i: number, j: number) => {
  if (i !== j) [list[i], list[j]] = [list[j]!, list[i]!]
  return list
}

export type { AddressRecord }
