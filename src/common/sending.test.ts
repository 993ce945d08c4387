// @vitest-environment jsdom
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useSending } from './sending'

vi.mock('@/runtime', async () => ({ useTimers: (await import('@/runtime/page')).useTimers }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('sends once, takes the open field first, and stays busy until the page has gone', async () => {
  const scope = effectScope()
  const { isSending, send, leave } = scope.run(useSending)!
  const field = document.body.appendChild(document.createElement('input'))
  let typed = ''
  field.addEventListener('blur', () => (typed = field.value))
  field.focus()
  field.value = '山野'
  const sent: string[] = []
  const close = vi.fn()
  const tap = () =>
    send(async () => {
      sent.push(typed)
      await leave(close)
    })
  void tap()
  void tap()
  await vi.advanceTimersByTimeAsync(600)
  void tap()
  expect([sent, close.mock.calls.length, isSending.value]).toEqual([['山野'], 1, true])
  await vi.advanceTimersByTimeAsync(1000)
  expect(isSending.value).toBe(false)
  await send(() => Promise.reject({ statusCode: 200, data: {} }))
  expect(isSending.value).toBe(false)
})
