import type { Flag, Id, State, Time } from './common'
import type { SignUpForm } from './form'
import type { UserBrief } from './user'

export type CheckType = 'party-enroll' | 'party-quit' | 'talk-group-enroll'

/** State: 0 pending, 1 passed, -1 rejected, -2 expired. */
interface Application extends UserBrief {
  recordId: Id
  createTime: Time
  checkType: CheckType
  state: State
}

/** An application to one session, with what the host wants to know of the applicant. */
export interface PartyCheckInfo extends Application {
  fansNum: number
  followNum: number
  joinPartyNum: number
  favorableRate: string
  online: Flag
  regionName: string
}

/** An application among all that wait for the viewer, with what it is for. */
export interface ExamineInfo extends Application {
  cover: string
  subject: string
  sessionNum: number
  totalSession: number
  joinPlayer: number
  canPlayer: number | string
  formState: Flag
}

export interface SessionMemberInfo extends UserBrief {
  joinId: Id
  role: 'master' | 'member'
  tag: string
  form?: SignUpForm
  /** 1 when the viewer has rated this member. */
  commentState: Flag
}
