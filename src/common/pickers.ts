import { extensionOf, releaseFile, type LocalFile } from '@/platform/files'
import { getImageInfo, pickImages, pickVideo, type PickOptions } from '@/platform/images'
import { hideLoading, showActionSheet, showLoading, showModal } from '@/runtime'
import { env } from './config'
import { getUserId } from './session'
import { orSayFailed, uploadImageAwait } from './upload'
import { getCamera, getReadPhoto, getWritePhoto, goSetting } from './utils/permissions'
import { random } from './utils/text'

export interface Resource {
  name: string
  /** Width and height joined by a comma; "1:1" for a video. */
  scaling: string
  type?: string
  url: string
}

const characters = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'

/** A new object key for an upload of the signed-in user. */
export const getName = (extension?: string) => {
  const tail = Array.from({ length: 10 }, () => characters[random(0, characters.length - 1)]).join('')
  return `${getUserId()}-${Date.now()}-${tail}.${extension || 'png'}`
}

/** The object key in the address of an uploaded picture. */
export const getImgName = (url: string) => {
  const root = url.startsWith(env.uploadImageUrl) ? env.uploadImageUrl : 'com/'
  const start = url.indexOf(root)
  return start < 0 ? '' : (/^.+?\.(png|jpg|gif|bmp|jpeg)/.exec(url.slice(start + root.length))?.[0] ?? '')
}

/** Uploads a file under its record's name; the record then carries the uploaded address. */
export const uploadPromise = async <T extends { name: string; url?: string }>(path: string, record: T, check?: 'no') => {
  const url = await uploadImageAwait(path, record.name, undefined, null, check)
  if (!url) throw new Error('no file to upload')
  return Object.assign(record, { url })
}

/** A person who cancels a picker has asked for nothing: what waits for the choice just never goes on. */
const never = () => new Promise<never>(() => {})

/** Asks for what picking needs; explains the first refusal. */
const mayPick = async () => {
  const steps = [
    { ask: getReadPhoto, modal: { title: '请允许获取相册权限,更好的体验Velmora' } },
    { ask: getWritePhoto, modal: { content: '请允许获取相册写入权限,更好的体验Velmora', confirmText: '去设置' } },
    { ask: getCamera, modal: { content: '请允许获取摄像头权限,更好的体验Velmora', confirmText: '去设置' } },
  ]
  for (const { ask, modal } of steps) {
    if ((await ask()) === 1) continue
    if (await showModal(modal)) await goSetting()
    return false
  }
  return true
}

/** `check` "no" is for papers that only a reviewer sees. */
export const uploadPicture = async (path: string, check?: 'no'): Promise<Resource> => {
  const { width, height } = await orSayFailed(getImageInfo(path))
  return uploadPromise(path, { name: getName(), scaling: `${width},${height}`, url: path }, check)
}

const uploadPicked = async ({ path }: LocalFile): Promise<Resource> => {
  try {
    return await uploadPicture(path)
  } finally {
    releaseFile(path)
  }
}

/**
 * Lets the person take (source 0) or choose pictures and uploads them. Resolves with nothing when a
 * permission is refused; rejects, once all uploads have ended, when one of them failed.
 */
export const chooseImage = async (source: number, count = 1): Promise<Resource[] | undefined> => {
  if (!(await mayPick())) return
  const picked = await pickImages({ source: source === 0 ? 'camera' : 'album', count: count || 1 })
  if (!picked.length) return never()
  const uploads = picked.map(uploadPicked)
  await Promise.allSettled(uploads)
  return Promise.all(uploads)
}

export const actionSheetUploadImg = async (count?: number) =>
  chooseImage(await showActionSheet(['拍照', '相册选择']), count)

/** Lets the person choose between the camera, in the words for what it makes, and the album. */
export const askSource = async (camera: '拍照' | '拍摄') =>
  (await showActionSheet([camera, '相册选择'])) === 0 ? 'camera' : 'album'

const uploadVideo = async ({ path }: LocalFile): Promise<Resource> => {
  try {
    const record = { name: getName(extensionOf(path)), scaling: '1:1', type: 'video', url: path }
    return await uploadPromise(path, record)
  } finally {
    releaseFile(path)
  }
}

export const actionSheetUploadVideo = async () => {
  const video = await pickVideo({ source: await askSource('拍摄') })
  return video ? uploadVideo(video) : never()
}

/** Leaves its loading mask up for the caller, who has more to do; a failed upload takes it down. */
export const actionUploadVideo = async (options?: Pick<PickOptions, 'source'>) => {
  const video = await pickVideo(options)
  if (!video) return never()
  showLoading({ mask: true })
  try {
    return await uploadVideo(video)
  } catch (error) {
    hideLoading()
    throw error
  }
}
