import { releaseFile } from '@/platform/files'
import { compressPicture, getImageInfo } from '@/platform/images'

/** WeChat and QQ take small pictures only. One that can't be read goes out as it is; rejects when it can't be made smaller. */
export const smallPicture = async (path: string) => {
  const info = await getImageInfo(path).catch(() => undefined)
  if (!info) return path
  const isWide = info.width > 750
  const first = await compressPicture({ path, quality: isWide ? 90 : 80, width: Math.min(info.width, 750) })
  if (first.size <= (isWide ? 50_000 : 60_000)) return first.path

  const width = first.height >= 500 ? 500 : first.width
  const second = await compressPicture({ path: first.path, ...(isWide ? { quality: 10, width } : { quality: 50, width: 600 }) })
  releaseFile(first.path)
  return second.path
}
