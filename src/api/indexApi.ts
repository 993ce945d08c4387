/*
 * Gathers the calls for the index feeds, the searches and the community lists in one object. Few
 * are bound here; the rest are the same functions that partyApi, discoverApi, myApi, configApi and
 * communityApi hold, so a change of path or type there shows here too. Those members are read
 * while this module loads, so the modules they come from must be evaluated first.
 */
import type { Id } from '@contracts/common'
import type { CommunityBrief, CommunityRole, CommunityRow } from '@contracts/community'
import type { TalkRow } from '@contracts/message'
import type { FeedRow, PartyRow } from '@contracts/party'
import type { UserRow } from '@contracts/user'
import type { Search, WishFilter } from './filters'
import { get, list } from './calls'
import { communityApi } from './communityApi'
import { configApi } from './configApi'
import { discoverApi } from './discoverApi'
import { myApi } from './myApi'
import { partyApi } from './partyApi'

/**
 * Some borrowed functions change name: getParamList is configApi.getConfigParams, and
 * getComunityInfo is communityApi.getNameAvatarInfo. The uneven spellings are part of the
 * contract, since endpoints.test.ts compares these keys with endpoints.json.
 */
export const indexApi = {
  getbrowseList: get<(CommunityBrief & { role: CommunityRole })[]>('/api/community/list-browse'),
  getPartyList: partyApi.getPartyList,
  getHistoryList: list<FeedRow, { type: string }>('/api/v2/index/party-history-list'),
  getTalkList: list<TalkRow, WishFilter & { siteId?: Id }>('/api/v2/index/talk-list'),
  getIndexUserList: list<UserRow, { type: string }>('/api/v2/index/user-list'),
  getDynamicList: discoverApi.getDynamicList,
  /** Unlike the other searches it takes `keywords`. */
  getSearchDynamicList: discoverApi.getDynamicList,
  getarticList: discoverApi.getarticList,

  searchFriend: myApi.searchFriend,
  getRecommend: list<UserRow, Search>('/api/search/recommend-user-list'),
  getSearchCommunityList: list<CommunityRow, Search & { siteId?: Id }>('/api/search/community-list'),
  getSearchPartyList: list<PartyRow, Search>('/api/search/party-list'),
  getParamList: configApi.getConfigParams,
  getAdvertList: get<unknown>('/api/info/advert-list/normal'),

  getComunityList: communityApi.getCommunityList,
  joinComunity: communityApi.joinComunity,
  getMyComunityList: communityApi.getMyComunityList,
  getMyManageComunityList: communityApi.getMyManageComunityList,
  getMyJoinComunityList: communityApi.getMyJoinComunityList,
  getHotParty: communityApi.getHotParty,
  getNearComunityList: communityApi.getNearComunityList,
  getHotComunityList: communityApi.getHotComunityList,
  getLocalComunityList: communityApi.getLocalComunityList,
  getlatelyComunityList: communityApi.getlatelyComunityList,
  searComunity: communityApi.searComunity,
  getComunityInfo: communityApi.getNameAvatarInfo,
}
