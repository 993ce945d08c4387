import type { Flag, Id } from '@contracts/common'
import type { CurationState, SiteCandidate } from '@contracts/site'
import type { Search } from './filters'
import { getBy, list, post } from './calls'

export const siteJoinApi = {
  getSearchList: list<SiteCandidate, Search & { communityId: Id }>('/api/site/community-join-list'),
  setStationJoin: post<{ communityId: Id; siteIds: string }>('/api/community/join-site'),
  getIsStation: getBy<Flag>('/api/site-community/manage/exists-not-join-site/'),
  getInviateStation: list<SiteCandidate, Search & { communityId: Id }>('/api/site/invite-join-list'),
  getTalkSite: post<{ siteId: Id; targetId: Id; userId: Id }, CurationState>('/api/site-talk/manage/state'),
  setInviateSite: post<{ communityId: Id; siteIds: string }>('/api/community/invite-join-site'),
}
