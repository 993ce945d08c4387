/*
 * Checks the recharge limits at their edges: 10 and 9999 themselves pass. The limit given as text
 * shows that amounts are compared as numbers, since "5" would sort after "20".
 */
import { expect, it } from 'vitest'
import { findFault } from './limits'

const usual = { least: 10, greatest: 9999 }

it.each([
  ['', usual, '请选择充值金额'],
  ['5', { ...usual, least: '20' }, '充值最小20元'],
  ['25', { ...usual, least: '20' }, undefined],
  [10, usual, undefined],
  ['9999', usual, undefined],
  ['10000', usual, '充值金额不可大于9999元'],
])('an amount of "%s" within %o', (amount, limits, fault) => {
  expect(findFault(amount, limits)).toBe(fault)
})
