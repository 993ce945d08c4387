import { keepFile, temporaryName } from './files'

const largest = 1280

const happened = (video: HTMLVideoElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('video not readable in time')), 30_000)
    video.addEventListener(event, () => (clearTimeout(timer), resolve()), { once: true })
    video.addEventListener('error', () => (clearTimeout(timer), reject(new Error('video not readable'))), { once: true })
  })

/** The picture that a video shows at that second, as a PNG file. */
export const extractFrame = async (url: string, second = 0) => {
  const video = document.createElement('video')
  video.crossOrigin = 'anonymous'
  video.muted = true
  video.playsInline = true
  video.preload = 'auto'
  video.src = url
  try {
    await happened(video, 'loadedmetadata')
    // iPhones load no picture before one is asked for; asking for the very first moment would tell nothing.
    video.currentTime = second || 0.001
    await happened(video, 'seeked')
    const canvas = document.createElement('canvas')
    const scale = Math.min(1, largest / Math.max(video.videoWidth, video.videoHeight))
    canvas.width = Math.round(video.videoWidth * scale)
    canvas.height = Math.round(video.videoHeight * scale)
    canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height)
    const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
    if (!content) throw new Error('frame not readable')
    return keepFile(new File([content], temporaryName('png'), { type: 'image/png' })).path
  } finally {
    video.removeAttribute('src')
    video.load()
  }
}
