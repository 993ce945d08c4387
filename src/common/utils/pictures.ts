import { readDataUrl, writeDataUrl } from '@/platform/files'
import { getImageInfo, turns, writeJpeg, type ImageInfo } from '@/platform/images'

/** Never fails: a picture that can't be read comes back with its path alone. */
export const getImageInfoWH = async (path: string): Promise<Partial<ImageInfo> & { path: string; file?: string }> => {
  try {
    return await getImageInfo(path)
  } catch {
    return { file: path, path }
  }
}

/** Fits a picture into a square of the given side. */
export const getReturnImageWidthHeight = (width: number | string, height: number | string, max: number) => {
  const [w, h] = [Number(width), Number(height)]
  if (w > h) return { width: max, height: (h / w) * max }
  if (w < h) return { width: (w / h) * max, height: max }
  if (w === h) return { width: max, height: max }
  return { width, height }
}

export const getImageWidthHeight = (side: string, width: number, height: number, size: number) => {
  if (side === 'width') return width > height ? width : (width / height) * size
  if (side === 'height') return height > width ? height : (height / width) * size
}

/** A photo taken with the phone held sideways, as an upright copy; an upright one is left as it is. */
export const setImageRotate = async (path: string) => {
  const rotate = turns[(await getImageInfo(path)).orientation]
  return rotate ? writeJpeg({ path, rotate, quality: 80 }) : path
}

/** Paths without a scheme are the app's own files. */
export const getLocalFilePath = (path: string) =>
  /^[a-z]+:/i.test(path) || path.startsWith('/storage/emulated/0/')
    ? path
    : import.meta.env.BASE_URL + path.replace(/^\//, '')

export const pathToBase64 = (path: string) => readDataUrl(getLocalFilePath(path))

export const base64ToPath = async (dataUrl: string) => writeDataUrl(dataUrl)
