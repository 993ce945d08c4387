/** A picture's height for its width; 0 where its size isn't known. */
export const ratioOf = (picture?: { scaling?: string }) => {
  const [width, height] = (picture?.scaling ?? '').split(',').map(Number)
  return width && height && width > 0 && height > 0 ? height / width : 0
}

/** Height in layout units of a dynamic's only picture; its own shape decides where no size was stored. */
export const singleHeight = (scaling: string | undefined) => {
  const ratio = ratioOf({ scaling })
  return ratio ? 684 * Math.min(ratio, 1) : undefined
}

/** A frame of a video as a picture, cut by the object storage. */
export const snapshot = (url: string, seconds: number) =>
  `${url}?x-oss-process=video/snapshot,t_${Math.floor(seconds * 1000)},f_jpg,w_800,m_fast`
