import type { CoverImage } from '@contracts/config'

export const MOST_COVERS = 3

/** The shape of a cover on the phone's screen. */
const shape = { width: 375, height: 270 }
/** In pixels: as sharp as any page shows it. */
export const coverSize = { width: 2 * shape.width, height: 2 * shape.height }

export const isCut = ({ scaling }: CoverImage) => scaling === `${coverSize.width},${coverSize.height}`

/** Where a picture lies behind the cover that is cut from it, in the cover's pixels; `column` is the page's width. */
export const lieOf = (picture: { width: number; height: number }, column: number) => {
  const ratio = picture.height / picture.width
  const height = 270 * ratio
  const top = height > 375 ? Math.floor((height - 375) / 2) + 120 : 0
  // A wide picture is enlarged until it fills the cover.
  const width = Math.max(1.15 * column, shape.width, shape.height / ratio)
  return { top: -2 * top, width: 2 * width, height: 2 * width * ratio }
}

/** The place of a gallery's picture among the chosen ones, from 1; 0 when it isn't chosen. */
export const placeOf = (chosen: CoverImage[], { id }: CoverImage) =>
  chosen.findIndex((picture) => picture.id !== undefined && picture.id === id) + 1

/** The choice after a tap on a gallery's picture; nothing when it is full. */
export const toggledCover = (chosen: CoverImage[], picture: CoverImage) => {
  const place = placeOf(chosen, picture)
  if (place) return chosen.filter((_, index) => index !== place - 1)
  return chosen.length < MOST_COVERS ? [...chosen, picture] : undefined
}
