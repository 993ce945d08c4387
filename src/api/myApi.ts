/*
 * Serves the user's own pages: profile, identity state, payout accounts, favourites, browsing
 * history, schedule, wallet, ticket sales and follows. Most calls are bound here to their paths,
 * while those that other areas already own are taken from dynamicApi, loginApi, partyApi and
 * partyDetailApi. These borrowed members are read as the module loads, so an import from one of
 * those modules back to this one could find its object not yet initialised.
 */
import type { ById, Id, Money, State } from '@contracts/common'
import type { RecurringParty } from '@contracts/party'
import type {
  HostTicketProfit,
  SettleRecordRow,
  SoldSessionDetail,
  SoldSessionInfo,
  SoldTicketRow,
  TicketCheckRow,
} from '@contracts/ticket'
import type {
  AccountInfo,
  AuthState,
  BrowseRow,
  DayMark,
  FavouriteRow,
  HostAuthInfo,
  OpenName,
  RealNameInfo,
  Relationship,
  ScheduleEntry,
  UserCounts,
  UserHomeInfo,
  UserRow,
} from '@contracts/user'
import type {
  Keyed,
  AssetFlow,
  AssetType,
  PayoutAccount,
  PayOrder,
  TradeChannel,
  WalletInfo,
  WithdrawDetail,
  WithdrawOrder,
} from '@contracts/wallet'
import { get, getBy, list, make, post, postBare, type Unfixed } from './calls'
import { dynamicApi } from './dynamicApi'
import { loginApi } from './loginApi'
import { partyApi } from './partyApi'
import { partyDetailApi } from './partyDetailApi'

/**
 * The body for setCreatePayment. All five fields are required whatever the channel, so a form must
 * supply the bank fields too.
 */
interface PayoutParam {
  /**
   * Text rather than a number, which would drop leading zeros and round long digit runs: "0012"
   * would become 12.
   */
  accountNumber: string
  tradeChannel: TradeChannel
  verifyCode: string
  bankCode: string
  bankSubName: string
}

/**
 * getUserInfo takes a user's id and reads that user's home page, whereas loginApi.getUserInfo,
 * which takes no id, appears here as getMyBaseInfo; mixing them up gives a different type.
 * setCollect needs the kind of source beside its id, while setFavParty is the party call from
 * partyDetailApi. setUserBrowseDelete takes an id, but setUserBrowseEmpty sends no body and
 * empties the history. getMyFansList and getMyFollowList accept an optional `userId`, which
 * getMutualFollowList does not. The state is a State for getMasterTicketSessionList but a plain
 * string for getMasterTicketList.
 */
export const myApi = {
  setCollect: dynamicApi.setCollect,
  searchFriend: list<UserRow, { keyword: string }>('/api/search/user-list'),
  setFollow: post<ById>('/api/user/follow'),
  /** What the viewer is to that user. */
  getRelationship: getBy<Relationship>('/api/user/check-relationship/'),
  getUserInfo: getBy<UserHomeInfo>('/api/home-page/user/'),
  setCover: post<{ cover: string }>('/api/user-update/cover'),
  getMyBaseInfo: loginApi.getUserInfo,
  getUserInfoRemind: post<Unfixed, unknown>('/api/user/info-remind'),
  getUserCountInfo: get<UserCounts>('/api/user/count-info'),

  getMyPartyList: partyApi.getMyPartyList,
  setDeleteRecord: partyApi.setDeleteRecord,
  getPartyBadgeRemind: partyApi.getPartyBadgeRemind,

  getUserAuthState: get<AuthState>('/api/user/auth/state'),
  getUserAuthInfo: get<RealNameInfo>('/api/user/auth/real-info'),
  getMasterAuthInfo: get<HostAuthInfo>('/api/user/auth/master-info'),
  /** Nothing when signed out. */
  getUserAccountInfo: get<AccountInfo | null>('/api/user/account-info'),
  getUserOpenList: get<{ openName: OpenName }[]>('/api/user/open/list'),
  getPaymentList: get<PayoutAccount[]>('/api/user/payment/list'),
  setPaymentDelete: post<ById>('/api/user/payment/delete'),
  setCreatePayment: make<PayoutParam>('/api/user/payment/create'),

  getFavList: list<FavouriteRow>('/api/user/collect/page'),
  setFavParty: partyDetailApi.collectParty,
  getUserBrowseList: list<BrowseRow>('/api/v2/user/party/browse'),
  setUserBrowseDelete: post<ById>('/api/v2/user/party/delete-browse'),
  setUserBrowseEmpty: postBare('/api/v2/user/party/empty-browse'),

  getScheduleCount: get<{ todayNum: number; planNum: number }>('/api/user/schedule/count'),
  getScheduleTodayList: list<ScheduleEntry>('/api/user/schedule/list-today'),
  getScheduleRoleCount: get<{ createNum: number; joinNum: number }>('/api/user/schedule/count-role'),
  getSchedulePlanList: list<ScheduleEntry, { day: string }>('/api/user/schedule/list'),
  getScheduleDayCount: getBy<DayMark[]>('/api/user/schedule/count-day/'),
  getMyPartyMultiList: list<RecurringParty, { type: 'start' | 'close' }>('/api/v2/user/party/multi-list'),

  getMyFlowList: list<AssetFlow, { assetType: AssetType }>('/api/asset/flow-list'),
  getThirdFlowList: list<AssetFlow, { assetType: AssetType }>('/api/asset/third-flow-list'),
  getMyWithDrawList: list<WithdrawOrder>('/api/asset/withdraw-list'),
  getMyWithDrawDetail: getBy<WithdrawDetail>('/api/asset/withdraw-detail/'),
  getMyWalletInfo: get<WalletInfo>('/api/asset/info'),
  setMyRecharge: post<{ amount: Money; tradeChannel: TradeChannel; paymentInfo: '' }, PayOrder>(
    '/api/asset/recharge',
  ),
  setMyAssetWithDraw: post<Keyed & { amount: Money; paymentId: Id }, { orderId: Id }>('/api/asset/withdraw'),

  getMasterTicketProfit: get<HostTicketProfit>('/api/user/sell-ticket/profit'),
  getMasterTicketSessionList: list<SoldSessionInfo, { state: State }>('/api/user/sell-ticket/session-list'),
  getMasterTicketSeesionDetail: getBy<SoldSessionDetail>('/api/user/sell-ticket/session-info/'),
  getMasterTicketList: list<SoldTicketRow, { sessionId: Id; state: string }>('/api/user/sell-ticket/list'),
  getMasterTicketCheckList: list<TicketCheckRow, { sessionId: Id }>('/api/user/sell-ticket/check-list'),
  getMasterSettleList: list<SettleRecordRow>('/api/user/sell-ticket/settle-list'),
  getMasterUnSettleList: list<SettleRecordRow>('/api/user/sell-ticket/unsettle-list'),

  getMyFansList: list<UserRow, { userId?: Id }>('/api/home-page/user-fans'),
  getMyFollowList: list<UserRow, { userId?: Id }>('/api/home-page/user-follow'),
  getMutualFollowList: list<UserRow>('/api/user/mutual-follow-list'),
}
