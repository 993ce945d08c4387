import type { Part } from '@/platform/images'

export interface Size {
  width: number
  height: number
}

/** How a picture lies behind the box that cuts it: its scale, and how far its middle is from the box's. */
export interface Lie {
  scale: number
  x: number
  y: number
}

/** Between the whole picture in the box and a detail that fills it. */
const scaleIn = (picture: Size, box: Size, scale: number) => {
  const fits = [box.width / picture.width, box.height / picture.height]
  return Math.min(Math.max(scale, Math.min(...fits)), 5 * Math.max(...fits))
}

/** As large as it must be to fill the box. */
export const filling = (picture: Size, box: Size): Lie => ({
  scale: Math.max(box.width / picture.width, box.height / picture.height),
  x: 0,
  y: 0,
})

/** The nearest lie in which the picture fills the box, or where it is smaller, lies within it. */
export const settled = (picture: Size, box: Size, { scale: wanted, x, y }: Lie): Lie => {
  const scale = scaleIn(picture, box, wanted)
  const within = (offset: number, length: number, room: number) => {
    const most = Math.abs(length * scale - room) / 2
    return Math.min(Math.max(offset, -most), most)
  }
  return { scale, x: within(x, picture.width, box.width), y: within(y, picture.height, box.height) }
}

/** Enlarges around a point, given from the box's middle. */
export const zoomed = (picture: Size, box: Size, lie: Lie, factor: number, point: { x: number; y: number }): Lie => {
  const scale = scaleIn(picture, box, lie.scale * factor)
  const ratio = scale / lie.scale
  return settled(picture, box, { scale, x: point.x - (point.x - lie.x) * ratio, y: point.y - (point.y - lie.y) * ratio })
}

/** What the box shows, in the picture's own pixels. */
export const partIn = (picture: Size, box: Size, { scale, x, y }: Lie): Part => ({
  left: picture.width / 2 - (box.width / 2 + x) / scale,
  top: picture.height / 2 - (box.height / 2 + y) / scale,
  width: box.width / scale,
  height: box.height / scale,
})
