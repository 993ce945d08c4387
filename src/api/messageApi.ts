/*
 * Covers reminders with their read marks, the examination of party applicants, group chats, and
 * the talk groups with their members and questions. Reminder lists come in pairs: one call fetches
 * a page, and its partner sends the paging record back to mark the list as read. Approving and
 * rejecting applicants is left to partyApi, whose functions are passed on unchanged.
 */
import type { ExamineInfo } from '@contracts/check'
import type { ById, Flag, Id, PageQuery, PageResult } from '@contracts/common'
import type { SubmittedForm } from '@contracts/form'
import type {
  GroupChatInfo,
  GroupChatRow,
  InfoCount,
  NoticeInfo,
  RemindInfo,
  TalkData,
  TalkInfo,
  TalkMember,
  TalkParam,
  TalkSummary,
} from '@contracts/message'
import type { QuestionInfo } from '@contracts/party'
import type { UserBrief } from '@contracts/user'
import { get, getBy, getByTwo, list, make, post } from './calls'
import { partyApi } from './partyApi'

/**
 * Names the talk group by `talkId` where several calls, such as setTalkJoin and setTalkLike, take
 * ById instead. The two are not interchangeable, so check the parameter type before copying a
 * call.
 */
interface ByTalk {
  talkId: Id
}

/** A list's paging record as it stands; the calls that mark a list as read send it. */
type Paging = PageQuery & { pages?: number; total?: number }

/**
 * Declared outside the object because a literal cannot refer to its own members while it is being
 * built. getGroupInfo and getTalkInfo share this one function.
 */
const getGroupInfo = getBy<GroupChatInfo>('/api/group-chat/info/')
/**
 * Also offered as getTalkAdminList, so changing the path or row type here changes both.
 */
const getTalkCreateList = list<GroupChatRow>('/api/group-chat/create-list')

/**
 * Group calls differ in how they name the group: setGroupOut takes ById, while setTalkDiss and the
 * avatar and name updates take `groupId`. In setTalkRemove, `ids` is one string, not an array.
 */
export const messageApi = {
  getInfoCount: get<InfoCount>('/api/info/count'),
  getFansList: list<RemindInfo>('/api/info/fans-remind-list'),
  setFansRead: post<Paging>('/api/info/remind-read-fans'),
  getCommentList: list<RemindInfo>('/api/info/comment-remind-list'),
  setCommentRead: post<Paging>('/api/info/remind-read-comment'),
  getNoticeList: list<NoticeInfo>('/api/info/notice-list'),
  setNoticeRead: post<Paging>('/api/info/notice-read'),
  getRemindList: list<RemindInfo>('/api/info/remind-list'),
  setRemindRead: post<Paging>('/api/info/remind-read-all'),

  getExamineUser: list<ExamineInfo>('/api/party/check/list-user'),
  setExamineOk: partyApi.setPartyCheckOK,
  setExamineReject: partyApi.setPartyCheckReject,
  getFormInfo: getBy<SubmittedForm>('/api/party/check/form-data/'),

  getGroupInfo,
  /** A wish's chat room has the wish's id. */
  getTalkInfo: getGroupInfo,
  /** Takes the group's type, then its id. */
  getGroupUserList: getByTwo<UserBrief[]>('/api/group-chat/member-list/'),
  getTalkCreateList,
  getTalkAdminList: getTalkCreateList,
  getTalkJoinList: list<GroupChatRow>('/api/group-chat/join-list'),
  setGroupOut: post<ById>('/api/group-chat/quit'),
  setTalkDiss: post<{ groupId: Id }>('/api/group-chat/dismiss'),
  setGroupUpdateAvatar: post<{ groupId: Id; groupAvatar: string }>('/api/group-chat/avatar'),
  setGroupUpdateName: post<{ groupId: Id; name: string }>('/api/group-chat/name'),
  setGroupComplain: make<ByTalk>('/api/talk-group/complain'),

  getTalkCheckUser: getBy<Flag>('/api/talk-group/check-member/'),
  getTalkInfoEdit: getBy<TalkData>('/api/talk-group/info/'),
  getTalkInfoForward: getBy<TalkSummary | null>('/api/talk-group/info-forward/'),
  getTalkHomeInfo: getBy<TalkInfo>('/api/home-page/talk-group/'),
  setTalkUpdate: post<TalkParam>('/api/talk-group/update'),
  setTalkOut: post<ByTalk>('/api/talk-group/quit'),
  setTalkRemove: post<ByTalk & { ids: string }>('/api/talk-group/remove'),
  getTalkUserList: post<ByTalk, PageResult<TalkMember>>('/api/talk-group/member-list'),
  setTalkJoin: post<ById>('/api/talk-group/join'),
  setTalkLike: post<ById>('/api/talk-group/like'),
  setTalkCancel: post<ById>('/api/talk-group/cancel'),
  getTalkQuestionList: list<QuestionInfo, ByTalk>('/api/talk-group/question/list'),
  setTalkQuestionCreate: make<ByTalk & { content: string }>('/api/talk-group/question/create'),
  setTalkReplyContent: make<ById & { content: string }>('/api/talk-group/question/reply'),
}
