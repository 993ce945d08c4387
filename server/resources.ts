import type { Resource } from '@contracts/common'
import { refuse } from './refusal'
import { list, needed, record, text } from './values'

/** A picture or video that a request names, as it is kept. */
export const resource = (given: unknown, type: 'image' | 'video', complaint = '图片或视频地址为空'): Resource => {
  const { url, name, scaling } = record(given)
  return { type, url: needed(url, complaint, 1000), name: text(name, 500), scaling: text(scaling, 50) }
}

export const picture = (given: unknown) => resource(given, 'image')

/** Of the kind that the request says. */
export const pictureOrVideo = (given: unknown) => resource(given, record(given).type === 'video' ? 'video' : 'image')

/** At most three. */
export const picturesOf = (given: unknown) => {
  const pictures = list(given).map(pictureOrVideo)
  if (pictures.length > 3 || pictures.some(({ type }) => type !== 'image')) refuse('最多上传3张图片')
  return pictures
}
