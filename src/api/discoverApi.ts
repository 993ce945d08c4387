import type { CommunityRow } from '@contracts/community'
import type { Region } from '@contracts/config'
import type { DynamicInfo } from '@contracts/dynamic'
import type { NearbyUser } from '@contracts/user'
import type { CommunityFilter, PeopleFilter } from './filters'
import { get, list } from './calls'

export const discoverApi = {
  getCommunityList: list<CommunityRow, CommunityFilter>('/api/find/community-list'),
  getRegionList: get<Region[]>('/api/configure/region-list'),
  getDynamicList: list<DynamicInfo, PeopleFilter>('/api/find/dynamic-list'),
  getUserList: list<NearbyUser, PeopleFilter>('/api/find/user-list'),
  getarticList: list<DynamicInfo, { type: string }>('/api/v2/index/article-list'),
}
