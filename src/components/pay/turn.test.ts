/*
 * Drives takeTurn with fake timers to show that a turn is released only when its payment has ended
 * and 500 ms have passed.
 */
import { expect, it, vi } from 'vitest'
import { isPaying, takeTurn } from './turn'

it('lets no second payment begin before the first has ended, well or badly, and a moment has passed', async () => {
  vi.useFakeTimers()
  let end = () => {}
  const first = vi.fn(() => new Promise<void>((_, reject) => (end = () => reject(new Error('refused')))))
  const second = vi.fn(async () => {})

  const running = takeTurn(first)
  await vi.advanceTimersByTimeAsync(60_000)
  await takeTurn(second)
  expect([second.mock.calls.length, isPaying.value]).toEqual([0, true])
  end()
  await expect(running).rejects.toThrow('refused')

  const quick = takeTurn(second)
  // By now the payment has ended but its 500 ms haven't, so the next tap is dropped.
  await vi.advanceTimersByTimeAsync(400)
  await takeTurn(second)
  expect(second).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(200)
  await quick
  expect(isPaying.value).toBe(false)
})
