import { money, toNumberPercent } from '@/common/utils'

type Rate = number | string

/** A stored fraction as the percent that fields show; empty for none. */
export const percentOf = (rate: Rate | undefined) => (money(rate).gt(0) ? money(rate).times(100).toString() : '')

export const fractionOf = (percent: Rate): number | '' => (money(percent).gt(0) ? toNumberPercent(percent) : '')
