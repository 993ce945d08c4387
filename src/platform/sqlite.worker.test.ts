/*
 * Loads the worker into the test's own thread and drives it through `onmessage`, with the channel,
 * the clock and the lock replaced. The lock is never granted, so a request can end only by the
 * wait running out.
 */
import { afterEach, expect, test, vi } from 'vitest'

const { windows } = vi.hoisted(() => ({
  windows: { onmessage: null as null | ((event: { data: string }) => void), postMessage: vi.fn() },
}))
vi.mock('./channel', () => ({ openChannel: () => windows }))
vi.mock('@sqlite.org/sqlite-wasm', () => ({ default: () => Promise.resolve({}) }))

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('one waits for a window that works with the files, not for one that has been stopped', async () => {
  vi.useFakeTimers()
  const answers = vi.fn()
  vi.stubGlobal('postMessage', answers)
  vi.stubGlobal('reportError', vi.fn())
  vi.stubGlobal('navigator', { locks: {
    request: (_: string, { signal }: { signal: AbortSignal }) =>
      new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason as Error))),
  } })
  // Modules are strict: the worker's bare assignment to `onmessage` would throw if no such global
  // existed.
  vi.stubGlobal('onmessage', undefined)
  await import('./sqlite.worker')
  const ask = globalThis.onmessage as unknown as (event: { data: object }) => void
  ask({ data: { id: 1, path: 'a', statements: [] } })

  windows.postMessage.mockImplementation(() => windows.onmessage!({ data: 'working' }))
  // Four times the patience of 5000 ms, yet each reply sets the silence back to 0.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(answers).not.toHaveBeenCalled()

  // Whoever waits as well has nothing to say.
  windows.postMessage.mockReset()
  windows.onmessage!({ data: '' })
  expect(windows.postMessage).not.toHaveBeenCalled()
  // Unanswered, the silence grows by 100 with each ask and reaches 5000 after some five seconds;
  // the aborted wait then becomes an error answer.
  await vi.advanceTimersByTimeAsync(6000)
  expect(answers).toHaveBeenCalledWith(expect.objectContaining({ id: 1, error: expect.any(String) as string }))
})
