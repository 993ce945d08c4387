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

/** Asked ahead: an answer that has to be waited for would end the tap that opens a picker. Not every browser gives one. */
const answers = new Map(
  (['camera', 'microphone', 'geolocation'] as const).map((name) => [
    name,
    globalThis.navigator?.permissions?.query({ name }).catch(() => undefined),
  ]),
)

/** A browser that can't tell beforehand asks, or refuses, on use. */
export const request = async (permission: Permission): Promise<number> => {
  const name = known[permission]
  const status = name && (await answers.get(name))
  return status?.state === 'denied' ? refused : granted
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
