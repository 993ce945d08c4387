import type { ById, Flag, Id, Named, NamedGroup, PageQuery, PageResult, Weighted } from '@contracts/common'
import type {
  CommunityCheckRecord,
  CommunityChip,
  CommunityInfo,
  CommunityInviteInfo,
  CommunityMember,
  CommunityPermissions,
  CommunityProfile,
  CommunityRight,
  CommunityRole,
  CommunityRow,
  CommunityStatistics,
  CommunitySummary,
  FeeDuration,
  FeePackage,
  FoundCommunity,
  HandoverCandidate,
  JoinInfo,
  ManageState,
  MemberCard,
  MyCommunity,
  RoleTitle,
  ShowWindow,
  ShowWindowLink,
  TopItem,
  TopLink,
  TopLinkInfo,
  TopType,
  TopWeight,
} from '@contracts/community'
import type { DynamicInfo } from '@contracts/dynamic'
import type { FormItem, SignUpForm, SubmittedForm } from '@contracts/form'
import type { WishRow } from '@contracts/message'
import type { FeedRow, PartyRow } from '@contracts/party'
import type { SiteRow } from '@contracts/site'
import type { UserBrief, UserRow } from '@contracts/user'
import type { CommunityOrder, Payment } from '@contracts/wallet'
import type { CommunityFilter, Search, WishFilter } from './filters'
import { get, getBy, getByTwo, list, make, post, type Unfixed } from './calls'
import { partyDetailApi } from './partyDetailApi'

interface InCommunity {
  communityId: Id
}

type Member = InCommunity & { targetUserId: Id }
type MemberOrder = InCommunity & { memberList: (Weighted & { userId: Id })[] }
type MemberPage = PageResult<CommunityMember> & { addParams: { memberFormNum: number } }
type MemberQuery = PageQuery & InCommunity & Search & { type?: string; role?: CommunityRole }
type Purchase = InCommunity & Payment & { feeDuration: FeeDuration }

/** Shown, and opened, as a member. */
type FoundMember = UserRow & InCommunity

interface Target extends InCommunity {
  targetId: Id
  /** The item's author. */
  userId: Id
}

const getHotParty = getBy<PartyRow[]>('/api/community/top-party-list/')
const getBuymeal = post<Purchase, CommunityOrder | null>('/api/community/buy')
const quitComunity = post<ById>('/api/community/member/quit')
const getCommunityAdminList = getBy<UserBrief[]>('/api/home-page/community/admin-list/')
const getManageQuanZhu = getBy<CommunityMember>('/api/community/member/quanzhu/')
const setDynamicNotice = post<InCommunity & { dynamicId: Id }, Flag>('/api/community-dynamic/manage/notice')

export const communityApi = {
  // Records, directory and publish targets
  getCategoryList: list<Named>('/api/community/list-category'),
  /** 1 when the viewer is a member. */
  getCommunityAuth: getBy<Flag>('/api/community/member/check/'),
  getTags: get<{ notCheckCommunity: number }>('/api/user/badge-remind'),
  getHomeList: list<CommunityRow, { userId: Id }>('/api/home-page/user/community'),
  setCommunityUser: post<InCommunity & { privacy: MyCommunity['privacy'] }>('/api/user/community/privacy'),
  /** Takes the user's id, "/" and the community's id. */
  getAvatar: partyDetailApi.getAvatar,
  setComplain: make<ById>('/api/community/complain'),
  getCommunityList: list<CommunityRow, CommunityFilter>('/api/find/community-list'),
  getCommunityInfo: getBy<CommunityInfo>('/api/home-page/community/info/'),
  getCommunityForwardInfo: getBy<CommunitySummary | null>('/api/community/info-forward/'),
  /** Nothing when the viewer can't publish there. */
  getDraftId: getBy<Pick<CommunityInfo, 'communityId' | 'shareState'> | null>('/api/community/info-drafts/'),
  searComunity: list<FoundCommunity, Search>('/api/community/search-list'),
  getNameAvatarInfo: getBy<CommunityChip>('/api/community/name-avatar/'),
  getMyComunityList: list<MyCommunity>('/api/user/community/list'),
  getMyManageComunityList: list<MyCommunity>('/api/user/community/manage-list'),
  getMyJoinComunityList: list<MyCommunity>('/api/user/community/join-list'),
  getHotParty,
  getMeList: list<CommunityRow, CommunityFilter>('/api/community/me-list'),
  getNearComunityList: list<CommunityRow, CommunityFilter>('/api/community/select-list'),
  getHotComunityList: list<CommunityRow, CommunityFilter>('/api/community/hot-list'),
  getLocalComunityList: list<CommunityRow, CommunityFilter>('/api/community/city-list'),
  getlatelyComunityList: list<CommunityRow, CommunityFilter>('/api/community/lately-list'),
  setCommunityRegister: post<ById>('/api/community/select'),
  getSiteList: list<SiteRow, InCommunity>('/api/home-page/community/site-list'),
  getCountInfo: getBy<CommunityStatistics>('/api/community/count-info/'),

  // Permissions, profile, tags and join rules
  getShareAuth: getBy<CommunityRight>('/api/community/forward-auth/'),
  /** 0 closed to the viewer, 2 joined less than a day ago, else allowed. */
  getPublishAuth: getBy<number | string>('/api/community/publish-auth/'),
  getCommentAuth: getBy<CommunityRight>('/api/community/comment-auth/'),
  getCommunityUpdateInfo: getBy<CommunityProfile>('/api/community/data-info/'),
  setCommunityUpdate: post<InCommunity & CommunityProfile>('/api/community/data-update'),
  getAuthInfo: getBy<CommunityPermissions>('/api/community/auth-info/'),
  /** The backend knows this path with its two slashes only. */
  setAuthInfoUpdate: post<CommunityPermissions>('/api//community/auth-update'),
  getCommunityTagsList: get<NamedGroup<{ name: string; type: string }>[]>('/api/community/tag/list'),
  getCommunityTagsCustomList: get<Named[]>('/api/community/tag/custom-list'),
  setCommunityTagsCustomCreate: make<{ name: string }>('/api/community/tag/custom-create'),
  setCommunityTagsCustomDelete: post<ById>('/api/community/tag/custom-delete'),
  getJoinInfo: getBy<JoinInfo>('/api/community/join-info/'),
  /** `formItem` goes as JSON text. */
  setJoinUpdate: post<InCommunity & Omit<JoinInfo, 'formItem'> & { formItem: string }>(
    '/api/community/join-update',
  ),
  getCommunityPrice: getBy<FeePackage[]>('/api/community/community-fee/'),
  getFormItem: getBy<FormItem[]>('/api/community/form-item/'),

  // Joining, paying, leaving and gifted memberships
  joinComunity: post<InCommunity & Partial<Purchase> & { form?: SignUpForm }, CommunityOrder | null>(
    '/api/community/join',
  ),
  getBuymeal,
  setBuyCommunity: getBuymeal,
  setRenew: post<InCommunity & Payment & { feeDuration?: FeeDuration }, CommunityOrder | null>(
    '/api/community/renew',
  ),
  quitComunity,
  setQuitComunity: quitComunity,
  setDismissCommunity: post<ById>('/api/community/dismiss'),
  getCommunityNum: getBy<{ memberNum: number }>('/api/community/info-join/'),
  getAdminLists: list<UserBrief, InCommunity & Search>('/api/community/member/quanzhu-admin-list'),
  /** User ids joined by ",". */
  setMuchCocern: post<{ ids: string }>('/api/user/batch-follow'),
  getRecorId: make<Member & { feeDuration: FeeDuration }, { recordId: Id }>('/api/community/invite'),
  getInviate: getBy<CommunityInviteInfo>('/api/community/invite-info/'),
  /** 0 when the viewer may not gift memberships. */
  getNaples: getBy<Flag>('/api/community/invite-auth/'),
  setInviteJoin: post<ById & { form?: Partial<SignUpForm> }>('/api/community/invite-join'),

  // Members, roles and titles
  getCommunityAdminList,
  getAdminList: getCommunityAdminList,
  getQuanZhu: getBy<UserBrief>('/api/home-page/community/quanzhu/'),
  getSpecialList: getBy<UserBrief[]>('/api/home-page/community/special-list/'),
  getMemberList: list<UserBrief, InCommunity>('/api/home-page/community/member-list'),
  getManageQuanZhu,
  getCommunityQuanzhu: getManageQuanZhu,
  getManageAdminList: post<MemberQuery, MemberPage>('/api/community/member/admin-list'),
  getManageSpecialList: post<MemberQuery, MemberPage>('/api/community/member/special-list'),
  getManageMemberList: post<MemberQuery, MemberPage>('/api/community/member/member-list'),
  getAdminSpecialMemberList: list<HandoverCandidate, InCommunity & Search>(
    '/api/community/member/admin-special-member-list',
  ),
  getForbiddenList: list<CommunityMember, InCommunity & Search>('/api/community/member/forbidden-list'),
  getQuitList: list<CommunityMember, InCommunity & Search>('/api/community/member/quit-list'),
  getExpireList: list<CommunityMember, InCommunity & Search>('/api/community/member/expire-list'),
  getMemberFormList: post<Unfixed, unknown>('/api/community/member/member-form-list'),
  /** Answers the address of a spreadsheet. */
  getMemberFormExport: post<InCommunity & { role: CommunityRole }, string>(
    '/api/community/member/member-form-export',
  ),
  /** Takes the user's id, then the community's. */
  getMemberFormInfo: getByTwo<SubmittedForm>('/api/community/member/member-form-info/'),
  setChangeToQuanzhu: post<Member>('/api/community/member/change-to-quanzhu'),
  setAdminToMember: post<Member>('/api/community/member/admin-to-member'),
  setMemberToAdmin: post<Member>('/api/community/member/member-to-admin'),
  setMemberToSpecial: post<Member>('/api/community/member/member-to-special'),
  setSpecialToMember: post<Member>('/api/community/member/special-to-member'),
  setAdminSort: post<MemberOrder>('/api/community/member/admin-sort'),
  setSpecialSort: post<MemberOrder>('/api/community/member/special-sort'),
  /** Mutes or unmutes, and answers what holds now. */
  setForbiddenUser: post<Member, Flag>('/api/community/member/forbidden'),
  setRemoveUser: post<Member>('/api/community/member/remove'),
  /** The titles of the guests, the owner and the deputies, in this order. */
  getCommunityRole: getBy<{ title: string }[]>('/api/community/community-role/'),
  /** Takes the community's id, then the role. */
  getCommunityTitle: getByTwo<RoleTitle[]>('/api/community/title/community-title/'),
  setTitleUpdate: post<InCommunity & Pick<RoleTitle, 'id' | 'type'> & { role: CommunityRole }>(
    '/api/community/title-update',
  ),
  setTitleCustomCreate: make<InCommunity & { name: string; role: CommunityRole }>(
    '/api/community/title/custom-create',
  ),
  setTitleCustomUpdate: post<Unfixed, unknown>('/api/community/title/custom-update'),
  setTitleCustomDelete: post<ById>('/api/community/title/custom-delete'),

  // Content, curation, pinned items and notices. The manager's calls toggle and answer what holds now; those for a state only read
  getPartyList: list<FeedRow, InCommunity & { type: string }>('/api/home-page/community/party-list'),
  getPartyHistoryList: list<FeedRow, InCommunity & { type: string }>(
    '/api/home-page/community/party-history-list',
  ),
  getDynamicList: list<DynamicInfo, InCommunity & { type: string; createTimeLe?: string }>(
    '/api/home-page/community/dynamic-list',
  ),
  getPartyWishList: list<WishRow, InCommunity & WishFilter & { sort?: string }>('/api/home-page/community/talk-list'),
  setPartyState: post<Target, ManageState>('/api/community-party/manage/state'),
  setPartyTop: post<InCommunity & { partyId: Id }, Flag>('/api/community-party/manage/top'),
  setPartySort: post<InCommunity & { recordList: (Weighted & { partyId: Id })[] }>('/api/community-party/manage/top-sort'),
  setPartyRecommend: post<InCommunity & { partyId: Id }, Flag>('/api/community-party/manage/recommend'),
  setPartyHidden: post<InCommunity & { partyId: Id }, Flag>('/api/community-party/manage/hidden'),
  getTalkState: post<Target, ManageState>('/api/community-talk/manage/state'),
  setTalkHidden: post<InCommunity & { talkId: Id }, Flag>('/api/community-talk/manage/hidden'),
  getDynamicState: post<Target, ManageState>('/api/community-dynamic/manage/state'),
  setDynamicNotice,
  setNoticeCancel: setDynamicNotice,
  setNotice: post<InCommunity & { dynamicId: Id }, Flag>('/api/community-dynamic/manage/notice-display'),
  setDynamicRecommend: post<InCommunity & { dynamicId: Id }, Flag>('/api/community-dynamic/manage/recommend'),
  setDynamicHidden: post<InCommunity & { dynamicId: Id }, Flag>('/api/community-dynamic/manage/hidden'),
  getHiddenParty: list<FeedRow, InCommunity>('/api/community-party/manage/hidden-list'),
  getHiddenDynamic: list<DynamicInfo, InCommunity>('/api/community-dynamic/manage/hidden-list'),
  getHiddenWish: list<WishRow, InCommunity>('/api/community-talk/manage/hidden-list'),
  getCommunityNoticeList: getBy<{ list: DynamicInfo[] }>('/api/home-page/community/notice-list/'),
  getNoticeDetailList: list<DynamicInfo & { displayState: Flag }, InCommunity>(
    '/api/community-dynamic/manage/notice-list',
  ),
  getTopPartyList: getHotParty,
  getTopList: getBy<TopItem[]>('/api/community/top-list/'),
  getManageTopList: getBy<TopItem[]>('/api/community-top/manage/list/'),
  setTop: post<InCommunity & { targetId: Id; targetType: TopType }, Flag>('/api/community-top/manage/top'),
  setWeight: post<InCommunity & { recordList: TopWeight[] }>('/api/community-top/manage/top-weight'),
  setLinklTop: make<InCommunity & TopLink>('/api/community-top/manage/link-top'),
  getLinkInfo: getBy<TopLinkInfo | null>('/api/community-top/manage/link-info/'),
  /** An outside service: it must not see the session's headers. */
  getPlatformLinkInfo: (address: string) => fetch(address, { method: 'POST' }),

  // Review, search, member cards and showcase
  getAuditList: list<CommunityCheckRecord, InCommunity>('/api/community/check/list-new'),
  setMemberPass: post<ById>('/api/community/check/ok'),
  setMemberover: post<ById>('/api/community/check/reject'),
  getSearchPartyList: list<PartyRow, InCommunity & Search>('/api/community-search/party-list'),
  getSearchFriendRecommend: list<FoundMember, InCommunity & Search>('/api/community-search/recommend-user-list'),
  getSearchFriend: list<FoundMember, InCommunity & Search>('/api/community-search/user-list'),
  setCardCreate: post<InCommunity & MemberCard>('/api/community/member-card/create'),
  setCardOpen: post<InCommunity & { userId: Id }, Flag>('/api/community/member-card/display'),
  /** Takes the community's id, then the user's. */
  getCardUserInfo: getByTwo<MemberCard | null>('/api/community/member-card/info/'),
  getCardMemberList: list<MemberCard, InCommunity & { type?: string; keyword?: string }>(
    '/api/community/member-card/list',
  ),
  setCardSort: post<MemberOrder>('/api/community/member-card/sort'),
  setCreateWindow: make<InCommunity & ShowWindow>('/api/community/show-window/create'),
  setEditWindow: post<InCommunity & ShowWindow & { linkId: Id }>('/api/community/show-window/update'),
  setDeleteWindow: post<InCommunity & { linkId: Id }>('/api/community/show-window/delete'),
  setShowWindow: post<InCommunity & { linkId: Id }, Flag>('/api/community/show-window/display'),
  /** Takes the community's id, then the link's. */
  getWindowData: getByTwo<ShowWindowLink>('/api/community/show-window/info/'),
  setWindowList: list<ShowWindowLink, InCommunity & Search>('/api/community/show-window/list'),
  getWindowList: list<ShowWindowLink, InCommunity & { type?: string }>(
    '/api/home-page/community/show-window-list',
  ),
  setWindowSort: post<InCommunity & { recordList: (Weighted & { linkId: Id })[] }>(
    '/api/community/show-window/sort',
  ),
}
