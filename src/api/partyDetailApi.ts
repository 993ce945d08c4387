import type { ById, Money, Flag, Id, PageQuery, PageResult, Resource } from '@contracts/common'
import type { CommunityAlias } from '@contracts/community'
import type { FormItem, SignUpForm } from '@contracts/form'
import type {
  GroupRow,
  PartyData,
  PartyInfo,
  PartyParam,
  PartySummary,
  PinTuanInfo,
  PromoteSettings,
  QuestionInfo,
  SessionInfo,
  SignUp,
  StoryInfo,
  StoryType,
  TicketType,
  TimeSlot,
} from '@contracts/party'
import type { PartyRating } from '@contracts/rating'
import type { Keyed } from '@contracts/wallet'
import type { GroupFilter } from './filters'
import { getBy, getByPair, list, make, post } from './calls'
import { forwardApi } from './forwardApi'

interface Join extends Keyed {
  form: SignUpForm
  /** As it was shown; where it has changed meanwhile, nothing is charged. */
  price: Money
  /** The promoter's; empty for none. */
  inviteCode: string
}

/** One page of the party's sessions, or all those of some days. */
type SessionQuery = { partyId: Id } & (PageQuery | { dayList: string[] })

export const partyDetailApi = {
  /** 1 when the viewer holds a sign-up for the session. */
  getSessionCheckMember: getBy<Flag>('/api/session/check-member/'),
  setNewGroup: post<Join & { typeId: Id }, { groupId: Id }>('/api/party-group/create'),
  /** Buys a ticket of one kind. */
  setJoinGroup: post<Join & { typeId: Id }, SignUp>('/api/v3/session/join'),
  getTicketList: getBy<TicketType[] | null>('/api/v3/session/list-ticket-type/'),
  getPartyTicketTypeList: getBy<TicketType[]>('/api/v3/party/list-ticket-type/'),
  setGroup: post<Join & { groupId: Id }>('/api/party-group/join'),
  getGroupTotal: post<PageQuery & GroupFilter, number>('/api/party-group/count-in-process'),
  getGroupDetail: getBy<PinTuanInfo>('/api/party-group/info/'),
  getGroupList: list<GroupRow, GroupFilter>('/api/party-group/group-list'),

  getMemberSearch: post<{ partyId: Id; pageSize: number }, { list: { userId: Id }[] }>(
    '/api/party/promoter/list',
  ),
  getPromote: getBy<PromoteSettings | null>('/api/v2/party/promote-config/'),
  /** A fraction of 1; 0 or empty for none. */
  getRebate: getBy<number | string>('/api/home-page/party/promote-rebate/'),
  /** Takes the user's id, "/" and the community's id. */
  getAvatar: getByPair<CommunityAlias>('/api/user/community-avatar-info/'),

  /** The party's rating, and whether there is an ended session to rate. */
  getCompleteSession: getBy<PartyRating>('/api/party/comment/'),
  getPartyId: getBy<Id>('/api/home-page/session/party-id/'),
  getSessionId: getBy<Id>('/api/home-page/party/session-id/'),
  getShareparty: getBy<PartySummary | null>('/api/v2/party/info-forward/'),
  getPartyDetail: getBy<PartyInfo>('/api/home-page/party/'),
  getPartyDetailMulit: getBy<PartyData>('/api/v2/party/info/'),
  getSessionDetail: getBy<PartyInfo>('/api/home-page/session/'),
  setSessionUpdate: post<PartyParam & { partyId: Id }>('/api/v3/party/update'),

  joinSession: post<Join & { partyId: Id; sessionId: Id }, SignUp>('/api/session/join'),
  collectParty: post<ById>('/api/v2/party/collect'),
  getJoinSessionList: list<SessionInfo, { partyId: Id }>('/api/v2/party/join-session-list'),
  complainParty: make<{ partyId: Id }>('/api/complain/party-create'),
  getSessionList: post<SessionQuery, PageResult<SessionInfo>>('/api/home-page/party/session-list'),
  /** "YYYY-MM-DD" each. */
  getSessionDayList: getBy<string[]>('/api/home-page/party/session-day-list/'),

  getQuestionList: list<QuestionInfo, { partyId: Id }>('/api/party/question/list'),
  setQuestionCreate: make<{ partyId: Id; content: string; id: 0 }>('/api/party/question/create'),
  setQuestionReply: make<{ partyId: Id; content: string; id: Id }, QuestionInfo>('/api/party/question/reply'),
  getPartyCommandText: getBy<string>('/api/home-page/party/command-text/'),

  /** "1" when the viewer is a member of the party. */
  checkMember: getBy<Flag>('/api/v2/party/check-member/'),
  getStoryList: list<StoryInfo, { partyId: Id; type: StoryType }>('/api/party/story/list'),
  setStoryCreate: post<{ partyId: Id; type: StoryType; resourceList: Resource[] }>('/api/party/story/create'),
  getPartyTimeSlot: getBy<TimeSlot[]>('/api/v3/party/time-slot/'),
  setPartyForward: forwardApi.setPartyForward,
  getFormItem: getBy<FormItem[]>('/api/v2/party/form-item/'),
}
