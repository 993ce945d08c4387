/*
 * Checks the conversions between stored fractions and the tenths on the wheel, and the cleaning of
 * address endings.
 */
import { expect, it } from 'vitest'
import { cleanSuffix, fractionOf, rebateLabel, tenthOf, tenths } from './choices'

it('shows and picks a rebate in tenths', () => {
  expect([0.85, 0.8, '1.00', 0, ''].map(rebateLabel)).toEqual(['8.5', '8', '10', '0', '0'])
  expect([0.85, 0, '', 1, 0.1].map((value) => tenths[tenthOf(value)])).toEqual(['8.5', '10.0', '10.0', '10.0', '1.0'])
  // 0.05 becomes `0.5` and 1.5 becomes `15.0`, both outside the list.
  expect([0.05, 1.5].map(tenthOf)).toEqual([-1, -1])
  expect(['8.5', '10.0', '1.0'].map(fractionOf)).toEqual(['0.85', '1.00', '0.10'])
})

it('drops what an address may not hold', () => {
  // Capitals are dropped, not lowered.
  expect(['My_Site-1', 'a.b', 'x'.repeat(20)].map(cleanSuffix)).toEqual(['y_ite1', 'ab', 'x'.repeat(15)])
})
