import { uploadApi } from '@/api/uploadApi'
import { isPicture, mayPass, releaseFile, uploadFile, UploadError } from '@/platform/files'
import { showModal, showToast } from '@/runtime'
import { now } from './clock'
import { env } from './config'
import { unreachable } from './faults'
import { setImageRotate } from './utils/pictures'

const largest = 5 * 1024 ** 3

const signed = async (text: string) => {
  const bytes = (value: string) => new TextEncoder().encode(value)
  const algorithm = { name: 'HMAC', hash: 'SHA-1' }
  const key = await crypto.subtle.importKey('raw', bytes(env.AccessKeySecret), algorithm, false, ['sign'])
  return btoa(String.fromCharCode(...new Uint8Array(await crypto.subtle.sign('HMAC', key, bytes(text)))))
}

/** The fields that let the storage take one file from this app. */
export const uploadForm = async (key: string) => {
  const expiration = new Date(now() + env.uploadTimeoutHours * 3_600_000).toISOString()
  const policy = btoa(JSON.stringify({ expiration, conditions: [['content-length-range', 0, largest]] }))
  return {
    key,
    policy,
    OSSAccessKeyId: env.OSSAccessKeyId,
    signature: await signed(policy),
    success_action_status: '200',
  }
}

const post = async (path: string, key: string) => {
  const fields = await uploadForm(key)
  const answer = await uploadFile({ url: env.uploadImageUrl, path, fields }).catch((error: unknown) => {
    throw Object.assign(error as Error, { wxaddinfo: env.uploadImageUrl })
  })
  if (answer.status !== 200) throw new UploadError(`上传错误:${JSON.stringify(answer)}`, answer.status)
}

const send = async (path: string, key: string) => {
  const upright = path.includes('mp4') || !isPicture(path) ? path : await setImageRotate(path)
  try {
    // The storage takes the same file once under its key: where only the answer was lost, it is asked for again.
    await post(upright, key).catch((error: unknown) => (mayPass(error) ? post(upright, key) : Promise.reject(error)))
  } finally {
    if (upright !== path) releaseFile(upright)
  }
}

/** Tells the person that a file didn't get through; the caller still learns why. */
export const orSayFailed = <T>(work: Promise<T>) =>
  work.catch((error: unknown) => {
    const isTooLarge = error instanceof UploadError && error.status === 413
    void showToast(mayPass(error) ? unreachable : isTooLarge ? '文件太大，无法上传' : '上传失败')
    throw error
  })

type Failure = ((error: unknown) => void) | null

/** Uploads a file under the given key and resolves with its address; with nothing when there is no file. */
export const uploadImageAwait = async (
  path: string | undefined,
  key: string,
  _unused?: unknown,
  fail?: Failure,
  check = 'yes',
): Promise<string | undefined> => {
  if (!path) {
    void showModal({ title: '图片错误', content: '请重试', showCancel: false })
    return
  }
  try {
    await orSayFailed(send(path, key))
    const url = env.uploadImageUrl + key
    if (check === 'yes') await uploadApi.setCheckImage({ url })
    return url
  } catch (error) {
    fail?.(error)
    throw error
  }
}

/** The same with callbacks. The promise fails too, for callers that have no failure callback. */
export const uploadImage = (
  path: string | undefined,
  key: string,
  success: (url: string) => void,
  fail?: Failure,
  check?: string,
) => {
  const upload = uploadImageAwait(path, key, undefined, fail, check).then((url) => {
    // On its own turn, so that a fault of the callback isn't taken for a failed upload.
    if (url) queueMicrotask(() => success(url))
    return url
  })
  // Whoever gave a failure callback has been told.
  if (fail) upload.catch(() => {})
  return upload
}
