import { writeFile } from 'node:fs/promises'
import QRCode from 'qrcode'

const width = 640
const height = 480

/** Writes the one-picture video that the browser takes for its camera: a QR code on paper, or an empty table. */
export const showToCamera = async (path: string, text?: string) => {
  const light = Buffer.alloc(width * height, 200)
  if (text) {
    const { size, data } = QRCode.create(text, { errorCorrectionLevel: 'M' }).modules
    const dot = Math.floor(360 / (size + 8))
    const left = Math.round((width - size * dot) / 2)
    const top = Math.round((height - size * dot) / 2)
    for (let y = 0; y < size * dot; y++) {
      for (let x = 0; x < size * dot; x++) {
        const isDark = data[Math.floor(y / dot) * size + Math.floor(x / dot)]
        if (isDark) light[(top + y) * width + left + x] = 30
      }
    }
  }
  const colour = Buffer.alloc((width * height) / 2, 128)
  const frame = Buffer.concat([Buffer.from('FRAME\n'), light, colour])
  await writeFile(path, Buffer.concat([Buffer.from(`YUV4MPEG2 W${width} H${height} F20:1 Ip A1:1 C420jpeg\n`), frame]))
}
