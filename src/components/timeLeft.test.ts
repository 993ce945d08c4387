// @vitest-environment jsdom
import { defineComponent } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { hearTime } from '@/common/clock'
import { useCountdown } from './login/countdown'
import { mounted } from './mounted'

// `void` drops the return value, so the hook hands nothing back to vitest.
afterEach(() => void vi.useRealTimers())

it('counts the seconds that have passed, also while the phone slept', async () => {
  vi.useFakeTimers()
  let countdown!: ReturnType<typeof useCountdown>
  // The countdown is set up inside a component that renders nothing.
  await mounted(defineComponent(() => {
    countdown = useCountdown()
    return () => null
  }))
  const { count, run } = countdown
  const after = (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000)
    return count.value
  }
  // Moves the clock without firing timers, as sleep does.
  const sleep = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000)
  expect(count.value).toBe(0)
  run()
  // Lets pending microtasks, such as Vue's watchers, run before time moves.
  await Promise.resolve()
  expect([after(0.5), after(1), after(9)]).toEqual([59, 58, 49])
  sleep(30)
  // 10.5 seconds counted, 30 slept and 1 more leave 18.5 of 60, shown as 18.
  expect(after(1)).toBe(18)
  sleep(3600)
  expect(after(1)).toBe(0)
  run()
  await Promise.resolve()
  // An answer tells that this phone's clock is late.
  await hearTime(Promise.resolve(new Response('', { headers: { date: new Date(Date.now() + 60_000).toUTCString() } })))
  // Correcting the clock by a minute must not use up the countdown: after 1.5 seconds it still
  // shows 58.
  expect([after(1.5), after(57), after(1)]).toEqual([58, 1, 0])
})
