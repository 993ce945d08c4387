/*
 * Checks, on a fake clock, that together gathers simultaneous ids into requests and that
 * remembered shares an answer until it expires.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { remembered, together } from './reading'

vi.mock('./session', () => ({ storedToken: () => 'token' }))
beforeEach(() => void vi.useFakeTimers())

it('asks once for what is wanted at the same time, and gives each their own', async () => {
  const read = vi.fn(async (ids: string[]) => ids.filter((id) => id !== '3').map((id) => ({ id })))
  const ask = together(read, ({ id }) => id, { most: 3 })
  // The second '1' takes no new place; '3' makes three ids, the most allowed, so '4' starts a
  // second request.
  const answers = Promise.all(['1', '2', '1', '3', '4'].map(ask))
  await vi.advanceTimersByTimeAsync(10)
  expect(await answers).toEqual([{ id: '1' }, { id: '2' }, { id: '1' }, undefined, { id: '4' }])
  expect(read.mock.calls).toEqual([[['1', '2', '3']], [['4']]])
})

it('remembers an answer for a while, and no failure', async () => {
  const read = vi.fn(async (key: string) => key)
  const ask = remembered(read, 1000)
  read.mockRejectedValueOnce('lost')
  await expect(ask('a')).rejects.toBe('lost')
  expect(await Promise.all([ask('a'), ask('a'), ask('b')])).toEqual(['a', 'a', 'b'])
  // One millisecond past the lifetime of 1000, so the next ask reads anew.
  vi.advanceTimersByTime(1001)
  await ask('a')
  expect(read.mock.calls.flat()).toEqual(['a', 'a', 'b', 'a'])
})
