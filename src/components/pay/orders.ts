import { communityApi } from '@/api/communityApi'
import { userApi } from '@/api/userApi'
import { env } from '@/common/config'
import type { Id, Money } from '@contracts/common'
import type { FeeDuration } from '@contracts/community'
import type { FormDraft, SignUpForm } from '@contracts/form'
import type { CommunityOrder, Payment, PayOrder, TradeChannel } from '@contracts/wallet'
import type { Quote } from './rules'

/** What the sheet sells: three things of a community, the Zorvi membership, cards to pass on, a card received. */
export type Mode = 'join' | 'buy' | 'reNew' | 'activate' | 'cards' | 'card'

export const isOfCommunity = (mode: Mode) => ['join', 'buy', 'reNew'].includes(mode)

/** A payment as it stood on the screen when the person agreed to it. */
export interface Order extends Quote {
  mode: Mode
  usesPelbo: boolean
  quantity: Money
  cardId: Id | 0
  communityId: Id
  feeDuration: FeeDuration
  form: SignUpForm
  /** Whether the community asks for the form. */
  needsForm: boolean
}

export const doneTexts: Record<Mode, string> = {
  join: '加入成功',
  buy: '购买成功',
  reNew: '续费成功',
  activate: '激活成功',
  cards: '购买成功',
  card: '激活成功',
}

/** The answers go as JSON text, which some screens have made already. */
export const formOf = ({ formItem = [], ...form }: Omit<FormDraft, 'formItem'> & {
  formItem?: SignUpForm['formItem'] | FormDraft['formItem']
}): SignUpForm => ({ ...form, formItem: typeof formItem === 'string' ? formItem : JSON.stringify(formItem) })

/** Where a payment made in a browser returns to. */
const returnPages: Record<Mode, string> = {
  join: '/pages/discover/index',
  buy: '/pages/discover/index',
  reNew: '/pages/discover/index',
  activate: '/pages/my/setting/authMaster/index',
  cards: '/pages/user/promote/index',
  card: '/pages/discover/index',
}

const requests: Record<Mode, (order: Order, payment: Payment) => Promise<CommunityOrder | PayOrder | null>> = {
  join: ({ communityId, feeDuration, form, needsForm }, payment) =>
    communityApi.joinComunity({
      communityId,
      feeDuration,
      returnUrl: '',
      ...payment,
      ...((needsForm || payment.tradeChannel) && { form }),
    }),
  buy: ({ communityId, feeDuration }, payment) =>
    communityApi.getBuymeal({ communityId, feeDuration, returnUrl: '', ...payment }),
  // From the wallet the backend renews the duration that runs.
  reNew: ({ communityId, feeDuration }, payment) =>
    communityApi.setRenew({ communityId, returnUrl: '', ...payment, ...(payment.tradeChannel && { feeDuration }) }),
  activate: ({ usesPelbo, pelbo }, payment) =>
    userApi.setZorviActive({ pelboAmount: usesPelbo ? pelbo : 0, ...payment }),
  cards: ({ usesPelbo, pelbo, quantity }, payment) =>
    userApi.setZorviCardBuy({ pelboAmount: usesPelbo ? pelbo : payment.tradeChannel ? '0.00' : 0, quantity, ...payment }),
  card: ({ cardId }, payment) => userApi.setZorviActiveWithCard({ cardId, ...payment }),
}

/** Pays from the wallet, or with a channel answers what its payment service is handed. */
export const sendOrder = async (
  order: Order, { tradeChannel, requestKey }: { tradeChannel?: TradeChannel; requestKey?: string },
): Promise<PayOrder | undefined> => {
  const { mode, rest } = order
  const payment: Payment = tradeChannel
    ? { cashAmount: '0', tradeAmount: String(rest), tradeChannel, returnUrl: env.webRoot + returnPages[mode] }
    : { cashAmount: rest, tradeAmount: '', tradeChannel: '', requestKey }
  const prepared = await requests[mode](order, payment)
  if (!prepared || !tradeChannel) return undefined
  return 'tradeChannel' in prepared && !isOfCommunity(mode) ? prepared : { ...prepared, tradeChannel }
}
