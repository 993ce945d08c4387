import { computed, onScopeDispose, shallowReactive } from 'vue'
import { useNavigation } from '@/common/navigation'
import { uploadPicture } from '@/common/pickers'
import { mayPass, releaseFile } from '@/platform/files'
import { pickImages, type PickOptions } from '@/platform/images'
import { hideLoading, setCover, showLoading, showToast } from '@/runtime'
import type { Resource } from '@contracts/common'
import { mayPick } from './pictures'

export interface ListedPicture {
  /** The file on the phone, to be shown from the first moment on. */
  path: string
  state: 'uploading' | 'done' | 'failed'
}

interface Upload extends ListedPicture {
  resource?: Resource
  /** Whichever way it ends. */
  ended: Promise<void>
}

/**
 * The pictures of a form. They are uploaded as soon as they are picked, one after another, so that a slow line brings
 * the first of them soon. A failed one stays, marked, and can be tried again; `finish` is for the moment in which the
 * form is sent. Files of more than `largest` bytes aren't taken.
 */
export const usePictureList = (most: number, largest = Infinity, check?: 'no') => {
  const { askWhether } = useNavigation()
  const uploads = shallowReactive<Upload[]>([])
  const pictures = computed<readonly ListedPicture[]>(() => uploads)
  const withState = (state: Upload['state']) => uploads.filter((upload) => upload.state === state)
  const uploaded = () => withState('done').map(({ resource }) => resource!)

  const run = async (upload: Upload) => {
    // It was removed, or has failed together with one before it.
    if (upload.state !== 'uploading' || !uploads.includes(upload)) return
    try {
      upload.resource = { ...(await uploadPicture(upload.path, check)), type: 'image' }
      upload.state = 'done'
    } catch (error) {
      // The person has been told; the mark stays. A dead line is waited for once.
      const failed = mayPass(error) ? withState('uploading') : [upload]
      failed.forEach((one) => (one.state = 'failed'))
    }
  }

  let last = Promise.resolve()
  const begin = (upload: Upload) => {
    upload.state = 'uploading'
    upload.ended = last = last.then(() => run(upload))
  }

  const retry = (picture: ListedPicture) => {
    const upload = picture as Upload
    if (upload.state === 'failed') begin(upload)
  }

  const pick = async (source?: PickOptions['source']) => {
    if (!(await mayPick())) return
    const files = await pickImages({ count: most - uploads.length, source })
    const refused = files.filter(({ size }) => size > largest)
    if (refused.length) void showToast(`${refused.length}张图片超过${largest / 1024 ** 2}M，没有添加`)
    refused.forEach(({ path }) => releaseFile(path))
    add(files.filter((file) => !refused.includes(file)).map(({ path }) => path))
  }

  /** Takes files that are on the phone already; they are the list's from now on. */
  const add = (paths: string[]) => {
    if (isLeft) return paths.forEach(releaseFile)
    for (const path of paths) {
      const upload = shallowReactive<Upload>({ path, state: 'uploading', ended: Promise.resolve() })
      uploads.push(upload)
      begin(upload)
    }
  }

  const release = ({ path, ended }: Upload) => void ended.then(() => releaseFile(path))
  const remove = (picture: ListedPicture) => {
    const place = uploads.indexOf(picture as Upload)
    if (place >= 0) uploads.splice(place, 1).forEach(release)
  }
  const clear = () => uploads.splice(0).forEach(release)

  let isLeft = false
  let stop: (() => void) | undefined

  /** Under a mask that the system's back takes away. The uploads go on all the same. */
  const wait = async () => {
    let isStopped = isLeft
    if (!withState('uploading').length) return !isStopped
    const stopped = new Promise<void>((resolve) => {
      stop = () => {
        isStopped = true
        resolve()
      }
    })
    setCover(stop)
    while (!isStopped && withState('uploading').length) {
      showLoading({ title: `图片上传中...\n${withState('done').length}/${uploads.length}` })
      await Promise.race([stopped, ...withState('uploading').map(({ ended }) => ended)])
    }
    stop = undefined
    setCover()
    hideLoading()
    return !isStopped
  }

  /**
   * Waits for the uploads and asks about those that failed. Resolves with what is to be sent, in the list's
   * order; with nothing when the person goes back to the form or leaves it.
   */
  const finish = async (): Promise<Resource[] | undefined> => {
    while (await wait()) {
      const failed = withState('failed')
      if (!failed.length) return uploaded()
      if (!(await askWhether({ title: `${failed.length}张图片上传失败`, confirmText: '重试' }))) return undefined
      failed.forEach(retry)
    }
    return undefined
  }

  onScopeDispose(() => {
    isLeft = true
    stop?.()
    clear()
  })
  return { pictures, pick, add, retry, remove, clear, finish, uploaded }
}
