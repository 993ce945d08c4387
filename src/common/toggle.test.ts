import { expect, it } from 'vitest'
import { oneByOne, turn, turnCounted } from './toggle'

it('never turns back what somebody else has turned already', async () => {
  let state = '0'
  const read = async () => state
  const flip = async () => void (state = state === '1' ? '0' : '1')
  for (const isWanted of [false, true, true, false, false]) {
    await turn(isWanted, read, flip)
    expect(state).toBe(isWanted ? '1' : '0')
  }
  // Somebody else turns it between the question and the call, which tells.
  const beaten = async () => {
    const before = state
    state = '1'
    return before
  }
  await turn(true, beaten, async () => (state = state === '1' ? '0' : '1'))
  expect(state).toBe('1')
  state = '0'
  await expect(turn(true, () => Promise.reject(new Error('lost')), flip)).rejects.toThrow('lost')
  expect(state).toBe('0')
})

it.each([
  ['a tap', true, [0, '0'], [1, 1], 1],
  ['a second one', false, ['1', '1'], [0, 0], 1],
  ['one whose former answer was lost', true, [1, 5], [1, 5], 0],
  ['a counter that is behind', false, [1, 0], [0, 0], 1],
])('counts %s as it stands now', async (_what, isWanted, held, then, flips) => {
  let count = 0
  expect(await turnCounted(isWanted, async () => held as [unknown, string], async () => void count++)).toEqual(then)
  expect(count).toBe(flips)
})

it('takes taps one after the other, also after one that failed', async () => {
  const seen: string[] = []
  const tap = oneByOne()
  const work = (name: string, isLost = false) => tap(async () => {
    seen.push(`${name} begins`)
    await Promise.resolve()
    if (isLost) throw { errMsg: 'lost' }
    seen.push(`${name} ends`)
  })
  await Promise.all([work('first', true), work('second'), work('third')])
  expect(seen).toEqual(['first begins', 'second begins', 'second ends', 'third begins', 'third ends'])
})
