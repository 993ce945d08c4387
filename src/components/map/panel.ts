export interface PanelHeights {
  minHeight: number
  middleHeight: number
  maxHeight: number
}

/** The panel follows a finger slowly: a twentieth of its way down from where it touched, with every move. */
export const dragged = (height: number, way: number, { minHeight, maxHeight }: PanelHeights) =>
  Math.min(maxHeight, Math.max(minHeight, height - way / 20))

/** Where the panel comes to rest when the finger lets go. */
export const settled = (height: number, isUp: boolean, { minHeight, middleHeight, maxHeight }: PanelHeights) => {
  if (height < middleHeight) return isUp ? middleHeight : minHeight
  return isUp ? maxHeight : middleHeight
}
