import { longest } from '@contracts/lengths'
import { showToast } from '@/runtime'
import { usePictures } from '../upload/pictures'
import type { Writing } from './writing'

export const uploading = '正在上传中...'

const read = async (address: string) => new File([await (await fetch(address)).blob()], '')

/**
 * Pictures put in from outside are uploaded like picked ones: left in the text itself they would be megabytes that
 * nobody has checked. Answers whether it takes care of what was put in.
 */
export const usePasting = (writing: () => Writing | undefined) => {
  const upload = usePictures()

  return (data: DataTransfer | null) => {
    if (!data) return false
    // It could never be saved, and may hold the browser for minutes.
    if (data.getData('text/plain').length > longest.richText) {
      void showToast('内容太长,请删减后再粘贴')
      return true
    }
    const { body } = new DOMParser().parseFromString(data.getData('text/html'), 'text/html')
    const files = [...data.files].filter(({ type }) => type.startsWith('image/'))
    // Words that are copied from elsewhere can have their own image with them.
    if (files.length && !body.textContent?.trim()) {
      void upload({ files, title: uploading, take: ({ url }) => writing()?.insertImage(url) })
      return true
    }

    const embedded = [...body.querySelectorAll('img')].filter(({ src }) => src.startsWith('data:'))
    if (!embedded.length) return false
    const put = async () => {
      const pictures = await Promise.all(embedded.map(({ src }) => read(src).catch(() => new File([], ''))))
      const waiting = new Set(embedded)
      const take = ({ url }: { url: string }, place: number) => {
        embedded[place]!.src = url
        waiting.delete(embedded[place]!)
      }
      await upload({ files: pictures, title: uploading, take })
      waiting.forEach((image) => image.remove())
      writing()?.view.pasteHTML(body.innerHTML)
    }
    void put()
    return true
  }
}
