import { expect, test } from 'vitest'
import { roomOf, sizing } from './sizes'

test.each([
  ['text', 0, 36, 3],
  ['text', 40, 52, 5],
  ['text', 55, 52, 5],
  ['text', 100, 40, 8],
  ['text', 127, 40, 8],
  ['text', 300, 36, 15],
  ['image', 40, 36, 3],
])('a %s of %i characters is written at %i in up to %i lines', (type, length, size, lines) => {
  expect(sizing(type, length)).toMatchObject({ size, lines })
})

test.each([
  ['1920,1080', 677, 484.6],
  ['720,1280', 313.8, 540],
  ['900,900', 500, 560],
  ['', 500, 560],
  [undefined, 500, 560],
])('a picture of %s gets its room', (scaling, width, height) => {
  const room = roomOf(scaling)
  expect([room.width, room.height].map((side) => Math.round(side * 10) / 10)).toEqual([width, height])
})
