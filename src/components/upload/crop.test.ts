import { expect, test } from 'vitest'
import { filling, partIn, settled, zoomed } from './crop'

const box = { width: 300, height: 150 }
const wide = { width: 1200, height: 300 }

test('a picture first fills the box and cuts its own middle', () => {
  const lie = filling(wide, box)
  expect(partIn(wide, box, lie)).toEqual({ left: 300, top: 0, width: 600, height: 300 })
})

test('moved as far as it goes, its edge meets the box’s', () => {
  const lie = settled(wide, box, { ...filling(wide, box), x: 9999, y: 50 })
  expect(partIn(wide, box, lie)).toEqual({ left: 0, top: 0, width: 600, height: 300 })
})

test('the point under the fingers stays where it is', () => {
  const point = { x: 60, y: -30 }
  const before = filling(wide, box)
  const after = zoomed(wide, box, before, 2, point)
  const under = ({ scale, x, y }: typeof before) => [(point.x - x) / scale, (point.y - y) / scale]
  expect(after.scale).toBe(before.scale * 2)
  expect(under(after)).toEqual(under(before))
})

test('the whole picture fits in, with what lies beside it', () => {
  const lie = zoomed(wide, box, filling(wide, box), 0.01, { x: 100, y: 0 })
  expect(partIn(wide, box, lie)).toMatchObject({ left: 0, width: 1200, height: 600 })
})
