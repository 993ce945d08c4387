import { getImageInfo, turns, writeJpeg } from '@/platform/images'

/** Writes a smaller JPEG copy of a picture and gives its path. */
export const compressImage = async (path: string, platform: string) => {
  const { orientation } = await getImageInfo(path).catch((error: Error) => {
    console.error(`getImageInfoErr: ${JSON.stringify({ message: error.message })}`)
    throw error
  })
  // iOS turns the copy itself.
  return writeJpeg(platform === 'ios' ? { path, quality: 25 } : { path, quality: 80, rotate: turns[orientation] })
}
