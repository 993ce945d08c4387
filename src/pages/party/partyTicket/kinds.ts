import { isOn, money } from '@/common/utils'
import type { Money } from '@contracts/common'
import type { TicketType } from '@contracts/party'

/** One ticket at the kind's price, or the first of two at its group price. */
export type Sale = 'normal' | 'group'

export const isSoldOut = ({ quantity, useQuantity }: TicketType) =>
  Number(quantity) > 0 && Number(useQuantity) >= Number(quantity)

export const offered = (kinds: TicketType[], sale: Sale) =>
  sale === 'group' ? kinds.filter(({ groupDiscount }) => isOn(groupDiscount)) : kinds

export const firstAvailable = (kinds: TicketType[]) => kinds.find((kind) => !isSoldOut(kind))

export const hasMemberPrice = ({ communityMemberDiscount, communityMemberPrice }: TicketType) =>
  isOn(communityMemberDiscount) && !money(communityMemberPrice).eq(0)

export const priceText = (price: Money) => (money(price).gt(0) ? `￥${price}` : '免费')

/** "3/10", or "3/-" without a limit. */
export const soldText = ({ useQuantity = 0, quantity }: TicketType) => `${useQuantity}/${Number(quantity) || '-'}`
