/*
 * Gathers what a community needs to find and join sites, mostly by passing on functions of
 * `siteApi`.
 */
import type { Id } from '@contracts/common'
import type { CurationState, SiteCandidate } from '@contracts/site'
import type { Search } from './filters'
import { list, post } from './calls'
import { siteApi } from './siteApi'

/**
 * `setInviateSite` is not its namesake in `siteApi`: this one sends one community and several
 * sites, that one a site and several communities.
 */
export const siteJoinApi = {
  getSearchList: list<SiteCandidate, Search & { communityId: Id }>('/api/site/community-join-list'),
  setStationJoin: siteApi.setStationJoin,
  getIsStation: siteApi.getIsStation,
  getInviateStation: siteApi.getInviteList,
  getTalkSite: post<{ siteId: Id; targetId: Id; userId: Id }, CurationState>('/api/site-talk/manage/state'),
  setInviateSite: post<{ communityId: Id; siteIds: string }>('/api/community/invite-join-site'),
}
