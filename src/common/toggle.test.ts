import { expect, it } from 'vitest'
import { turn } from './toggle'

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
