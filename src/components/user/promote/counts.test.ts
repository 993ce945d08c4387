import { expect, it } from 'vitest'
import { countFault, mostOf, totalOf } from './counts'

it.each([
  ['', 'missing'], ['0', 'missing'], ['.', 'missing'], ['3.5', '请填写整数'], ['2.0', '请填写整数'], ['3', ''],
])('a number of cards typed as "%s"', (typed, fault) => expect(countFault(typed, 'missing')).toBe(fault))

it.each([
  ['250.00', '100', 2], ['100', '100', 1], ['99.99', '100', 0], ['250', 0, 0], [undefined, '100', 0], ['0.3', '0.1', 3],
])('a balance of %s buys at %s each %s cards', (balance, price, count) => expect(mostOf(balance, price)).toBe(count))

it('totals are exact', () => {
  expect(totalOf('3', 29.9)).toBe('89.70')
  expect(totalOf('', '69')).toBe('0.00')
})
