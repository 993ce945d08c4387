interface Spot {
  longitude: number
  latitude: number
}

/** Around the part of the world whose maps are drawn askew, loose at sea: longitude and latitude in turn. */
const border = `
  121.6 38.3 124.2 39.6 124.7 40.2 126.4 40.9 128.3 41.4 129.9 42.8 130.7 42.2 131.5 43.5 131.3 44.8 133.2 44.8
  135.0 48.3 130.9 48.9 127.7 49.7 127.6 50.3 126.1 53.0 123.3 53.7 120.0 53.0 119.2 50.3 116.5 50.0 115.4 47.9
  118.5 47.8 118.5 46.9 113.6 45.0 111.8 45.1 111.8 43.8 109.4 42.4 105.0 41.6  96.4 42.8  95.4 44.3  90.9 45.3
   90.4 47.8  87.1 49.3  82.8 47.3  82.4 45.4  79.8 45.1  80.2 42.1  74.8 40.6  73.5 39.3  74.6 37.1  78.9 34.3
   78.6 31.3  80.6 29.9  86.0 27.8  88.7 28.0  88.9 27.2  89.9 28.1  92.0 27.6  96.1 29.1  98.6 27.5  97.4 23.8
   98.6 24.0  99.1 22.0 101.7 21.0 102.5 22.4 103.9 22.4 106.6 21.9 108.1 21.4 108.4 17.9 111.3 18.2 114.6 21.9
  119.9 25.2 123.3 30.3 122.0 33.5 123.2 37.0`
  .trim().split(/\s+/).map(Number)

/** A line to the north crosses the border an odd number of times. */
const isInChina = ({ longitude, latitude }: Spot) => {
  let isInside = false
  for (let corner = 0; corner < border.length; corner += 2) {
    const [x1, y1] = [border[corner]!, border[corner + 1]!]
    const [x2, y2] = [border[(corner + 2) % border.length]!, border[(corner + 3) % border.length]!]
    if (x1 > longitude === x2 > longitude) continue
    if (latitude < y1 + ((longitude - x1) / (x2 - x1)) * (y2 - y1)) isInside = !isInside
  }
  return isInside
}

const { PI, abs, cos, sin, sqrt } = Math

/** Waves of the given heights, each with the length that its divisor says. */
const waves = (at: number, ...parts: [height: number, divisor: number][]) =>
  (2 / 3) * parts.reduce((sum, [height, divisor]) => sum + height * sin((at / divisor) * PI), 0)

const radius = 6_378_245
const flattening = 0.006693421622965943

/**
 * Satellites tell positions in WGS-84. Chinese maps are drawn in GCJ-02, some hundred metres off, and so are
 * the positions of all places and people in the app.
 */
export const toMap = (spot: Spot): Spot => {
  if (!isInChina(spot)) return spot
  const x = spot.longitude - 105
  const y = spot.latitude - 35
  const common = 0.1 * x * y + waves(x, [20, 1 / 6], [20, 1 / 2])
  const east = 300 + x + 2 * y + 0.1 * x * x + 0.1 * sqrt(abs(x)) + common + waves(x, [20, 1], [40, 3], [150, 12], [300, 30])
  const north = -100 + 2 * x + 3 * y + 0.2 * y * y + 0.2 * sqrt(abs(x)) + common + waves(y, [20, 1], [40, 3], [160, 12], [320, 30])

  const angle = (spot.latitude * PI) / 180
  const bend = 1 - flattening * sin(angle) ** 2
  const metresEast = (radius / sqrt(bend)) * cos(angle) * (PI / 180)
  const metresNorth = ((radius * (1 - flattening)) / bend ** 1.5) * (PI / 180)
  // Six decimals are a hand's breadth, and as many as the map service takes.
  return {
    longitude: Number((spot.longitude + east / metresEast).toFixed(6)),
    latitude: Number((spot.latitude + north / metresNorth).toFixed(6)),
  }
}
