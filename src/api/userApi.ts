/*
 * Binds the endpoints around a user: bought tickets, drafts, blocking and reporting, promotion
 * with its cards and balances, and the lists on a profile. Functions that other API modules
 * already define are passed on from there instead of being bound twice, so those modules have to
 * be loaded before this object is built. The promotion calls that may involve a payment declare a
 * `PayOrder` or null as their answer, and callers must handle both.
 */
import type { ById, Flag, Id, Money } from '@contracts/common'
import type { DynamicInfo } from '@contracts/dynamic'
import type { GroupChatRow, TalkRow } from '@contracts/message'
import type { FeedRow } from '@contracts/party'
import type { CheckAttempt, TicketCheckInfo, TicketInfo } from '@contracts/ticket'
import type {
  AvatarInfo,
  BlockState,
  Draft,
  DraftRow,
  DraftType,
  PhoneRealName,
  PromoteMasterInfo,
  PromoteUserInfo,
  SharedZorviCard,
  ZorviCardInfo,
} from '@contracts/user'
import type { Keyed, Payment, PayOrder } from '@contracts/wallet'
import type { WishFilter } from './filters'
import { get, getBy, list, make, post, postBare } from './calls'
import { communityApi } from './communityApi'
import { discoverApi } from './discoverApi'
import { loginApi } from './loginApi'
import { myApi } from './myApi'
import { settingApi } from './settingApi'

/**
 * What is sent to save a draft. It has no id, so the name is what later requests go by.
 */
interface DraftParam {
  /**
   * Deleting a draft and asking whether a title is taken both send just this name.
   */
  name: string
  /** JSON text of the form. */
  content: string
  /**
   * The literal type lets callers send nothing but 0.
   */
  sysCreate: 0
  /**
   * A saved draft must have a type, while the filter of `getDraftList` also accepts an empty one.
   */
  type: DraftType
}

const getTeamNameExists = post<{ name: string }, Flag>('/api/user/promote-team/name-exists')

/**
 * Tickets are checked from two sides with the same answer type: the seller's call names session
 * and ticket, the buyer's a single id. Cards are bought either with pelbo alone, which declares no
 * order in its answer, or through `setZorviCardBuy`, which takes payment details beside the pelbo
 * amount. Quantities may be numbers or strings, as from an input field, so convert them before
 * calculating: "2" + 1 gives "21". `setZorviActiveWithCard` accepts 0 in place of a card's id.
 */
export const userApi = {
  setBindPhone: loginApi.setOpenBindPhone,
  getGroupList: list<GroupChatRow, { userId: Id }>('/api/group-chat/list'),
  getUserInfo: myApi.getUserInfo,
  getUserBaseInfo: loginApi.getUserInfo,
  getUserDynamic: list<DynamicInfo, { userId: Id }>('/api/home-page/user-dynamic'),

  getUserTicketList: list<TicketInfo, { state: string }>('/api/user/buy-ticket/list'),
  getUserTicketDetail: getBy<TicketInfo>('/api/user/buy-ticket/detail/'),
  setUserTicketRefund: post<ById>('/api/user/buy-ticket/refund'),
  getMasterTicketCheck: post<{ sessionId: Id; ticketId: Id } & CheckAttempt, TicketCheckInfo>('/api/user/sell-ticket/check'),
  getUserTicketCheck: post<ById & CheckAttempt, TicketCheckInfo>('/api/user/buy-ticket/check'),

  getDistanceUserList: discoverApi.getUserList,
  /** One id, or several joined by ",". */
  getUserAvatarList: getBy<AvatarInfo[]>('/api/user/batch-avatar-info/'),

  getDraftList: list<DraftRow, { type: DraftType | '' }>('/api/user/drafts/list'),
  setDraftCreate: post<DraftParam>('/api/user/drafts/create'),
  setDraftDelete: post<{ name: string }>('/api/user/drafts/delete'),
  getDraftDetail: getBy<Draft>('/api/user/drafts/info/'),
  /** 0 when the name is free. */
  getDraftTitleExists: post<{ name: string }, Flag>('/api/user/drafts/name-exists'),

  setUserCreateReport: make<{ userId: Id }>('/api/user/complain'),
  setUserCreateBlack: post<ById>('/api/user/black/create'),
  getUserIsBlack: getBy<BlockState>('/api/user/black/check/'),
  setUserRemoveBlack: settingApi.setBlackRemove,

  getPromoteUserInfo: get<PromoteUserInfo>('/api/promote/user/info'),
  getPromoteMasterInfo: get<PromoteMasterInfo>('/api/promote/juzhu/info'),
  getPromoteCodeInfo: post<{ inviteCode: string }, { avatar: string; nickname: string }>(
    '/api/promote/user/click',
  ),
  getPromoteZorviCardInfo: getBy<SharedZorviCard>('/api/promote/zorvi-card/info/'),
  getZorviCardList: list<ZorviCardInfo>('/api/promote/zorvi-card/list'),
  setPelboCardBuy: post<Keyed & { pelboAmount: Money; quantity: number | string }>(
    '/api/promote/zorvi-card/buy-only-pelbo',
  ),
  setZorviCardBuy: post<Payment & { pelboAmount: Money; quantity: number | string }, PayOrder | null>(
    '/api/promote/zorvi-card/buy',
  ),
  setZorviCardUpdate: post<{ cardId: Id; price: Money }>('/api/promote/zorvi-card/update-price'),
  setZorviCardSplit: post<{ cardId: Id; splitQuantity: number | string }>('/api/promote/zorvi-card/split'),
  setZorviCardDelete: post<ById>('/api/promote/zorvi-card/delete'),
  setPelboActive: postBare('/api/promote/juzhu/active-only-pelbo'),
  setZorviActive: post<Payment & { pelboAmount: Money }, PayOrder | null>('/api/promote/juzhu/active'),
  setZorviActiveWithCard: post<Payment & { cardId: Id | 0 }, PayOrder | null>('/api/promote/juzhu/active-with-card'),
  setPelboToCash: post<Keyed & { pelbo: Money }>('/api/promote/user/pelbo-to-cash'),
  setCommiosionToCash: post<Keyed & { commission: Money }>('/api/promote/juzhu/commission-to-cash'),
  getPromoteLevelListA: list<{ userId: Id; commissionTotal: Money }, { assetType: 'pelbo' }>(
    '/api/promote/juzhu/list',
  ),

  getUserTalkList: list<TalkRow, WishFilter & { userId: Id }>('/api/home-page/user-talk'),
  getUserPartyList: list<FeedRow, { userId: Id; type?: string }>('/api/home-page/user-party'),
  joinComunity: communityApi.joinComunity,
  getBuymeal: communityApi.getBuymeal,

  setDraftName: post<{ content: string }, string>('/api/user/drafts/create-name'),
  getPhoneRealName: get<PhoneRealName>('/api/user/phone-real'),
  /** 1 when there is a team of that name. */
  getTeamNameExists,
  setTeamSave: getTeamNameExists,
}
