/*
 * Checks that toMap shifts positions inside its border by the expected amount and hands back those
 * outside unchanged. The first table compares exact results; the second probes places on both
 * sides of the border.
 */
import { expect, test } from 'vitest'
import { toMap } from './coordinates'

test.each([
  ['Beijing', 116.404, 39.915, 116.410244, 39.916404],
  ['Shanghai', 121.5272106, 31.1774276, 121.531542, 31.175304],
  ['Shenzhen', 113.912316, 22.543847, 113.917176, 22.540796],
])('a position in %s is moved to where the map shows it', (_, longitude, latitude, mapLongitude, mapLatitude) => {
  const spot = toMap({ longitude, latitude })
  // With 5 digits the result may differ by less than 0.000005 degrees, around half a metre.
  expect(spot.longitude).toBeCloseTo(mapLongitude, 5)
  expect(spot.latitude).toBeCloseTo(mapLatitude, 5)
})

test.each([
  ['Hong Kong', 114.17, 22.3, true],
  ['Sanya', 109.51, 18.25, true],
  ['Kashgar', 75.99, 39.47, true],
  ['Dandong', 124.39, 40.13, true],
  ['Mohe', 122.54, 52.97, true],
  ['Seoul', 126.98, 37.57, false],
  ['Tokyo', 139.7, 35.7, false],
  ['Hanoi', 105.85, 21.03, false],
  ['Ulaanbaatar', 106.9, 47.9, false],
  ['Kathmandu', 85.32, 27.7, false],
  ['London', -0.13, 51.5, false],
])('positions in %s (%d, %d) are moved: %s', (_, longitude, latitude, isMoved) => {
  const spot = { longitude, latitude }
  // Strict comparison works because toMap returns an outside spot itself, without rounding it.
  expect(toMap(spot).longitude !== longitude).toBe(isMoved)
})
