import { places } from './places'

/** A fixed value between 0 and 1 for a street or block, the same on every tile that it touches. */
const chance = (...numbers: number[]) => {
  let mixed = 2_166_136_261
  for (const number of numbers) mixed = Math.imul(mixed ^ (number | 0), 16_777_619)
  mixed ^= mixed >>> 15
  return (Math.imul(mixed, 2_246_822_519) >>> 0) / 2 ** 32
}

const SIZE = 256
const BLOCKS = 4
const BLOCK = SIZE / BLOCKS

const onMap = (longitude: number, latitude: number, z: number) => {
  const radians = (latitude * Math.PI) / 180
  return {
    x: ((longitude + 180) / 360) * 2 ** z,
    y: ((1 - Math.log(Math.tan(radians) + 1 / Math.cos(radians)) / Math.PI) / 2) * 2 ** z,
  }
}

/** A river winds through every few rows of tiles. */
const river = (z: number, x: number, y: number) => {
  const row = Math.floor(y / 3) * 3 + 1.4
  const at = (across: number) => (row + Math.sin((x + across) * 0.9 + z) * 0.7 - y) * SIZE
  if (at(0) < -SIZE && at(1) < -SIZE) return ''
  const points = Array.from({ length: 11 }, (_, step) =>
    `${((step - 1) * SIZE) / 8} ${at((step - 1) / 8).toFixed(1)}`)
  return `<path d="M${points.join('L')}" fill="none" stroke="#b9dbe8" stroke-width="34" stroke-linejoin="round"/>`
}

/** A plain drawn town: enough to see where one is and that the map moves. */
export const tile = (z: number, x: number, y: number) => {
  const parts: string[] = []
  const mainStreets: string[] = []
  for (let column = 0; column < BLOCKS; column++) {
    for (let row = 0; row < BLOCKS; row++) {
      const luck = chance(z, x * BLOCKS + column, y * BLOCKS + row)
      const fill = luck < 0.1 ? '#d3e8c8' : luck < 0.5 ? '#ece9e2' : ''
      if (fill) parts.push(`<rect x="${column * BLOCK + 6}" y="${row * BLOCK + 6}" width="52" height="52" rx="4" fill="${fill}"/>`)
    }
  }
  parts.push(river(z, x, y))
  for (let street = 0; street <= BLOCKS; street++) {
    for (const [across, number] of [[true, y * BLOCKS + street], [false, x * BLOCKS + street]] as const) {
      const luck = chance(z, number, Number(across))
      if (luck < 0.25) continue
      const place = street * BLOCK
      const path = across ? `M0 ${place}H${SIZE}` : `M${place} 0V${SIZE}`
      if (luck < 0.85) parts.push(`<path d="${path}" stroke="#ffffff" stroke-width="5"/>`)
      else {
        mainStreets.push(`<path d="${path}" stroke="#f0c987" stroke-width="12"/>`)
        mainStreets.push(`<path d="${path}" stroke="#fde6b3" stroke-width="9"/>`)
      }
    }
  }
  parts.push(...mainStreets)
  if (z >= 12) {
    for (const { name, longitude, latitude } of places) {
      const at = onMap(longitude, latitude, z)
      const [left, top] = [(at.x - x) * SIZE, (at.y - y) * SIZE]
      if (left < -120 || left > SIZE + 120 || top < -20 || top > SIZE + 20) continue
      parts.push(
        `<circle cx="${left}" cy="${top}" r="4" fill="#7a8794"/><text x="${left}" y="${top + 18}" text-anchor="middle" ` +
        `font-family="sans-serif" font-size="12" fill="#4c5661" stroke="#ffffff" stroke-width="3" paint-order="stroke">${name}</text>`)
    }
  }
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}"><rect width="256" height="256" fill="#f6f4ef"/>${parts.join('')}</svg>`
}
