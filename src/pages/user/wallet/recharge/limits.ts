/*
 * Offers preset amounts and words the reason why an amount is refused; undefined means that it may
 * be recharged.
 */
import { money } from '@/common/utils'
import type { Money } from '@contracts/common'

export const presets = [10, 30, 50, 100, 500, 1000]

export interface Limits {
  least: Money
  greatest: Money
}

/** Why an amount can't be recharged. */
export const findFault = (amount: Money, { least, greatest }: Limits) => {
  // Comes first so that an empty field asks for an amount instead of being measured against the
  // least.
  if (amount === '') return '请选择充值金额'
  if (money(amount).lt(money(least))) return `充值最小${least}元`
  if (money(amount).gt(money(greatest))) return `充值金额不可大于${greatest}元`
}
