/** Height in layout units of a dynamic's only picture; its own shape decides where no size was stored. */
export const singleHeight = (scaling: string | undefined) => {
  const [width, height] = (scaling ?? '').split(',').map(Number)
  if (!width || !height) return undefined
  return height > width ? 684 : (684 * height) / width
}

/** A frame of a video as a picture, cut by the object storage. */
export const snapshot = (url: string, seconds: number) =>
  `${url}?x-oss-process=video/snapshot,t_${Math.floor(seconds * 1000)},f_jpg,w_800,m_fast`
