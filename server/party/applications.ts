import { sendSystemMessage } from '../chat/chat'
import type { Core, Family } from '../core'
import { notify } from '../message/notice'
import { aboutParty, findParty, OPEN, standing, stateOf, type Session } from './party'

/** What a host decides: who wants to come, and who wants to leave. */
export interface Application {
  recordId: string
  joinId: string
  checkType: 'party-enroll' | 'party-quit'
  state: number
  reasonId: string
  reason: string
  createTime: number
}

export const checked = { WAITING: 0, PASSED: 1, REFUSED: -1, LAPSED: -2 } as const

/** What the host has left unanswered until the start has lapsed. */
export const stateNow = ({ now }: Core, { state }: Application, session: Session) =>
  String(state === checked.WAITING && stateOf(session, now()) !== OPEN ? checked.LAPSED : state)

export const quitReasons = ['时间有冲突', '身体不适', '行程有变', '距离太远', '不感兴趣了']

const signUpOf = ({ db }: Core, joinId: string) =>
  db.one<{ userId: string; partyId: string; sessionId: string; amount: number; state: number }>('select * from signUp where joinId = ?', joinId)!

const noticeOf = (core: Core, joinId: string) => {
  const { userId, partyId, sessionId, amount, state } = signUpOf(core, joinId)
  const party = findParty(core.db, partyId)
  const isRefunded = amount > 0 && state < 0 && state !== standing.GROUPING
  return { isRefunded, guest: userId, host: party.userId, subject: party.subject, about: { ...aboutParty(party), extra: { sessionId } } }
}

export const addApplication = (
  { db, id, now }: Core, joinId: string, checkType: Application['checkType'], given: Partial<Application> = {},
) => db.insert('application', {
  recordId: id(), joinId, checkType, state: checked.WAITING, reasonId: '', reason: '', createTime: now(), ...given,
})

/** Asks the host, who hears of it at once. */
export const apply = (core: Core, joinId: string, checkType: Application['checkType'], given?: Partial<Application>) => {
  addApplication(core, joinId, checkType, given)
  tellHost(core, joinId, checkType, given)
}

/** With a time where the demo world's past asks for it. */
const tellHost = (core: Core, joinId: string, checkType: Application['checkType'], given: Partial<Application> = {}) => {
  const { createTime = core.now(), reasonId, reason } = given
  const { guest, host, subject, about } = noticeOf(core, joinId)
  const isEnroll = checkType === 'party-enroll'
  const why = [quitReasons[Number(reasonId) - 1], reason?.trim()].filter(Boolean).join(',')
  const content = isEnroll ? `申请参加「${subject}」` : `申请退出「${subject}」${why && `:${why}`}`
  notify(core, {
    ...about, userId: host, senderId: guest, content, createTime,
    targetType: 'party-session', action: isEnroll ? 'enroll-apply' : 'member-quit-apply',
  })
  sendSystemMessage(core, guest, host, content, createTime)
}

/** Whatever still waits is answered by what has happened to the sign-up. */
export const closeApplications = ({ db }: Core, joinId: string, state: number) =>
  db.run('update application set state = ? where joinId = ? and state = 0', state, joinId)

const decisions = {
  'enroll-check-ok': ['party', '通过了您的报名申请'],
  'enroll-check-reject': ['party', '未通过您的报名申请'],
  'enroll-check-timeout': ['party-session', '未在开始前处理您的报名,申请已失效'],
  'member-quit-check-ok': ['party-session', '同意了您的退出申请'],
  'member-quit-check-reject': ['party-session', '未同意您的退出申请'],
  'member-quit-check-timeout': ['party-session', '未在开始前处理您的退出申请,申请已失效'],
  'group-timeout': ['party-session', '拼团未成功'],
  'cancel': ['party', '取消或更改了您拼团的场次'],
  'member-remove': ['party-session', '已将您请出局'],
} as const

/** Tells a guest what has become of their application, or of their seat. */
export const tellApplicant = (core: Core, joinId: string, action: keyof typeof decisions) => {
  const { guest, host, about, isRefunded } = noticeOf(core, joinId)
  const [targetType, words] = decisions[action]
  const content = words + (isRefunded ? ',票款已退回您的钱包' : '')
  notify(core, { ...about, userId: guest, senderId: host, targetType, action, content })
}

export const applications: Family = (core) => {
  const { db, now } = core
  db.schema(`
    create table if not exists application (
      recordId text primary key, joinId text, checkType text, state integer, reasonId text, reason text, createTime integer
    );
    create index if not exists applicationOf on application (joinId);
    create index if not exists applicationPending on application (joinId) where state = 0;
  `)
  db.since('application', () => {
    for (const { joinId, createTime } of db.all<Application>('select joinId, createTime from signUp where state = ?', standing.PENDING)) {
      addApplication(core, joinId, 'party-enroll', { createTime })
    }
  })

  core.onTime(() => {
    const late = `select recordId, joinId from application join signUp using (joinId) join partySession using (sessionId)
      where application.state = 0 and checkType = 'party-quit' and startTime <= ?`
    for (const { recordId, joinId } of db.all<Application>(late, now())) {
      db.run('update application set state = ? where recordId = ?', checked.LAPSED, recordId)
      tellApplicant(core, joinId, 'member-quit-check-timeout')
    }
  })
}
