import { expect, it } from 'vitest'
import { dragged, settled } from './panel'

const heights = { minHeight: 220, middleHeight: 380, maxHeight: 700 }

it.each([
  [300, true, 380],
  [380, true, 700],
  [379, false, 220],
  [380, false, 380],
  [700, false, 380],
])('a panel let go at %i px, upwards: %s, rests at %i px', (height, isUp, expected) => {
  expect(settled(height, isUp, heights)).toBe(expected)
})

it('a panel never leaves its range while it is dragged', () => {
  expect(dragged(230, -100, heights)).toBe(235)
  expect(dragged(230, 400, heights)).toBe(220)
  expect(dragged(690, -400, heights)).toBe(700)
})
