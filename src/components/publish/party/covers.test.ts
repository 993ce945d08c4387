import { expect, it } from 'vitest'
import { coverSize, lieOf, placeOf, toggledCover } from './covers'

it('hangs a picture behind its cover so that no edge stays empty', () => {
  const lie = (width: number, height: number, column = 375) => lieOf({ width, height }, column)
  expect(lie(100, 100).top).toBeCloseTo(0)
  expect(lie(100, 100).width).toBeCloseTo(862.5)
  expect(lie(900, 1600).top).toBe(-2 * 172)
  for (const [width, height] of [[1600, 900], [4000, 500], [900, 1600], [750, 1042], [500, 4000]] as const) {
    for (const column of [320, 375, 480]) {
      const { top, ...size } = lie(width, height, column)
      expect(size.width).toBeGreaterThanOrEqual(coverSize.width)
      expect(top + size.height).toBeGreaterThanOrEqual(coverSize.height - 1e-6)
      expect(size.height / size.width).toBeCloseTo(height / width)
    }
  }
})

it('numbers the chosen pictures; own ones keep their place and room', () => {
  const own = { url: 'own' }
  const [one, two, three] = ['1', '2', '3'].map((id) => ({ id, url: id })) as [{ id: string; url: string }, { id: string; url: string }, { id: string; url: string }]
  const full = [own, one, two]
  expect(toggledCover([own, one], two)).toEqual(full)
  expect(toggledCover(full, three)).toBeUndefined()
  expect(toggledCover(full, one)).toEqual([own, two])
  expect([placeOf(full, two), placeOf(full, three), placeOf(full, { url: 'other' })]).toEqual([3, 0, 0])
})
