import type { Id } from '@contracts/common'
import type {
  CommunityBrief,
  CommunityChip,
  CommunityRole,
  CommunityRow,
  FoundCommunity,
  MyCommunity,
} from '@contracts/community'
import type { ConfigParams } from '@contracts/config'
import type { DynamicInfo } from '@contracts/dynamic'
import type { SignUpForm } from '@contracts/form'
import type { TalkRow } from '@contracts/message'
import type { FeedRow, PartyRow } from '@contracts/party'
import type { UserRow } from '@contracts/user'
import type { CommunityFilter, PeopleFilter, Search, WishFilter } from './filters'
import { get, getBy, list, post } from './calls'

export const indexApi = {
  getbrowseList: get<(CommunityBrief & { role: CommunityRole })[]>('/api/community/list-browse'),
  getPartyList: list<FeedRow, { type: string }>('/api/v2/index/party-list'),
  getHistoryList: list<FeedRow, { type: string }>('/api/v2/index/party-history-list'),
  getTalkList: list<TalkRow, WishFilter & { siteId?: Id }>('/api/v2/index/talk-list'),
  getIndexUserList: list<UserRow, { type: string }>('/api/v2/index/user-list'),
  getDynamicList: list<DynamicInfo, PeopleFilter>('/api/find/dynamic-list'),
  /** Unlike the other searches it takes `keywords`. */
  getSearchDynamicList: list<DynamicInfo, { keywords: string; siteId?: Id; communityId?: Id }>(
    '/api/find/dynamic-list',
  ),
  getarticList: list<DynamicInfo, { type: string }>('/api/v2/index/article-list'),

  searchFriend: list<UserRow, Search>('/api/search/user-list'),
  getRecommend: list<UserRow, Search>('/api/search/recommend-user-list'),
  getSearchCommunityList: list<CommunityRow, Search & { siteId?: Id }>('/api/search/community-list'),
  getSearchPartyList: list<PartyRow, Search>('/api/search/party-list'),
  getParamList: get<ConfigParams>('/api/configure/param-list'),
  getAdvertList: get<unknown>('/api/info/advert-list/normal'),

  getComunityList: list<CommunityRow, CommunityFilter>('/api/find/community-list'),
  joinComunity: post<{ communityId: Id; form?: SignUpForm }>('/api/community/join'),
  getMyComunityList: list<MyCommunity>('/api/user/community/list'),
  getMyManageComunityList: list<MyCommunity>('/api/user/community/manage-list'),
  getMyJoinComunityList: list<MyCommunity>('/api/user/community/join-list'),
  getHotParty: getBy<PartyRow[]>('/api/community/top-party-list/'),
  getNearComunityList: list<CommunityRow, CommunityFilter>('/api/community/select-list'),
  getHotComunityList: list<CommunityRow, CommunityFilter>('/api/community/hot-list'),
  getLocalComunityList: list<CommunityRow, CommunityFilter>('/api/community/city-list'),
  getlatelyComunityList: list<CommunityRow, CommunityFilter>('/api/community/lately-list'),
  searComunity: list<FoundCommunity, Search>('/api/community/search-list'),
  getComunityInfo: getBy<CommunityChip>('/api/community/name-avatar/'),
}
