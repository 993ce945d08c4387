import { onScopeDispose } from 'vue'
import { getName } from '@/common/pickers'
import { uploadImageAwait } from '@/common/upload'
import { extensionOf, releaseFile } from '@/platform/files'
import { getImageInfo, pickVideo, type PickOptions } from '@/platform/images'
import { extractFrame } from '@/platform/videos'
import { hideLoading, setCover, showLoading, showToast } from '@/runtime'
import type { Resource } from '@contracts/common'

const halt = new Error('stopped')

/** The first picture of a video, uploaded; nothing where the browser can't read the video. */
const uploadPoster = async (video: string): Promise<Resource | undefined> => {
  const picture = await extractFrame(video).then(getImageInfo).catch(() => undefined)
  if (!picture) return undefined
  const { path, width, height } = picture
  const name = getName()
  try {
    const url = await uploadImageAwait(path, name)
    return url ? { name, scaling: `${width},${height}`, type: 'image', url } : undefined
  } finally {
    releaseFile(path)
  }
}

const upload = async (path: string): Promise<Resource[] | undefined> => {
  const poster = await uploadPoster(path)
  if (!poster) {
    void showToast('图片信息获取失败')
    return undefined
  }
  const name = getName(extensionOf(path))
  const url = await uploadImageAwait(path, name)
  return url ? [poster, { name, scaling: '1:1', type: 'video', url }] : undefined
}

/**
 * Lets the person pick a video and uploads it under a mask, which the system's back takes away. Resolves
 * with its first picture and itself, as records hold a video; with nothing when there is none to add.
 */
export const useFilm = () => {
  let isLeft = false
  let stop: (() => void) | undefined
  onScopeDispose(() => {
    isLeft = true
    stop?.()
  })

  return async (source?: PickOptions['source']) => {
    const video = await pickVideo({ source })
    if (!video) return undefined
    if (isLeft) return void releaseFile(video.path)
    const stopped = new Promise<never>((_, reject) => (stop = () => reject(halt)))
    setCover(stop)
    showLoading({ title: '视频上传中...' })
    const sent = upload(video.path)
    void sent.catch(() => {}).then(() => releaseFile(video.path))
    try {
      return await Promise.race([sent, stopped])
    } catch (error) {
      if (error === halt) void showToast('已停止上传')
      return undefined
    } finally {
      stop = undefined
      setCover()
      hideLoading()
    }
  }
}
