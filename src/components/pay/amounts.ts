import { money, type Amount } from '@/common/utils'
import type { Money } from '@contracts/common'

/** Whether a text is an amount with no more than two decimals. */
export const isAmount = (typed: string) => /^\d+(\.\d{0,2})?$/.test(typed)

/** What Pelbo bring in yuan: what is less than a cent is left out, as the backend does. */
export const pelboWorth = (pelbo: Amount, rate: Amount) => {
  const perYuan = money(rate)
  return perYuan.gt(0) ? money(pelbo).div(perYuan).toFixed(2, 0) : '0.00'
}

/** What of a withdrawal is kept: a part of it, cut to the cent, and no less than the least fee. */
export const withdrawFee = (amount: Money, { rate, least }: { rate: string; least: string }) => {
  const part = money(amount).times(money(rate)).round(2, 0)
  return (part.lt(money(least)) ? money(least) : part).toFixed(2)
}

/** Why so much can't be withdrawn. */
export const withdrawFault = (amount: string, cashMoney: Money) => {
  if (!isAmount(amount)) return '请输入提现金额'
  if (money(amount).lt(10)) return '提现最小10.00元'
  if (money(amount).gt(money(cashMoney))) return '提现金额不能大于可用现金'
}
