import { onScopeDispose } from 'vue'
import { isRefusal } from '@/common/http'
import { askWhether } from '@/common/navigation'
import { getName } from '@/common/pickers'
import { uploadImageAwait } from '@/common/upload'
import { getCamera, getReadPhoto, getWritePhoto, goSetting } from '@/common/utils'
import { mayPass, releaseFile, type LocalFile } from '@/platform/files'
import { getImageInfo, keepPictures, pickImages, type ImageInfo, type PickedFile, type PickOptions } from '@/platform/images'
import { hideLoading, setCover, showLoading, showToast } from '@/runtime'

/** A picture as the phone tells of it, with its address and its key in the storage. */
export interface UploadedPicture extends ImageInfo {
  url: string
  name: string
}

const album = [
  { ask: getReadPhoto, title: '请允许获取相册权限,更好的体验Velmora' },
  { ask: getWritePhoto, title: '请允许获取相册写入权限,更好的体验Velmora' },
]
const camera = { ask: getCamera, title: '请允许获取摄像头权限,更好的体验Velmora' }

/** Asks for what picking needs; explains the first refusal and offers the settings. */
export const mayPick = async (source?: PickOptions['source']) => {
  for (const { ask, title } of source === 'album' ? album : [...album, camera]) {
    if ((await ask()) === 1) continue
    const isWilling = await askWhether({ title, confirmText: '去设置' })
    if (isWilling) await goSetting()
    return false
  }
  return true
}

const upload = async ({ path }: LocalFile): Promise<UploadedPicture> => {
  const name = getName()
  const picture = await getImageInfo(path)
  const url = await uploadImageAwait(path, name)
  if (!url) throw new Error('no file to upload')
  return { ...picture, url, name }
}

/** Whether the picture itself was the reason, and others may do better. */
const isOwnFault = (error: unknown) => isRefusal(error) || (error instanceof Error && !mayPass(error))

const halt = new Error('stopped')

/** There is one mask: what is pasted under it waits for the batch before. */
let last = Promise.resolve(false)

export interface Batch extends PickOptions {
  /** Pictures that are there already: none are picked. */
  files?: File[]
  /** What the mask says while the pictures are under way. */
  title?: string
  /** Gets each picture as soon as it is uploaded, with its place among those picked. */
  take: (picture: UploadedPicture, place: number) => void
}

/**
 * Lets the person pick pictures and uploads them one after another, under a mask. Resolves with whether
 * pictures were picked and all went through. One that can't be read or is refused is left out. A dead line ends the
 * batch, and so does the system's back, the way out of a slow network; what went through before it stays.
 */
export const usePictures = () => {
  let isClosed = false
  let stop: (() => void) | undefined
  onScopeDispose(() => {
    isClosed = true
    stop?.()
  })

  const uploadAll = async (keep: () => Promise<PickedFile[]>, { title = '', take }: Batch) => {
    let [done, failed] = [0, 0]
    const stopped = new Promise<never>((_, reject) => (stop = () => reject(halt)))
    setCover(stop)
    // While they are looked at, too: a text that is saved meanwhile would be without them.
    showLoading({ title })
    const keeping = keep()
    try {
      const files = await Promise.race([keeping, stopped])
      for (const [count, file] of files.entries()) {
        const progress = files.length > 1 ? `${count + 1}/${files.length}` : ''
        showLoading({ title: [title, progress].filter(Boolean).join('\n') })
        try {
          take(await Promise.race([upload(file), stopped]), file.place)
          done += 1
        } catch (error) {
          if (error === halt || !isOwnFault(error)) throw error
          failed += 1
        }
      }
      if (failed) void showToast(files.length > 1 ? `${failed}张图片上传失败` : '上传失败')
      return done > 0 && !failed
    } catch (error) {
      // In place of what the upload itself has said: this tells what became of the others.
      if (error === halt) void showToast('已停止上传')
      else if (done) void showToast(`第${done + failed + 1}张图片上传失败，前${done}张已添加`)
      return false
    } finally {
      stop = undefined
      setCover()
      hideLoading()
      void keeping.then((files) => files.forEach(({ path }) => releaseFile(path)))
    }
  }

  return async (batch: Batch) => {
    const { files, count, source } = batch
    if (!files && !(await mayPick(source))) return false
    const picked = files ? [] : await pickImages({ count, source })
    if (!files && !picked.length) return false
    const keep = async () => (files ? keepPictures(files) : picked)
    last = last.then(() => !isClosed && uploadAll(keep, batch))
    return last
  }
}
