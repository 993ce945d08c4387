import { expect, it } from 'vitest'
import { forbidsSharing } from './sharing'

it('reads a community\'s flag as a number and as text; without one sharing is allowed', () => {
  expect([0, '0', 1, '1', undefined, ''].map((shareState) => forbidsSharing({ shareState })))
    .toEqual([true, true, false, false, false, false])
  expect([forbidsSharing(null), forbidsSharing(undefined)]).toEqual([false, false])
})
