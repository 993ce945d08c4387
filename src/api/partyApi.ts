/*
 * Covers parties and their sessions from the organiser's and the member's side: listing,
 * cancelling, quitting, checking applicants, managing members and running promotion teams. Detail
 * and group reads come from partyDetailApi and the share counter from forwardApi, while
 * messageApi, myApi and indexApi in turn take functions from here. Party calls and session calls
 * use separate paths, so the id passed must belong to the right one.
 */
import type { PartyCheckInfo, SessionMemberInfo } from '@contracts/check'
import type { ById, Flag, Id, Named, Resource, State } from '@contracts/common'
import type { SubmittedForm } from '@contracts/form'
import type {
  FeedRow,
  JoinPrivacy,
  MultiPartyInfo,
  MyPartyInfo,
  PartyBadge,
  PartyRole,
  PartyRow,
  PartySummary,
  PromoteTeam,
} from '@contracts/party'
import type { UserRow } from '@contracts/user'
import type { RebateFlow } from '@contracts/wallet'
import { get, getBy, list, make, post, publish, type Unfixed } from './calls'
import { forwardApi } from './forwardApi'
import { partyDetailApi } from './partyDetailApi'

/**
 * Shared by getMyPartyList and getSessionmore, which adds `partyId` to list the sessions of one
 * party. No field may be left out, unlike the optional `role` of getMyManagePartyList.
 */
interface MyPartyFilter {
  role: PartyRole | ''
  multiSession: Flag
  state: State
}

/**
 * Used to create a team and, with `teamId` added, to update one. A rate of 5 percent is written
 * 0.05. getTeamMember answers an array of ids, so [12, 15] has to be joined into "12,15" before it
 * is sent back as `promoters`.
 */
interface TeamParam {
  name: string
  /** A fraction of 1. */
  promoteMemberRate: number | string
  /** User ids joined by ",". */
  promoters: string
}

/**
 * Sent when a session is closed or quit; the choices come from getReasonList, asked with the
 * matching keyword.
 */
interface Reason {
  reasonId: Id
  reason: string
}

interface MemberComplaint {
  sessionId: Id
  /** One user id, or several joined by ",". */
  targetUserId: string
  content: string
  /**
   * Must be present, so a complaint without attachments passes an empty array.
   */
  resourceList: Resource[]
}

/**
 * A request that succeeds does not mean the party is closed, so callers must look at the number: 2
 * means two sessions still have to be settled. Kept outside the object so that setPartyMultiClose
 * can be the same function.
 */
const cancleSession = post<ById, number>('/api/v2/party/cancel')
/**
 * Closes a single session and needs a reason, unlike the party call above. setSessionMultiClose is
 * this same function.
 */
const setSessionClose = post<Reason & { sessionId: Id }>('/api/session/cancel')

/**
 * Deletion has two levels: setDeleteRecord posts to the session path and setPartyMultiDelete to
 * the party path. setSessionQuit and setSessionPrivacy identify the membership by `joinId`, not by
 * the session's id. `userIds` in setRemoveUser is a single string.
 */
export const partyApi = {
  setCancelGroup: post<ById>('/api/party-group/cancel'),
  getGroupTotal: partyDetailApi.getGroupTotal,
  getGroupDetail: partyDetailApi.getGroupDetail,
  getGroupList: partyDetailApi.getGroupList,

  setImportMember: post<Unfixed, unknown>('/api/party/promoter/import'),
  setCreateMember: post<Unfixed, unknown>('/api/party/promoter/create'),
  setDeleteMember: post<Unfixed, unknown>('/api/party/promoter/delete'),
  getPromote: post<Unfixed, unknown>('/api/v2/party/promote-config'),
  getMemberSearch: partyDetailApi.getMemberSearch,
  getTeamPrice: list<RebateFlow, { assetType: string; userId: Id; tradeChannel: string }>(
    '/api/asset/rebate-flow-list',
  ),
  setCreateTeam: publish<TeamParam>('/api/user/promote-team/create'),
  setUpdateTeam: post<TeamParam & { teamId: Id }>('/api/user/promote-team/update'),
  getTeamMember: getBy<Id[]>('/api/user/promote-team/team-member/'),
  setDeleteTeam: post<ById>('/api/user/promote-team/delete'),
  getTeamList: list<PromoteTeam, { type: string }>('/api/user/promote-team/list'),

  cancleSession,
  getPartyList: list<FeedRow, { type: string; keyword?: string; role?: '' }>('/api/v2/index/party-list'),
  getSessionmore: list<MyPartyInfo, MyPartyFilter & { partyId: Id }>('/api/user/party/list-single-multi'),
  getmaster: getBy<MultiPartyInfo>('/api/v2/party/multi-info/'),
  getShareparty: partyDetailApi.getShareparty,
  getSharesession: getBy<PartySummary | null>('/api/session/info-forward/'),
  getMyPartyList: list<MyPartyInfo, MyPartyFilter>('/api/user/party/list'),
  getMyManagePartyList: list<PartyRow, { keyword: string; type?: string; role?: PartyRole }>(
    '/api/user/party/manage-list-forward',
  ),
  getPartyBadgeRemind: get<PartyBadge>('/api/v2/user/party/badge-remind'),

  setDeleteRecord: post<ById>('/api/session/delete'),
  setCancelJoin: post<ById>('/api/session/cancel-join'),
  setSessionQuit: post<Reason & { joinId: Id }>('/api/session/quit'),
  setSessionPrivacy: post<{ joinId: Id; privacy: JoinPrivacy }>('/api/session/join-privacy'),
  setSessionClose,
  /** For "party-cancel" or "party-quit". */
  getReasonList: getBy<Named[]>('/api/configure/reason-list/'),
  /** Answers how many sessions must be settled first; 0 when the party is closed. */
  setPartyMultiClose: cancleSession,
  setSessionMultiClose: setSessionClose,
  setPartyMultiDelete: post<ById>('/api/v2/party/delete'),

  getPartyInfo: partyDetailApi.getPartyDetail,
  getSessionInfo: partyDetailApi.getSessionDetail,
  getPartyTicketTypeList: partyDetailApi.getPartyTicketTypeList,
  getPartyTimeSlot: partyDetailApi.getPartyTimeSlot,

  getSessionCheckMember: partyDetailApi.getSessionCheckMember,
  getPartyUserList: list<SessionMemberInfo, { sessionId: Id }>('/api/session/member-list'),
  getSessionUserList: list<UserRow, { sessionId: Id }>('/api/home-page/session/member-list'),
  setRemoveUser: post<{ sessionId: Id; userIds: string }>('/api/session/remove'),
  setComplaintMember: make<MemberComplaint>('/api/complain/party-member-create'),
  setSessionConfirm: post<ById>('/api/session/confirm'),
  getPartyCheckUserList: list<PartyCheckInfo, { sessionId: Id }>('/api/party/check/list-single-party'),
  setPartyCheckOK: post<ById>('/api/party/check/ok'),
  setPartyCheckReject: post<ById>('/api/party/check/reject'),
  setPartyForward: forwardApi.setPartyForward,
  getMemberFormInfo: getBy<SubmittedForm>('/api/session/member-form-info/'),
}
