import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const real = Date.parse('2027-03-13T11:00:00.600Z')

beforeEach(() => void vi.useFakeTimers({ now: real }))
afterEach(() => void vi.useRealTimers())

/** Sends a request that the backend answers halfway, by its right clock. */
const ask = ({ hearTime }: typeof import('./clock'), error: number, length: number) => {
  const asked = Date.now()
  vi.advanceTimersByTime(length / 2)
  const date = new Date(Date.now() - error).toUTCString()
  vi.advanceTimersByTime(length / 2)
  hearTime(date, asked)
}

test('the time is the backend\'s, as near as its answers tell', async () => {
  vi.resetModules()
  const clock = await import('./clock')
  const offBy = (error: number) => clock.now() - (Date.now() - error)
  expect(offBy(0)).toBe(0)
  clock.hearTime(null, Date.now())
  clock.hearTime('soon', Date.now())
  ask(clock, 0, 4000)
  expect(offBy(0)).toBe(0)

  // The person sets the phone's clock wrong, then right.
  for (const error of [-6000, 8 * 3_600_000, 0]) {
    vi.setSystemTime(real + error)
    for (const length of [300, 40, 40, 900]) {
      ask(clock, error, length)
      expect(Math.abs(offBy(error))).toBeLessThan(1000 + length)
      vi.advanceTimersByTime(370)
    }
    expect(Math.abs(offBy(error))).toBeLessThan(400)
  }
})
