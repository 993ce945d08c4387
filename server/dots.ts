import { MOST_DOTS } from '@contracts/pictures'

type Size = [width: number, height: number]

/** The frame's header lies behind whatever the camera tells of the photo. */
const jpeg = (head: Buffer): Size | undefined => {
  for (let place = 2; place + 9 <= head.length && head[place] === 0xff; ) {
    const kind = head[place + 1]!
    if (kind === 0xff) place += 1
    else if (kind >= 0xc0 && kind < 0xd0 && ![0xc4, 0xc8, 0xcc].includes(kind)) return [head.readUInt16BE(place + 7), head.readUInt16BE(place + 5)]
    else place += 2 + head.readUInt16BE(place + 2)
  }
  return undefined
}

const webp = (head: Buffer): Size => {
  const kind = head.toString('latin1', 12, 16)
  if (kind === 'VP8X') return [head.readUIntLE(24, 3) + 1, head.readUIntLE(27, 3) + 1]
  if (kind === 'VP8 ') return [head.readUInt16LE(26) & 0x3fff, head.readUInt16LE(28) & 0x3fff]
  const bits = head.readUInt32LE(21)
  return [(bits & 0x3fff) + 1, ((bits >> 14) & 0x3fff) + 1]
}

/** The largest of the pictures inside: a whole one may be laid of tiles. */
const heif = (head: Buffer): Size => {
  let largest: Size = [0, 0]
  for (let place = head.indexOf('\0\0\0\x14ispe', 0, 'latin1'); place >= 0; place = head.indexOf('\0\0\0\x14ispe', place + 8, 'latin1')) {
    const size: Size = [head.readUInt32BE(place + 12), head.readUInt32BE(place + 16)]
    if (size[0] * size[1] > largest[0] * largest[1]) largest = size
  }
  return largest
}

const formats: [begins: RegExp, read: (head: Buffer) => Size | undefined][] = [
  [/^\x89PNG/, (head) => [head.readUInt32BE(16), head.readUInt32BE(20)]],
  [/^\xff\xd8/, jpeg],
  [/^GIF8/, (head) => [head.readUInt16LE(6), head.readUInt16LE(8)]],
  [/^RIFF[^]{4}WEBP/, webp],
  [/^BM/, (head) => [head.readInt32LE(18), Math.abs(head.readInt32LE(22))]],
  [/^[^]{4}ftyp(hei|mif|msf|avi[fs])/, heif],
]

/** How much of a file is enough for it. */
export const HEAD = 1024 ** 2

/** Whether a file that begins so is a picture with more dots than anybody could show. Its name says nothing. */
export const hasTooManyDots = (head: Buffer) => {
  const begin = head.toString('latin1', 0, 16)
  try {
    const [width, height] = formats.find(([begins]) => begins.test(begin))?.[1](head) ?? [0, 0]
    return width * height > MOST_DOTS
  } catch {
    // It ends within its header, and shows nothing.
    return false
  }
}
