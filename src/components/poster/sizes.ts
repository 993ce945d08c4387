import { getReturnImageWidthHeight } from '@/common/utils'

/** Few words are written large. */
export const sizing = (type: string, length: number) => {
  if (type !== 'text' || !length) return { size: 36, lineHeight: 50, lines: 3 }
  if (length <= 55) return { size: 52, lineHeight: 70, lines: 5 }
  if (length <= 127) return { size: 40, lineHeight: 52, lines: 8 }
  return { size: 36, lineHeight: 50, lines: 15 }
}

/** The room that a picture of the given width and height takes. */
export const roomOf = (scaling = '') => {
  const [width = 0, height = 0] = scaling.split(',').map((side) => Number(side) || 0)
  const fit = (side: number) => getReturnImageWidthHeight(width, height, side) as { width: number; height: number }
  const fitted = fit(height > width ? 380 : 577)
  const { width: across, height: down } = fitted.height > 400 ? fit(400) : fitted
  return { width: across + 100, height: down + 160 }
}
