/*
 * Feeds the browser's fake camera from a video file with a single frame. `withCamera` starts the
 * browser with the path of that file, and the two show functions draw a grey picture and write it
 * there through `film`. The path holds the process id, so test processes running side by side do
 * not overwrite each other's picture. The file has to be written before a page opens the camera.
 */
import { writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import QRCode from 'qrcode'
import { findBrowser } from '../scripts/browser'

/** The one-picture video that the browser takes for its camera. */
const video = join(tmpdir(), `velmora-camera-${process.pid}.y4m`)

/** For `test.use`. */
export const withCamera = {
  permissions: ['geolocation', 'camera'],
  launchOptions: {
    executablePath: findBrowser({ withCamera: true }),
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${video}`],
  },
}

const film = (light: Buffer, width: number, height: number) => {
  // In 4:2:0 video the two colour planes have a quarter of the pixels each, so together half:
  // 153600 bytes for 640 by 480. The value 128 means no colour.
  const colour = Buffer.alloc((width * height) / 2, 128)
  const frame = Buffer.concat([Buffer.from('FRAME\n'), light, colour])
  return writeFile(video, Buffer.concat([Buffer.from(`YUV4MPEG2 W${width} H${height} F5:1 Ip A1:1 C420jpeg\n`), frame]))
}

/** A QR code on paper, or an empty table. */
export const showToCamera = (text?: string) => {
  const [width, height] = [640, 480]
  const light = Buffer.alloc(width * height, 200)
  if (text) {
    const { size, data } = QRCode.create(text, { errorCorrectionLevel: 'M' }).modules
    // Eight extra modules leave a blank margin of four on either side. A code of 25 modules gets
    // floor(360 / 33) = 10 pixels for each, so it is 250 wide and starts at 195 from the left and
    // 115 from the top. Whole pixels keep the modules equal in size.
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
  return film(light, width, height)
}

/** A picture as it is, or the lower part of a tall one, where posters have their code. */
export const showPictureToCamera = async (page: Page, picture: Buffer) => {
  const [width, height] = [1280, 720]
  const light = await page.evaluate(async ({ text, width, height }) => {
    const bytes = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))
    const image = await createImageBitmap(new Blob([bytes]))
    // A picture of 750 by 1600 shows its lowest 825 rows, scaled by 720 / 825 to fill the height.
    const seen = Math.min(image.height, image.width * 1.1)
    const scale = Math.min(height / seen, width / image.width)
    const context = new OffscreenCanvas(width, height).getContext('2d')!
    context.fillStyle = '#ccc'
    context.fillRect(0, 0, width, height)
    const [across, down] = [image.width * scale, seen * scale]
    context.drawImage(image, 0, image.height - seen, image.width, seen, (width - across) / 2, (height - down) / 2, across, down)
    const { data } = context.getImageData(0, 0, width, height)
    let found = ''
    for (let place = 0; place < data.length; place += 4) {
      // Weighs red, green and blue 3:6:1, close to how bright they look. The result is at most
      // 255, so one character carries one byte and decoding as Latin-1 gives the bytes back.
      found += String.fromCharCode((data[place]! * 3 + data[place + 1]! * 6 + data[place + 2]!) / 10)
    }
    return found
  }, { text: picture.toString('base64'), width, height })
  await film(Buffer.from(light, 'latin1'), width, height)
}
