import QRCode from 'qrcode'
import { defaultAvatar } from '@/common/utils'
import { drawJpeg, loadImage } from '@/platform/images'
import { toDisplayString as shortened } from '@/runtime/templates'
import { breakLines, cutLine } from './lines'

/** Where an item's upper left corner lies: on its poster, or below the item before it. */
interface Place {
  left: number
  top: number
  isBelow: boolean
}
export const at = (left: number, top: number): Place => ({ left, top, isBelow: false })
/** Items that stand below one another; what is placed with `at` takes no room among them. */
export const below = (top: number, left = 0): Place => ({ left, top, isBelow: true })

type Pen = CanvasRenderingContext2D

/** Part of a poster. What it needs from elsewhere is loaded before anything is drawn. */
export interface Item {
  place: Place
  load?: () => Promise<void>
  height: (pen: Pen) => number
  paint: (pen: Pen, left: number, top: number) => void
}
/** What a record doesn't have is left out. */
export type Items = (Item | false | undefined)[]

// Pictures

const patience = 8_000

/** Nothing when it can't be had in time: the poster does without. */
const findPicture = (source: string | null | undefined) => {
  if (!source) return undefined
  const late = new Promise<undefined>((resolve) => setTimeout(resolve, patience))
  return Promise.race([loadImage(source, true).catch(() => undefined), late])
}

/** Fills the box; what is beyond it isn't seen. */
const fill = (pen: Pen, image: HTMLImageElement, left: number, top: number, width: number, height: number) => {
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight)
  const [across, down] = [width / scale, height / scale]
  const [x, y] = [(image.naturalWidth - across) / 2, (image.naturalHeight - down) / 2]
  pen.drawImage(image, x, y, across, down, left, top, width, height)
}

interface Frame {
  radius?: number
  /** The width of a white edge around it. */
  edge?: number
  /** Stands in for a picture that is missing. */
  instead?: string
}

export const picture = (
  place: Place,
  source: string | null | undefined,
  width: number,
  height: number,
  { radius = 0, edge = 0, instead }: Frame = {},
): Item => {
  let image: HTMLImageElement | undefined
  return {
    place,
    load: async () => void (image = (await findPicture(source)) ?? (await findPicture(instead))),
    height: () => height,
    paint: (pen, left, top) => {
      if (!image) return
      if (edge) {
        pen.fillStyle = '#fff'
        pen.beginPath()
        pen.roundRect(left - edge, top - edge, width + 2 * edge, height + 2 * edge, radius + edge)
        pen.fill()
      }
      pen.save()
      pen.beginPath()
      pen.roundRect(left, top, width, height, radius)
      pen.clip()
      fill(pen, image, left, top, width, height)
      pen.restore()
    },
  }
}

export const avatar = (place: Place, source: string | null | undefined, size: number, edge = 0) =>
  picture(place, source, size, size, { radius: size / 2, edge, instead: defaultAvatar })

// Texts

interface Type {
  size: number
  color: string
  isBold?: boolean
  /** The place is the middle of its lines, not their beginning. */
  isCentred?: boolean
}

const hold = (pen: Pen, { size, isBold }: Pick<Type, 'size' | 'isBold'>) => {
  pen.font = `${isBold ? 700 : 400} ${size}px ${getComputedStyle(document.body).fontFamily}`
}

const write = (pen: Pen, text: string, type: Type, left: number, top: number) => {
  hold(pen, type)
  pen.fillStyle = type.color
  pen.textAlign = type.isCentred ? 'center' : 'left'
  // Chinese letters stand on a line at this part of their height.
  pen.fillText(text, left, top + type.size * 0.88)
}

/** A single line. Where it is too long it is written smaller, and only then cut. */
export const line = (place: Place, given: string, type: Type, width = Infinity): Item => ({
  place,
  height: () => type.size,
  paint: (pen, left, top) => {
    const text = shortened(given)
    hold(pen, type)
    const scale = Math.max(0.75, Math.min(1, width / pen.measureText(text).width))
    const fitted = { ...type, size: type.size * scale }
    hold(pen, fitted)
    const fits = (part: string) => pen.measureText(part).width <= width + 0.5
    const shown = fits(text) ? text : cutLine(text, fits)
    write(pen, shown, fitted, left, top + (type.size - fitted.size) / 2)
  },
})

interface Block extends Type {
  width: number
  lineHeight?: number
  /** The most that are shown. */
  lines?: number
}

export const block = (place: Place, text: string, type: Block): Item => {
  const { size, width, lineHeight = size * 1.4, lines } = type
  const broken = (pen: Pen) => {
    hold(pen, type)
    return breakLines(shortened(text), (part) => pen.measureText(part).width <= width, lines)
  }
  return {
    place,
    height: (pen) => broken(pen).length * lineHeight,
    paint: (pen, left, top) =>
      broken(pen).forEach((words, index) => write(pen, words, type, left, top + index * lineHeight + (lineHeight - size) / 2)),
  }
}

/** How wide a text will be. */
export const widthOf = (text: string, type: Pick<Type, 'size' | 'isBold'>) => {
  const pen = document.createElement('canvas').getContext('2d')!
  hold(pen, type)
  return pen.measureText(text).width
}

// Shapes

export const bar = (place: Place, width: number, height: number, colors: [from: string, to?: string], radius = 0): Item => ({
  place,
  height: () => height,
  paint: (pen, left, top) => {
    const [from, to = from] = colors
    const gradient = pen.createLinearGradient(left, 0, left + width, 0)
    gradient.addColorStop(0, from)
    gradient.addColorStop(1, to)
    pen.fillStyle = gradient
    pen.beginPath()
    pen.roundRect(left, top, width, height, radius)
    pen.fill()
  },
})

/** A QR code. One with a picture over its middle says everything more often. */
export const code = (place: Place, text: string, size: number, isCovered = false): Item => {
  const { data, size: count } = QRCode.create(text, { errorCorrectionLevel: isCovered ? 'H' : 'M' }).modules
  return {
    place,
    height: () => size,
    paint: (pen, left, top) => {
      const margin = size / 16
      const dots = document.createElement('canvas')
      dots.width = dots.height = count
      const ink = dots.getContext('2d')!
      data.forEach((isDark, index) => isDark && ink.fillRect(index % count, Math.floor(index / count), 1, 1))
      pen.fillStyle = '#fff'
      pen.beginPath()
      pen.roundRect(left, top, size, size, margin)
      pen.fill()
      pen.imageSmoothingEnabled = false
      pen.drawImage(dots, left + margin, top + margin, size - 2 * margin, size - 2 * margin)
      pen.imageSmoothingEnabled = true
    },
  }
}

// Items together

const present = (items: Items) => items.filter((item) => !!item)

const loadAll = async (items: Items) => {
  await Promise.all(present(items).map((item) => item.load?.()))
}

const arrange = (pen: Pen, items: Items) => {
  let bottom = 0
  const placed = present(items).map((item) => {
    const { left, top, isBelow } = item.place
    if (!isBelow) return { item, left, top }
    const start = bottom + top
    bottom = start + item.height(pen)
    return { item, left, top: start }
  })
  return { placed, bottom }
}

const paintAll = (pen: Pen, items: Items) =>
  arrange(pen, items).placed.forEach(({ item, left, top }) => item.paint(pen, left, top))

/** Items with a corner, and if need be a scale, of their own. */
export const group = (place: Place, height: number, items: Items, scale = 1): Item => ({
  place,
  load: () => loadAll(items),
  height: () => height * scale,
  paint: (pen, left, top) => {
    pen.save()
    pen.translate(left, top)
    pen.scale(scale, scale)
    paintAll(pen, items)
    pen.restore()
  },
})

/** Items below one another in a room of that size, made smaller together where they need more. */
export const column = (place: Place, width: number, height: number, items: Items, isCentred = false): Item => ({
  ...group(place, height, items),
  paint: (pen, left, top) => {
    const needed = arrange(pen, items).bottom
    const scale = Math.min(1, height / needed)
    pen.save()
    pen.translate(left + (width * (1 - scale)) / 2, top + (isCentred ? (height - needed * scale) / 2 : 0))
    pen.scale(scale, scale)
    paintAll(pen, items)
    pen.restore()
  },
})

/** Pixels for each unit: a phone's screen has three for each of its points, and is 375 points wide. */
const density = 1.5

/** Draws the items on a picture of the app's own and gives the path of the result. */
export const drawPoster = async (ground: string, width: number, height: number, items: Items) => {
  const [image] = await Promise.all([loadImage(ground), loadAll(items)])
  const tempFilePath = await drawJpeg(width * density, height * density, 50, (pen) => {
    pen.scale(density, density)
    fill(pen, image, 0, 0, width, height)
    paintAll(pen, items)
  })
  return { tempFilePath }
}
