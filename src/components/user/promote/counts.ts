import { money } from '@/common/utils'
import type { Money } from '@contracts/common'

/** What keeps a typed number of cards from being taken; `missing` asks for one. */
export const countFault = (typed: string, missing: string) => {
  if (!money(typed).gt(0)) return missing
  return typed.includes('.') ? '请填写整数' : ''
}

/** What so many cards cost. */
export const totalOf = (typed: string, price: Money) => money(typed).times(money(price)).toFixed(2)

/** How many cards a balance buys. */
export const mostOf = (balance: Money | undefined, price: Money) => {
  const each = money(price)
  return each.gt(0) ? Math.max(0, Math.floor(money(balance).div(each).toNumber())) : 0
}
