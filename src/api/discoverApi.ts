/*
 * Offers lists of communities, regions, dynamics, people and articles, taking the first two as the
 * same functions that communityApi and configApi hold.
 */
import type { Id } from '@contracts/common'
import type { DynamicInfo } from '@contracts/dynamic'
import type { NearbyUser } from '@contracts/user'
import type { PeopleFilter } from './filters'
import { list } from './calls'
import { communityApi } from './communityApi'
import { configApi } from './configApi'

/**
 * Search text for dynamics goes in `keywords`, not in the `keyword` field that Search declares.
 */
export const discoverApi = {
  getCommunityList: communityApi.getCommunityList,
  getRegionList: configApi.getRegionList,
  getDynamicList: list<DynamicInfo, PeopleFilter & { keywords?: string; siteId?: Id; communityId?: Id }>('/api/find/dynamic-list'),
  getUserList: list<NearbyUser, PeopleFilter>('/api/find/user-list'),
  getarticList: list<DynamicInfo, { type: string }>('/api/v2/index/article-list'),
}
