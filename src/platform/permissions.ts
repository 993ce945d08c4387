import { showModal } from '@/runtime'

/** What a browser calls the permissions it knows; it asks for the others itself, when they are used. */
const known = {
  albumRead: undefined,
  albumWrite: undefined,
  camera: 'camera',
  microphone: 'microphone',
  contacts: undefined,
  location: 'geolocation',
  calendarRead: undefined,
  calendarWrite: undefined,
} as const

export type Permission = keyof typeof known

export const granted = 1
const refused = 0

export const request = async (permission: Permission): Promise<number> => {
  const name = known[permission]
  if (!name) return granted
  try {
    const { state } = await navigator.permissions.query({ name })
    return state === 'denied' ? refused : granted
  } catch {
    // This browser can't tell beforehand: it will ask, or refuse, on use.
    return granted
  }
}

/** A page can't open the browser's settings; it can say where they are. */
export const openSettings = async () => {
  await showModal({
    title: '如何开启权限',
    content: '请点击浏览器地址栏旁的网站设置，允许所需权限后再试一次',
    confirmText: '知道了',
    showCancel: false,
  })
}
