import type { ById, Flag, Id, Money, State } from '@contracts/common'
import type { MyPartyInfo, PartyBadge, RecurringParty } from '@contracts/party'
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
  CollectType,
  DayMark,
  FavouriteRow,
  HostAuthInfo,
  OpenName,
  RealNameInfo,
  Relationship,
  ScheduleEntry,
  UserBrief,
  UserCounts,
  UserHomeInfo,
  UserInfo,
  UserRow,
} from '@contracts/user'
import type {
  AssetFlow,
  AssetType,
  PayoutAccount,
  PayOrder,
  TradeChannel,
  WalletInfo,
  WithdrawDetail,
  WithdrawOrder,
} from '@contracts/wallet'
import { get, getBy, list, post, postBare, type Unfixed } from './calls'

interface PayoutParam {
  accountNumber: string
  tradeChannel: TradeChannel
  verifyCode: string
  bankCode: string
  bankSubName: string
}

export const myApi = {
  setCollect: post<{ sourceId: Id; sourceType: CollectType }>('/api/user/collect/doCollect'),
  searchFriend: list<UserRow, { keyword: string }>('/api/search/user-list'),
  setFollow: post<ById>('/api/user/follow'),
  getRelationship: getBy<Relationship>('/api/user/check-relationship/'),
  getUserInfo: getBy<UserHomeInfo>('/api/home-page/user/'),
  getMyBaseInfo: get<UserInfo>('/api/user/base-info'),
  getUserInfoRemind: post<Unfixed, unknown>('/api/user/info-remind'),
  getUserCountInfo: get<UserCounts>('/api/user/count-info'),

  getMyPartyList: list<MyPartyInfo, { role: string; multiSession: Flag; state: State }>(
    '/api/user/party/list',
  ),
  setDeleteRecord: post<ById>('/api/session/delete'),
  getPartyBadgeRemind: get<PartyBadge>('/api/v2/user/party/badge-remind'),

  getUserAuthState: get<AuthState>('/api/user/auth/state'),
  getUserAuthInfo: get<RealNameInfo>('/api/user/auth/real-info'),
  getMasterAuthInfo: get<HostAuthInfo>('/api/user/auth/master-info'),
  /** Nothing when signed out. */
  getUserAccountInfo: get<AccountInfo | null>('/api/user/account-info'),
  getUserOpenList: get<{ openName: OpenName }[]>('/api/user/open/list'),
  getPaymentList: get<PayoutAccount[]>('/api/user/payment/list'),
  setPaymentDelete: post<ById>('/api/user/payment/delete'),
  setCreatePayment: post<PayoutParam>('/api/user/payment/create'),

  getFavList: list<FavouriteRow>('/api/user/collect/page'),
  setFavParty: post<ById>('/api/v2/party/collect'),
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
  setMyAssetWithDraw: post<{ amount: Money; paymentId: Id }, { orderId: Id }>('/api/asset/withdraw'),

  getMasterTicketProfit: get<HostTicketProfit>('/api/user/sell-ticket/profit'),
  getMasterTicketSessionList: list<SoldSessionInfo, { state: State }>('/api/user/sell-ticket/session-list'),
  getMasterTicketSeesionDetail: getBy<SoldSessionDetail>('/api/user/sell-ticket/session-info/'),
  getMasterTicketList: list<SoldTicketRow, { sessionId: Id; state: string }>('/api/user/sell-ticket/list'),
  getMasterTicketCheckList: list<TicketCheckRow, { sessionId: Id }>('/api/user/sell-ticket/check-list'),
  getMasterSettleList: list<SettleRecordRow>('/api/user/sell-ticket/settle-list'),
  getMasterUnSettleList: list<SettleRecordRow>('/api/user/sell-ticket/unsettle-list'),

  getMyFansList: list<UserRow, { userId?: Id }>('/api/home-page/user-fans'),
  getMyFollowList: list<UserRow, { userId?: Id }>('/api/home-page/user-follow'),
  getMutualFollowList: list<UserBrief>('/api/user/mutual-follow-list'),
}
