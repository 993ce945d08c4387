/*
 * Binds the endpoints for reading and writing ratings of parties, their masters and session
 * members. The review lists share one filter shape, while the summaries take ids directly. The
 * party's own rating is borrowed from `partyDetailApi`.
 */
import type { Id } from '@contracts/common'
import type { MemberRating, MemberReview, PersonRating, RatedSession, Review, SessionReview } from '@contracts/rating'
import type { UserBrief } from '@contracts/user'
import { getBy, getByTwo, list, publish } from './calls'
import { partyDetailApi } from './partyDetailApi'

/** One of the two ids is empty. */
interface Rated {
  /**
   * Required even when the reviews are asked for by session; leaving the key out does not compile.
   */
  partyId: Id
  sessionId: Id
  /**
   * Also required for the party's own reviews, since the three review lists share this filter.
   */
  userId: Id
}

/**
 * `partyDetailApi` is read while this object is being built, so that module must have run first;
 * an import cycle between the two would break the load.
 */
export const ratingApi = {
  getPartyRating: partyDetailApi.getCompleteSession,
  getMasterRating: getBy<PersonRating>('/api/party/comment/master/'),
  /** Takes the person's id and the session's. */
  getMemberRating: getByTwo<PersonRating>('/api/party/comment/member/'),

  getSessionList: list<RatedSession, { partyId: Id }>('/api/party/comment/session-list'),
  getSessionMemberList: list<UserBrief, { sessionId: Id }>('/api/party/comment/session-member-list'),
  getSessionMemberRating: list<MemberRating, { sessionId: Id }>('/api/party/comment/session-member-comment'),

  getPartyReviews: list<Review, Rated>('/api/party/comment/detail'),
  getMasterReviews: list<Review, Rated>('/api/party/comment/master-detail'),
  getMemberReviews: list<Review, Rated>('/api/party/comment/session-member-detail'),

  getTagList: getBy<{ name: string }[]>('/api/configure/comment-tag/'),
  setSessionReview: publish<SessionReview>('/api/party/comment/create'),
  setMemberReview: publish<MemberReview>('/api/party/comment/member-create'),
}
