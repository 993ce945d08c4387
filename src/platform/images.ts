import { hideLoading, showLoading, showToast } from '@/runtime'
import { loading } from '@/runtime/overlays'
import { isTooLarge } from '@/runtime/pictures'
import { keepFile, openFile, releaseFile, temporaryName, type LocalFile } from './files'
import { inTap, isTapped } from './inTap'
import type { Copy } from './shrink.worker'

/** How a photo's content lies in it, and the turn in degrees that puts it upright. */
export const turns = { up: 0, right: 90, down: 180, left: 270 }

export interface ImageInfo {
  path: string
  width: number
  height: number
  orientation: keyof typeof turns
}

export const loadImage = (path: string, toDraw = false): Promise<HTMLImageElement> =>
  new Promise((resolve, reject) => {
    const image = new Image()
    // A picture from elsewhere may be shown without the other side's consent, but not read from a canvas.
    if (toDraw) image.crossOrigin = 'anonymous'
    // The person's own photos are there to be made smaller.
    const isFit = () => path.startsWith('blob:') || !isTooLarge(image)
    image.onload = () => (isFit() ? resolve(image) : reject(new Error('image too large')))
    image.onerror = () => reject(new Error('image not readable'))
    image.src = path
  })

export const getImageInfo = async (path: string): Promise<ImageInfo> => {
  const { naturalWidth: width, naturalHeight: height } = await loadImage(path)
  // Browsers turn photos by their orientation tag themselves; a second turn would spoil them.
  return { path, width, height, orientation: 'up' }
}

const write = async (canvas: HTMLCanvasElement, type: string, quality: number) => {
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality / 100))
  if (!content) throw new Error('image too large')
  return keepFile(new File([content], temporaryName(content.type.split('/')[1]!.replace('jpeg', 'jpg')), { type: content.type }))
}

/** Writes a copy of another width and quality in the picture's own format, as far as browsers write it. */
export const compressPicture = async ({ path, quality, width }: { path: string; quality: number; width: number }) => {
  const { type } = await openFile(path)
  const image = await loadImage(path, true)
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = Math.max(1, Math.round((width * image.naturalHeight) / image.naturalWidth))
  canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height)
  return { ...(await write(canvas, type, quality)), width, height: canvas.height }
}

/** Draws a JPEG of that size on a white ground and gives its path. */
export const drawJpeg = async (width: number, height: number, quality: number, draw: (context: CanvasRenderingContext2D) => void) => {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')
  if (!context) throw new Error('image too large')
  // JPEG knows no transparency: without a ground it turns black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  draw(context)
  return (await write(canvas, 'image/jpeg', quality)).path
}

/** Writes a small copy for a message, which must stay small: of a long picture its beginning. */
export const writeThumbnail = async (path: string, width = 200) => {
  const image = await loadImage(path, true)
  const height = Math.max(1, Math.round((width * image.naturalHeight) / image.naturalWidth))
  return drawJpeg(width, Math.min(height, width * 3), 30, (context) => context.drawImage(image, 0, 0, width, height))
}

/** Of a canvas, in dots: older iPhones draw nothing on a larger one, and their newer cameras take larger photos. */
const largestArea = 4096 ** 2

/** Photos take seconds, in which the page would stand still. Resolves with nothing where the browser can't do it. */
const writeAside = (copy: Copy) =>
  new Promise<Blob | undefined>((resolve) => {
    const worker = new Worker(new URL('./shrink.worker.ts', import.meta.url), { type: 'module' })
    const end = (content?: Blob) => {
      worker.terminate()
      resolve(content)
    }
    worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => end(data)
    worker.onerror = () => end()
    worker.postMessage(copy)
  })

/** Writes a JPEG copy in the picture's own size where phones can, turned clockwise, and gives its path. */
export const writeJpeg = async ({ path, quality, rotate = 0 }: { path: string; quality: number; rotate?: number }) => {
  const image = await loadImage(path, true)
  const scale = Math.min(1, Math.sqrt(largestArea / (image.naturalWidth * image.naturalHeight)))
  const [width, height] = [Math.floor(image.naturalWidth * scale), Math.floor(image.naturalHeight * scale)]
  const content = rotate ? undefined : await writeAside({ file: await openFile(path), width, height, quality: quality / 100 })
  if (content) return keepFile(new File([content], temporaryName('jpg'), { type: content.type })).path
  const [across, down] = rotate % 180 ? [height, width] : [width, height]
  return drawJpeg(across, down, quality, (context) => {
    context.translate(across / 2, down / 2)
    context.rotate((rotate * Math.PI) / 180)
    context.drawImage(image, -width / 2, -height / 2, width, height)
  })
}

export interface Part {
  left: number
  top: number
  width: number
  height: number
}

const largestSide = 1600

/** Writes a part of a picture as a JPEG and gives its path. What the part takes from beside the picture is white. */
export const cutJpeg = async (path: string, { left, top, width, height }: Part) => {
  const image = await loadImage(path, true)
  const scale = Math.min(1, largestSide / Math.max(width, height))
  return drawJpeg(Math.round(width * scale), Math.round(height * scale), 92, (context) => {
    context.scale(scale, scale)
    context.drawImage(image, -left, -top)
  })
}

export interface PickOptions {
  /** Left out, the phone lets the person choose. */
  source?: 'camera' | 'album'
  count?: number
}

/** In bytes: forms take no more, and a slow line takes minutes for it. */
const HEAVY = 5 * 1024 ** 2

/**
 * Some phones take photos in a format that only their own browser reads, or larger than others can show. The storage
 * hands out no drawings, which can hold anything.
 */
const needsCopy = async ({ path, type, size }: LocalFile) => {
  // A moving picture would stand still.
  if (type === 'image/gif') return false
  return /^image\/(hei[cf]|svg)/.test(type) || size > HEAVY || loadImage(path).then(isTooLarge, () => true)
}

export interface PickedFile extends LocalFile {
  /** Among those chosen together, of which some may be left out. */
  place: number
}

const keepAll = (files: File[]) => files.map((file, place): PickedFile => ({ ...keepFile(file), place }))

/** There is none of what this browser can't read. */
const copyOf = async (picked: PickedFile, quality = 80): Promise<PickedFile[]> => {
  const path = await writeJpeg({ path: picked.path, quality }).catch(() => '')
  releaseFile(picked.path)
  if (!path) return []
  const { name, type, size } = await openFile(path)
  const copy = { path, name, type, size, place: picked.place }
  return size > HEAVY && quality > 40 ? copyOf(copy, quality - 20) : [copy]
}

/** Keeps pictures that somebody has chosen, in a form in which others can see them. */
export const keepPictures = async (files: File[]) => {
  // What is pasted lies under the mask of its upload.
  const isCovered = Boolean(loading.value)
  const pictures = keepAll(files)
  const isHeavy = await Promise.all(pictures.map(needsCopy))
  const heavy = pictures.filter((_, place) => isHeavy[place])
  // One after another: each fills much of a phone's memory.
  for (const [done, picture] of heavy.entries()) {
    // Whoever goes back takes the mask away for all of them.
    if (!isCovered && (!done || loading.value)) showLoading({ title: `图片处理中...\n${done + 1}/${heavy.length}` })
    pictures.splice(pictures.indexOf(picture), 1, ...(await copyOf(picture)))
  }
  if (heavy.length && !isCovered) hideLoading()
  const unread = files.length - pictures.length
  if (unread) void showToast(`${unread}张图片无法打开，没有添加`)
  return pictures
}

const kinds = {
  image: { accept: 'image/*', title: '选择图片' },
  video: { accept: 'video/*', title: '选择视频' },
}
type Kind = keyof typeof kinds

const open = (kind: Kind, { source, count = 1 }: PickOptions) =>
  new Promise<PickedFile[]>((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = kinds[kind].accept
    input.multiple = count > 1 && source !== 'camera'
    if (source === 'camera') input.capture = 'environment'
    input.hidden = true
    input.onchange = input.oncancel = () => {
      const files = [...(input.files ?? [])]
      if (files.length > count) void showToast(`最多选择${count}个，已选用前${count}个`)
      input.remove()
      const chosen = files.slice(0, count)
      resolve(kind === 'image' ? keepPictures(chosen) : keepAll(chosen))
    }
    // Outside the page, some browsers forget the input while their picker is open.
    document.body.append(input)
    input.click()
  })

let ahead: { kind: Kind; files: Promise<PickedFile[]> } | undefined

/** For a page that asks for files as soon as it stands: they are picked in the tap that opens it. */
export const pickAhead = (kind: Kind, count?: number) => {
  ahead = { kind, files: open(kind, { count }) }
}

/** Resolves with nothing picked when the person cancels. */
const pick = async (kind: Kind, options: PickOptions) => {
  const early = ahead
  ahead = undefined
  if (early?.kind === kind && !isTapped()) return early.files
  return (await inTap(kinds[kind].title, () => open(kind, options))) ?? []
}

export const pickImages = (options: PickOptions = {}) => pick('image', options)

export const pickVideo = async (options: Pick<PickOptions, 'source'> = {}): Promise<LocalFile | undefined> =>
  (await pick('video', options))[0]

/** Hands a picture or video over to the phone, which keeps it among its downloads. */
export const saveToAlbum = async (path: string) => {
  const file = await openFile(path)
  const url = URL.createObjectURL(file)
  const link = document.createElement('a')
  link.href = url
  link.download = file.name || temporaryName('jpg')
  link.click()
  // The browser reads the file after this turn; a minute is ample for it to have begun.
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
}
