import { htmlEncode } from '@/common/utils'
import type { UploadedPicture } from '../upload/pictures'
import type { Block, ImageBlock } from '../media/document'

// Changes of a document in blocks. Each gives a new list, so that what was handed out stays as it was.

export const insertBlock = (list: Block[], index: number, block: Block) => list.toSpliced(index, 0, block)
export const replaceBlock = (list: Block[], index: number, block: Block) => list.with(index, block)
export const removeBlock = (list: Block[], index: number) => list.toSpliced(index, 1)
export const swapBlocks = (list: Block[], a: number, b: number) => list.with(a, list[b]!).with(b, list[a]!)

export const textBlock = (text: string): Block => ({ type: 'text', data: htmlEncode(text) })

/** A new picture keeps all that the phone tells of it but its place on the phone. */
export const pictureBlock = (picture: UploadedPicture): Block => {
  const data: Partial<UploadedPicture> & ImageBlock['data'] = { ...picture }
  delete data.path
  return { type: 'img', data }
}

/** One that takes another's place keeps its size as text. */
export const replacingBlock = ({ height, name, url, width }: UploadedPicture): Block => ({
  type: 'img',
  data: { height: String(height), name, url, width: String(width) },
})
