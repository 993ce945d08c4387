/*
 * Checks `massMessage` and `phonesOf` with sending and the lookup of names replaced, so that
 * nothing leaves the test and the recorded calls show who was written to and under which message
 * id.
 */
import { expect, it, vi } from 'vitest'
import { sendTo } from '@/common/outgoing'
import { massMessage, phonesOf } from './message'

vi.mock('@/common/outgoing', () => ({ sendTo: vi.fn() }))
vi.mock('@/common/names', () => ({ readPerson: async (name: string) => ({ name, avatar: '' }) }))

it('writes again only to those whom it has not reached, as the same message', async () => {
  const sent = vi.mocked(sendTo)
  const calls = () => sent.mock.calls.map(([to, { messageUId }]) => [to.id, messageUId])
  sent.mockImplementation(async ({ id }) => {
    // A rejection without a reason counts as a failure but isn't reported as a fault.
    if (id === 'b') throw undefined
    return true
  })
  const deliver = massMessage(['a', 'b', 'c', 'a'])
  expect(await deliver('hi')).toBe('failed')
  const first = calls()
  expect(first.map(([id]) => id)).toEqual(['a', 'b', 'c'])
  sent.mockReset().mockResolvedValue(false)
  expect(await deliver('hi')).toBe('waiting')
  // Only `b` is tried again, under the id of the first try. `false` from `sendTo` means not out
  // yet, hence `waiting`.
  expect(calls()).toEqual([first[1]])
})

it('hands over all of them before the first is out, so that closing the app keeps none back', async () => {
  // This promise never settles: if each message waited for the one before, the count would stop at
  // 1.
  const sent = vi.mocked(sendTo).mockReset().mockReturnValue(new Promise(() => {}))
  void massMessage(Array.from({ length: 900 }, (_, place) => String(place)))('hi')
  await vi.waitFor(() => expect(sent).toHaveBeenCalledTimes(900))
})

it('takes a number that two people gave once', () => {
  // `c` gave an empty number and `gone` has no entry, so both drop out; the order follows the
  // chosen people, not the map.
  const phones = new Map([['a', '1'], ['b', '1'], ['c', ''], ['d', '2']])
  expect(phonesOf(['d', 'a', 'b', 'c', 'gone'], phones)).toEqual(['2', '1'])
})
