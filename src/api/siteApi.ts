/*
 * Binds the endpoints of sites: the directory, a site's public lists, its notices, the communities
 * joining or invited, and the managers' tools for pinning, recommending and hiding. The body types
 * build on a common site id, to which most add the item concerned. Several requests are published
 * under more than one name, and these names share a single function. A few more are borrowed from
 * `communityApi`, which must therefore have been loaded before this object is built.
 */
import type { ById, Flag, Id, Named } from '@contracts/common'
import type { CommunitySummary, TopItem, TopWeight } from '@contracts/community'
import type { DynamicInfo } from '@contracts/dynamic'
import type { TalkRow, WishRow } from '@contracts/message'
import type { FeedRow, PartyRow } from '@contracts/party'
import type {
  CommunityCandidate,
  CurationState,
  Hidden,
  HiddenTime,
  SiteBrief,
  SiteCandidate,
  SiteCommunity,
  SiteCommunityRelation,
  SiteInfo,
  SiteJoinApplication,
  SiteNotice,
  SiteRow,
  SiteSummary,
} from '@contracts/site'
import type { NearbyUser, UserRow } from '@contracts/user'
import type { PeopleFilter, Search, WishFilter } from './filters'
import { get, getBy, list, make, post, type Unfixed } from './calls'
import { communityApi } from './communityApi'

/**
 * Base of the bodies that act within one site; on its own it also serves as the whole filter of
 * lists such as the hidden items.
 */
interface InSite {
  siteId: Id
}

/** An item of the site, with the community through which it came. */
type InCommunity = InSite & { communityId: Id }

/**
 * Body of the three state queries, for a dynamic, a party and a community. They answer with a
 * `CurationState`.
 */
interface Target extends InSite {
  /**
   * Which kind of item this id belongs to is told by the path alone, as the body has no type
   * field.
   */
  targetId: Id
  /** The item's author. */
  userId: Id
}

/**
 * Body for pinning an item. Unlike `Target` it names the kind of item, because one path serves
 * them all.
 */
interface Pin extends InCommunity {
  targetId: Id
  /**
   * A plain string, so the compiler does not catch a misspelt kind.
   */
  targetType: string
  /**
   * May be left out when pinning; `setManageTopWeight` sends weights for a whole list of records
   * in a separate request.
   */
  weight?: number
}

/**
 * Shared by the four directory lists, which differ only in their path. The category is required in
 * each of them, the viewer's own list included.
 */
type DirectoryFilter = Search & { categoryId: Id }
/**
 * Shared by the four lists of communities a site may invite. The region may be left out, even for
 * the list whose path ends in "city-list".
 */
type CandidateFilter = InSite & Search & { regionId?: Id }

/**
 * Declared ahead of `siteApi` because an object literal cannot refer to its own members while it
 * is being built, and this function goes in under two names. `communityIds` is one string for all
 * the invited communities, whereas cancelling takes a single `communityId`.
 */
const setInviteSite = post<InSite & { communityIds: string }>('/api/site/invite')
/**
 * Also published as `setPartyWishTop`, so a pinned wish takes the same body and has to give its
 * kind in `targetType`.
 */
const setManageTop = post<Pin, Flag>('/api/site-top/manage/top')
/**
 * Published both as `setDynamicHidden` and as `setCancelDynamic`. The body has no field for the
 * wanted state, so both names send exactly the same request, and the caller has to go by the
 * returned `Flag`.
 */
const setDynamicHidden = post<InSite & { communityId?: Id; dynamicId: Id }, Flag>('/api/site-dynamic/manage/hidden')
/**
 * The community is optional here and for dynamics and wishes, because the item has an id of its
 * own.
 */
const setPartyHidden = post<InSite & { communityId?: Id; partyId: Id }, Flag>('/api/site-party/manage/hidden')
/**
 * Here the community is itself the item to hide, so its id is required and there is no other one.
 */
const setCommunityHidden = post<InCommunity, Flag>('/api/site-community/manage/hidden')
/**
 * The wish is identified by `talkId`; the same function serves as `setCancelWish`.
 */
const setPartyWishHidden = post<InSite & { communityId?: Id; talkId: Id }, Flag>('/api/site-talk/manage/hidden')

/**
 * Hidden items take three steps: a `getHidden…` list shows them, the matching `setCancel…` sends
 * the hide request again, and `setTime…` sends a `timeType` for the hiding. Joining and quitting
 * go from the community's side, with one `communityId` and a string of `siteIds`; inviting goes
 * from the site's side, with one `siteId` and a string of `communityIds`. Swapping the two shapes
 * does not compile.
 */
export const siteApi = {
  getSiteForword: getBy<SiteSummary | null>('/api/site/info-forward/'),
  getTabList: list<Named>('/api/site/list-category'),
  getSetList: list<SiteRow, DirectoryFilter>('/api/home-page/site/list-for-category'),
  getNewList: list<SiteRow, DirectoryFilter>('/api/home-page/site/list-for-new'),
  getMyList: list<SiteRow, DirectoryFilter>('/api/home-page/site/list-for-me'),
  getRecommendList: list<SiteRow, DirectoryFilter>('/api/home-page/site/list-for-recommend'),
  /** Takes the number of the batch, from 1. */
  getListStation: getBy<SiteRow[]>('/api/home-page/site/list-station/'),
  getRandomStation: get<Id | null>('/api/home-page/site/random-station'),

  getSiteInfo: getBy<SiteInfo>('/api/home-page/site/info/'),
  getNoticeList: getBy<{ list: SiteNotice[] }>('/api/home-page/site/notice-list/'),
  getTopList: getBy<TopItem[]>('/api/home-page/site/top-list/'),
  setFollow: post<ById>('/api/site/follow'),
  getFollowList: list<SiteBrief>('/api/site/list-follow'),
  getDarenList: list<UserRow, InSite & { type: string }>('/api/home-page/site/daren-list'),
  getNearList: list<NearbyUser, InSite & PeopleFilter>('/api/home-page/site/near-list'),
  getTalkList: list<TalkRow, InSite & WishFilter>('/api/home-page/site/talk-list'),
  getDynamicList: list<DynamicInfo, InSite & { type: string }>('/api/home-page/site/dynamic-list'),
  getPartyList: list<FeedRow, InSite & { type: string }>('/api/home-page/site/party-list'),
  getPartyHistoryList: list<FeedRow, InSite & { type: string }>('/api/home-page/site/party-history-list'),
  getCommunityList: list<SiteCommunity, InSite & { type: string; regionId?: Id }>(
    '/api/home-page/site/community-list',
  ),

  getManageNoticeList: list<SiteNotice, InSite>('/api/site/notice/list'),
  setNoticeAdd: make<InSite & { content: string }>('/api/site/notice/create'),
  setNoticeHidden: post<ById, Flag>('/api/site/notice/hidden'),
  setNoticeDelete: post<ById>('/api/site/notice/delete'),
  setNoticeUpdate: post<ById & { content: string }>('/api/site/notice/update'),
  getNoticeDetail: getBy<SiteNotice>('/api/site/notice/detail/'),

  getJoinCheckList: list<SiteJoinApplication, InSite>('/api/site/check/list'),
  setJoinCheckOk: post<ById>('/api/site/check/ok'),
  setJoinCheckReject: post<ById>('/api/site/check/reject'),
  setRemoveSite: post<InCommunity>('/api/site/remove'),
  getManageJoinList: list<SiteCommunityRelation, InSite & Search & { type: string }>(
    '/api/site-community/manage/join-list',
  ),
  setInviteSite,
  setInviateSite: setInviteSite,
  setCancelInviteSite: post<InCommunity>('/api/site/invite-cancel'),
  getInviteList: list<SiteCandidate, Search & { communityId: Id }>('/api/site/invite-join-list'),
  getMeList: list<CommunityCandidate, CandidateFilter>('/api/community/site-invite-me-list'),
  getLatelyComunityList: list<CommunityCandidate, CandidateFilter>('/api/community/site-invite-lately-list'),
  getHotComunityList: list<CommunityCandidate, CandidateFilter>('/api/community/site-invite-hot-list'),
  getLocalComunityList: list<CommunityCandidate, CandidateFilter>('/api/community/site-invite-city-list'),
  getStationList: communityApi.getSiteList,
  setQuitStation: post<{ communityId: Id; siteIds: string }>('/api/community/quit-site'),
  setStationJoin: post<{ communityId: Id; siteIds: string }>('/api/community/join-site'),
  getIsStation: getBy<Flag>('/api/site-community/manage/exists-not-join-site/'),
  searchComunity: communityApi.searComunity,

  getManageTopList: getBy<TopItem[]>('/api/site-top/manage/list/'),
  setManageTop,
  setPartyWishTop: setManageTop,
  setManageTopWeight: post<InSite & { recordList: TopWeight[] }>('/api/site-top/manage/top-weight'),
  getDynamicState: post<Target, CurationState>('/api/site-dynamic/manage/state'),
  setDynamicRecommend: post<InCommunity & { dynamicId: Id }, Flag>('/api/site-dynamic/manage/recommend'),
  setDynamicHidden,
  /** Only reads, as does `setCommunityState`. */
  setPartyState: post<Target, CurationState>('/api/site-party/manage/state'),
  setPartyRecommend: post<InCommunity & { partyId: Id }, Flag>('/api/site-party/manage/recommend'),
  setPartyHidden,
  setCommunityState: post<Target, CurationState>('/api/site-community/manage/state'),
  setCommunityRecommend: post<InCommunity, Flag>('/api/site-community/manage/recommend'),
  setCommunityHidden,
  setPartyWishHidden,

  getHiddenParty: list<Hidden<FeedRow>, InSite>('/api/site-party/manage/hidden-list'),
  getHiddenCommunity: list<Hidden<CommunitySummary>, InSite>('/api/site-community/manage/hidden-list'),
  getHiddenDynamic: list<Hidden<DynamicInfo>, InSite>('/api/site-dynamic/manage/hidden-list'),
  getHiddenWish: list<Hidden<WishRow>, InSite>('/api/site-talk/manage/hidden-list'),
  setCancelParty: setPartyHidden,
  setCancelCommunity: setCommunityHidden,
  setCancelDynamic: setDynamicHidden,
  setCancelWish: setPartyWishHidden,
  setTimeParty: post<InSite & { partyId: Id; timeType: HiddenTime }>('/api/site-party/manage/hidden-time'),
  setTimeCommunity: post<InCommunity & { timeType: HiddenTime }>('/api/site-community/manage/hidden-time'),
  setTimeDynamic: post<InSite & { dynamicId: Id; timeType: HiddenTime }>(
    '/api/site-dynamic/manage/hidden-time',
  ),
  setTimeWish: post<InSite & { talkId: Id; timeType: HiddenTime }>('/api/site-talk/manage/hidden-time'),

  getSearchPartyList: list<PartyRow, InSite & Search>('/api/site-search/party-list'),
  getSearchCommunityList: list<SiteCommunity, InSite & Search>('/api/site-search/community-list'),
  getSearchFriendRecommend: list<UserRow, InSite & Search>('/api/site-search/recommend-user-list'),
  getSearchFriend: list<UserRow, InSite & Search>('/api/site-search/user-list'),
  getSearchRecommendFriend: post<Unfixed, unknown>('/api/home-page/site/search-recommend-list'),
  getSearchSiteList: post<Unfixed, unknown>('/api/home-page/site/list-station'),
}
