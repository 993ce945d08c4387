import type { Id, Money, State, Time } from './common'

export interface WalletInfo {
  cashMoney: Money
  cashFreeze: Money
}

/** "wxpay-wap" pays inside WeChat's own browser. */
export type TradeChannel = 'alipay' | 'wxpay' | 'wxpay-wap'

/** What the payment service of the channel is handed. */
export interface PayOrder {
  payParam: string
  tradeChannel: TradeChannel
}

/** A community's order names no channel: the one that the payer chose holds. */
export type CommunityOrder = Pick<PayOrder, 'payParam'>

/** Names one wish to move money, which is done once. */
export interface Keyed {
  requestKey: string
}

/** Paid from the wallet the outside fields are empty; paid outside `cashAmount` is 0. */
export interface Payment extends Partial<Keyed> {
  cashAmount: Money
  tradeAmount?: Money
  tradeChannel?: TradeChannel | ''
  /** The page to which a payment in the browser returns. */
  returnUrl?: string
}

export type AssetType = 'cash' | 'pelbo' | 'commission' | ''

export interface AssetFlow {
  comment: string
  createTime: Time
  amount: Money
  moneyBalance: Money
  /** "withdraw-fail" marks a withdrawal that came back. */
  secondTradeType: string
  tradeChannel?: TradeChannel
}

export type RebateFlow = Omit<AssetFlow, 'moneyBalance'>

export interface WithdrawOrder {
  orderId: Id
  amount: Money
  tradeChannelDesc: string
  createTime: Time
  state: State
}

export interface WithdrawDetail extends Omit<WithdrawOrder, 'orderId'> {
  payeeName: string
  payeeAccount: string
  rejectReason: string
}

export interface PayoutAccount {
  paymentId: Id
  tradeChannel: TradeChannel
  tradeChannelDesc: string
  realName: string
  accountNumber: string
}
