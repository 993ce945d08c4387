/*
 * Checks the amount rules at their edges: which typed texts pass, where the limits lie, and which
 * way fractions of a cent go.
 */
import { expect, it } from 'vitest'
import { pelboWorth, withdrawFault, withdrawFee } from './amounts'

it('withdraws what is there, from 10 yuan on, and only what is an amount', () => {
  // 10.005 fails as text for its third decimal, before the minimum is looked at; 10 and 200
  // themselves pass.
  const faults = ['', '.', 'abc', '1e3', '10.005', '9.99', '200.01', '10', '200'].map((typed) => withdrawFault(typed, '200.00'))
  const missing = '请输入提现金额'
  expect(faults).toEqual([
    missing, missing, missing, missing, missing, '提现最小10.00元', '提现金额不能大于可用现金', undefined, undefined,
  ])
})

it('keeps the larger of the part and the least fee, cut to the cent', () => {
  const fee = (amount: string) => withdrawFee(amount, { rate: '0.006', least: '2' })
  // 999.99 × 0.006 is 5.99994, cut to 5.99; for 100 the part is 0.60, so the least fee of 2
  // applies.
  expect(['100', '1000', '999.99'].map(fee)).toEqual(['2.00', '6.00', '5.99'])
  expect(withdrawFee('100', { rate: '', least: '' })).toBe('0.00')
})

it('promises no more for Pelbo than they bring', () => {
  expect(['250', '0.05', '0.19', '', '0'].map((pelbo) => pelboWorth(pelbo, '10'))).toEqual(['25.00', '0.00', '0.01', '0.00', '0.00'])
  expect(pelboWorth('250', undefined)).toBe('0.00')
})
