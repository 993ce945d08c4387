/*
 * Pins down the sums behind a payment with worked numbers: how much Pelbo cover and what is left,
 * the amount for a quantity, and which community fee applies at which rebate.
 */
import { describe, expect, it } from 'vitest'
import type { FeePackage } from '@contracts/community'
import { amountDue, packageFee, quote, renewalFee } from './rules'

describe('what is to be paid', () => {
  // At 10 Pelbo per yuan, 99.00 takes 990 of the 1200. 99.95 Pelbo are worth 9.995, cut to 9.99,
  // so a cent of the 10 is still to be paid.
  it.each<[string, number | string, number | string, boolean, object]>([
    ['more Pelbo than needed', '99.00', '1200', true, { pelbo: '990.00', worth: '99.00', rest: '0.00' }],
    ['exactly enough', '33.33', '333.30', true, { pelbo: '333.30', worth: '33.33', rest: '0.00' }],
    ['a part of it', '100.00', '333.30', true, { pelbo: '333.30', worth: '33.33', rest: '66.67' }],
    ['the deduction unticked', 99, '333.30', false, { pelbo: '333.30', worth: '33.33', rest: 99 }],
    ['not quite enough', 10, '99.95', true, { pelbo: '99.95', worth: '9.99', rest: '0.01' }],
    ['no Pelbo', '0.30', 0, true, { pelbo: '0.00', worth: '0.00', rest: '0.30' }],
  ])('with %s', (_, due, pelboMoney, usesPelbo, expected) => {
    expect(quote(due, { pelboMoney, rate: '10', usesPelbo })).toEqual({ due, ...expected })
  })

  it('spends no Pelbo while their rate is unknown', () => {
    expect(quote('99.00', { pelboMoney: '500', rate: '', usesPelbo: true })).toMatchObject({ pelbo: '0.00', rest: '99.00' })
  })

  // A quantity of 0 counts as one instead of making the amount nothing.
  it.each([
    [99, '1', '99.00'],
    ['0.1', 3, '0.30'],
    ['19.99', '100', '1999.00'],
    ['19.90', 0, '19.90'],
    ['19.90', '', '19.90'],
  ])('is %s times "%s"', (amount, quantity, due) => {
    expect(amountDue(amount, quantity)).toBe(due)
  })
})

describe('a community fee', () => {
  const packages: FeePackage[] = [
    { feeDuration: 'week', price: '0.00' },
    { feeDuration: 'month', price: '19.90' },
    { feeDuration: 'year', price: '168.00' },
  ]

  it('is that of the first package on offer until another one is picked', () => {
    expect(packageFee(packages)).toMatchObject({ feeDuration: 'month', price: '19.90' })
    expect(packageFee(packages, 'year')).toMatchObject({ feeDuration: 'year', price: '168.00' })
    // The week costs 0.00 and is passed over: picking it falls back to the month, just as picking
    // nothing does.
    expect(packageFee(packages, 'week')).toMatchObject({ feeDuration: 'month', price: '19.90' })
    expect(packageFee([])).toBeUndefined()
  })

  // 19.90 × 0.85 is 16.915 and is rounded up to 16.92, not cut; a rebate of 0 leaves the full
  // price.
  it.each([
    ['0.85', '16.92'],
    [0.7, '13.93'],
    [1, '19.90'],
    [0, '19.90'],
    ['', '19.90'],
  ])('is renewed at a rebate of "%s" for %s', (feeRebate, price) => {
    expect(renewalFee({ feeDuration: 'quarter', price: '19.90', feeRebate })).toEqual({ feeDuration: 'quarter', price })
  })
})
