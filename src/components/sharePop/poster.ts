import { releaseFile } from '@/platform/files'
import { createPoster } from '../poster'
import { idOf, type ShareKind, type SharedRecords } from './kinds'

/** The last poster, or the one being drawn: saved again, it isn't drawn again. */
let last: { name: string; record: object; path: Promise<string> } | undefined

/** The local path of a record's poster. Two are never drawn at the same time. */
export const posterOf = (type: ShareKind, record: SharedRecords[ShareKind]) => {
  const name = `${type}/${idOf(type, record)}`
  if (last?.record === record && last.name === name) return last.path
  const former = last?.path
  const draw = async () => {
    const old = await former?.catch(() => undefined)
    if (old) releaseFile(old)
    return (await createPoster(type, record)).tempFilePath
  }
  const poster = { name, record, path: draw() }
  last = poster
  poster.path.catch(() => {
    if (last === poster) last = undefined
  })
  return poster.path
}
