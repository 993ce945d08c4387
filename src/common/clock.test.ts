// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const real = Date.parse('2027-03-13T11:00:00.600Z')

beforeEach(() => void vi.useFakeTimers({ now: real }))
afterEach(() => void vi.useRealTimers())

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

/** Asks the backend, which answers halfway by its right clock. */
const ask = async ({ hearTime }: typeof import('./clock'), error: number, length: number) => {
  const answer = async () => {
    await wait(length / 2)
    const date = new Date(Date.now() - error).toUTCString()
    await wait(length / 2)
    return new Response('', { headers: { date } })
  }
  const heard = hearTime(answer())
  await vi.advanceTimersByTimeAsync(length)
  await heard
}

test('the time is the backend\'s, as near as its answers tell', async () => {
  vi.resetModules()
  const clock = await import('./clock')
  const offBy = (error: number) => clock.now() - (Date.now() - error)
  expect(offBy(0)).toBe(0)
  await clock.hearTime(Promise.resolve(new Response()))
  await ask(clock, 0, 4000)
  expect(offBy(0)).toBe(0)

  // The person sets the phone's clock wrong, then right.
  for (const error of [-6000, 8 * 3_600_000, 0]) {
    vi.setSystemTime(real + error)
    for (const length of [300, 40, 40, 900]) {
      await ask(clock, error, length)
      expect(Math.abs(offBy(error))).toBeLessThan(1000 + length)
      vi.advanceTimersByTime(370)
    }
    expect(Math.abs(offBy(error))).toBeLessThan(400)
    // The next start knows it before anything has been answered.
    vi.resetModules()
    expect((await import('./clock')).now()).toBe(clock.now())
  }
})

test('an age is told anew while the app stays open', async () => {
  vi.resetModules()
  const { noteTime } = await import('./clock')
  const { formatDate } = await import('./utils/dates')
  const { computed } = await import('vue')
  const age = computed(() => formatDate(real))
  const seen = [age.value]
  for (const minutes of [4, 296]) {
    vi.setSystemTime(Date.now() + minutes * 60_000)
    noteTime()
    seen.push(age.value)
  }
  expect(seen).toEqual(['刚刚', '4分钟前', '5小时前'])
})
