import { getCashToPelbo, money, type Amount } from '@/common/utils'
import { table } from '@/runtime/table'
import type { Money } from '@contracts/common'
import type { CommunityInfo, FeeDuration, FeePackage } from '@contracts/community'
import { pelboWorth } from './amounts'

/** What of a community's record a renewal is about. */
export type Membership = Partial<Pick<CommunityInfo, 'feeDuration' | 'price' | 'feeRebate' | 'expireTime'>>

export const durationNames = table<string>({
  week: '周费',
  month: '月费',
  quarter: '季费',
  year: '年费',
  forever: '永久',
})

/** Durations that a community doesn't offer come with a price of 0. */
export const offeredPackages = (packages: FeePackage[]) => packages.filter(({ price }) => money(price).gt(0))

export const rebatedPrice = (price: Amount, rebate: Amount) =>
  money(price).times(money(rebate).gt(0) ? money(rebate) : 1).toFixed(2)

/** What a community payment is for: its price and duration always belong together. */
export interface Fee {
  price: Money
  feeDuration: FeeDuration
}

export const packageFee = (packages: FeePackage[], picked?: FeeDuration): Fee | undefined => {
  const offered = offeredPackages(packages)
  return offered.find(({ feeDuration }) => feeDuration === picked) ?? offered[0]
}

export const renewalFee = ({ price, feeRebate, feeDuration = 'month' }: Membership): Fee => ({
  price: rebatedPrice(price, feeRebate),
  feeDuration,
})

export const amountDue = (amount: Money, quantity: Money): Money =>
  money(quantity).eq(0) ? amount : money(amount).times(money(quantity)).toFixed(2)

export interface Quote {
  due: Money
  /** The Pelbo that could be spent, and what they are worth in yuan. */
  pelbo: string
  worth: string
  /** What remains to be paid in cash. */
  rest: Money
}

export const quote = (due: Money, { pelboMoney, rate, usesPelbo }: {
  pelboMoney: Amount
  /** Pelbo per yuan. */
  rate: Amount
  usesPelbo: boolean
}): Quote => {
  const isEnough = money(pelboWorth(pelboMoney, rate)).gte(money(due))
  const spent = isEnough ? getCashToPelbo(due, rate) : money(pelboMoney).toFixed(2)
  const worth = pelboWorth(spent, rate)
  // Nothing is spent for nothing, as while the rate is unknown.
  const pelbo = money(worth).gt(0) ? spent : '0.00'
  if (!usesPelbo) return { due, pelbo, worth, rest: due }
  const rest = money(due).minus(money(worth))
  return { due, pelbo, worth, rest: rest.gt(0) ? rest.toFixed(2) : '0.00' }
}
