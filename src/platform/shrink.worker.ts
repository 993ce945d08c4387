export interface Copy {
  file: Blob
  width: number
  height: number
  /** From 0 to 1. */
  quality: number
}

const write = async ({ file, width, height, quality }: Copy) => {
  const picture = await createImageBitmap(file)
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.drawImage(picture, 0, 0, width, height)
  return canvas.convertToBlob({ type: 'image/jpeg', quality })
}

/** Answers with nothing where the browser can't draw beside the page. */
onmessage = async ({ data }: MessageEvent<Copy>) => postMessage(await write(data).catch(() => undefined))
