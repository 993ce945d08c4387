import type { Flag, Id, Resource, Time } from './common'
import type { UserBrief } from './user'

/** Stars for a session, from 1 to 5; averages of them have one decimal, and are 0 while nobody has rated. */
export interface Scores {
  total: number
  environment: number
  prepare: number
  procedure: number
  atmosphere: number
}

export interface PartyRating extends Scores {
  partyId: Id
  /** The host. */
  userId: Id
  subject: string
  resourceList: Resource[]
  /** How many sessions are over. */
  sessionNum: number
  totalSession: number
  commentNum: number
  /** 1 once a session is over. */
  completeSession: Flag
}

/** What others think of a host, or of somebody in one session. */
export interface PersonRating extends UserBrief {
  total: number
  commentNum: number
  subject: string
  resourceList: Resource[]
  /** Empty for a host, who is rated over all sessions. */
  sessionNum: number | ''
}

/** A session that is over, and what the viewer still has to rate there. */
export interface RatedSession {
  sessionId: Id
  sessionNum: number
  startTime: Time
  endTime: Time
  member: Flag
  commentSession: Flag
  commentAllMember: Flag
}

export interface Review extends UserBrief {
  total: number
  /** Empty where the party has one session only. */
  sessionNum: number | ''
  createTime: Time
  /** Tag names joined by ",". */
  tag: string
  good: Flag
  content: string
  resourceList: Resource[]
}

export interface MemberRating extends UserBrief {
  total: number
  commentNum: number
  tagList: { tag: string; num: number; good: Flag }[]
}

interface Written {
  sessionId: Id
  content: string
  resourceList: Resource[]
}

export interface SessionReview extends Written, Scores {}

export interface MemberReview extends Written {
  /** One user id, or several joined by ",". */
  targetUserId: string
  total: number
  /** Tag names joined by ",". */
  tag?: string
}

export type RatingTags = 'party-member-good-comment' | 'party-member-bad-comment'
