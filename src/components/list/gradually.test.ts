// @vitest-environment jsdom
import { createApp, h, reactive } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useGradually } from './gradually'

let frames: (() => void)[] = []
beforeEach(() => {
  frames = []
  // What `push` answers, the new length, serves as the frame's id: it is at least 1, so `frame
  // ||=` sees that one is pending.
  vi.stubGlobal('requestAnimationFrame', (run: () => void) => frames.push(run))
})
afterEach(() => void vi.unstubAllGlobals())
/**
 * The queue is emptied before its callbacks run, so a frame that one of them requests waits for
 * the next round.
 */
const draw = (times: number) => {
  for (let time = 0; time < times; time++) frames.splice(0).forEach((run) => run())
}

const show = (list: { rows: object[] }) => {
  let found!: ReturnType<typeof useGradually<object>>
  createApp({
    setup() {
      found = useGradually(() => list.rows)
      return () => h('div')
    },
  }).mount(document.createElement('div'))
  return () => [found.shown.value.length, found.missing.value]
}
const rows = (count: number) => Array.from({ length: count }, () => ({}))

it('shows the rows that have come one a frame, and keeps room for the others', () => {
  const list = reactive({ rows: rows(10) })
  const seen = show(list)
  expect(seen()).toEqual([2, 8])
  draw(3)
  expect(seen()).toEqual([5, 5])
  draw(10)
  list.rows.push(...rows(10))
  expect(seen()).toEqual([10, 10])
  draw(10)
  expect(seen()).toEqual([20, 0])

  list.rows = list.rows.filter((_, place) => place !== 3)
  expect(seen()).toEqual([19, 0])
  // Rows are known by identity: the last one drawn now stands at index 23, so 24 stay shown. The
  // ten fresh objects below match none, and the count falls back to 2.
  list.rows = [...rows(5), ...list.rows]
  expect(seen()).toEqual([24, 0])
  list.rows = rows(10)
  expect(seen()).toEqual([2, 8])
})
