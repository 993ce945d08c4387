import { partyApi } from '@/api/partyApi'
import { ratingApi } from '@/api/ratingApi'
import { longest } from '@contracts/lengths'
import type { Context, Core, Family } from '../core'
import { missing, refuse } from '../refusal'
import { picturesOf } from '../resources'
import { complain } from '../user/blocks'
import { brief, findUser } from '../user/user'
import { needed, paged, text } from '../values'
import {
  ENDED, findSession, isParticipant, sessionsOf, standing, STARTED, stateOf, type Party, type Session, visitParty,
} from './party'
import { among, GOOD, hasRated, hasRatedAll, peopleOf, type Rating } from './ratings'

/** How many have rated a party, in any of its sessions. */
export const commentNum = ({ db }: Core, partyId: string) =>
  db.one<{ n: number }>(`select count(distinct rating.userId) n from rating join partySession using (sessionId)
    where partyId = ? and targetId = ''`, partyId)!.n

const averages = ['total', 'environment', 'prepare', 'procedure', 'atmosphere']
  .map((name) => `coalesce(round(avg(${name}), 1), 0) ${name}`).join()

/** What people have written about a party and about each other. */
export const reviews: Family = (core) => {
  const { api, db, now } = core

  const visibleSession = (viewer: string, sessionId: unknown) => {
    const session = findSession(db, text(sessionId))
    return { session, party: visitParty(db, viewer, session.partyId) }
  }
  const person = (userId: string) => brief(findUser(db, userId) ?? missing('用户'), now())

  api.on(ratingApi.getPartyRating, { open: true }, ({ userId: viewer, params }) => {
    const { partyId, userId, subject, resourceList } = visitParty(db, viewer, params.id)
    const sessions = sessionsOf(db, partyId)
    const sessionNum = sessions.filter((session) => stateOf(session, now()) === ENDED).length
    const scores = db.one<Pick<Rating, 'total' | 'environment' | 'prepare' | 'procedure' | 'atmosphere'>>(
      `select ${averages} from rating join partySession using (sessionId) where partyId = ? and targetId = ''`, partyId)!
    return {
      partyId, userId, subject, sessionNum, ...scores,
      resourceList: JSON.parse(resourceList),
      totalSession: sessions.length,
      commentNum: commentNum(core, partyId),
      completeSession: sessionNum ? '1' : '0',
    }
  })

  /** What a person has got in one session, or in all those of a party. */
  const received = (userId: string, field: 'sessionId' | 'partyId', id: string) =>
    db.one<{ total: number; commentNum: number }>(`select coalesce(round(avg(total), 1), 0) total,
      count(distinct rating.userId) commentNum from rating join partySession using (sessionId)
      where targetId = ? and ${field} = ?`, userId, id)!

  const personRating = (userId: string, { subject, resourceList }: Party) =>
    ({ ...person(userId), subject, resourceList: JSON.parse(resourceList) })

  api.on(ratingApi.getMasterRating, { open: true }, ({ userId: viewer, params }) => {
    const party = visitParty(db, viewer, params.id)
    return { ...personRating(party.userId, party), ...received(party.userId, 'partyId', party.partyId), sessionNum: '' as const }
  })

  api.on(ratingApi.getMemberRating, { open: true }, ({ userId: viewer, params }) => {
    const { session: { sessionId, sessionNum }, party } = visibleSession(viewer, params.second)
    return { ...personRating(params.first, party), ...received(params.first, 'sessionId', sessionId), sessionNum }
  })

  api.on(ratingApi.getSessionList, { open: true }, ({ userId, body }) => {
    const party = visitParty(db, userId, text(body.partyId))
    const ended = sessionsOf(db, party.partyId).filter((session) => stateOf(session, now()) === ENDED).toReversed()
    return paged(body, ended, (session) => {
      const { sessionId, sessionNum, startTime, endTime } = session
      const isAlone = peopleOf(db, session, party).length < 2
      return {
        sessionId, sessionNum, startTime, endTime,
        member: isParticipant(db, userId, party, sessionId) ? '1' : '0',
        commentSession: isAlone || hasRated(db, userId, sessionId) ? '1' : '0',
        commentAllMember: hasRatedAll(db, userId, sessionId, party.userId) ? '1' : '0',
      }
    })
  })

  api.on(ratingApi.getSessionMemberList, { open: true }, ({ userId, body }) => {
    const { session, party } = visibleSession(userId, body.sessionId)
    return paged(body, peopleOf(db, session, party), person)
  })

  /** The tags that a person has got there, the most frequent first. */
  const tagList = (userId: string, sessionId: string) => {
    const counts = new Map<string, { tag: string; num: number; good: number }>()
    const rows = db.all<Rating>("select * from rating where targetId = ? and sessionId = ? and tag != ''", userId, sessionId)
    for (const { tag, total } of rows) {
      for (const name of tag.split(',')) {
        const { num } = counts.get(name) ?? { num: 0 }
        counts.set(name, { tag: name, num: num + 1, good: Number(total >= GOOD) })
      }
    }
    return [...counts.values()].sort((a, b) => b.num - a.num)
  }

  api.on(ratingApi.getSessionMemberRating, { open: true }, ({ userId: viewer, body }) => {
    const { session, party } = visibleSession(viewer, body.sessionId)
    return paged(body, peopleOf(db, session, party), (userId) => ({
      ...person(userId), ...received(userId, 'sessionId', session.sessionId), tagList: tagList(userId, session.sessionId),
    }))
  })

  type Found = Rating & Pick<Session, 'sessionNum'>
  const page = (body: Context['body'], { multiSession }: Party, rows: Found[]) =>
    paged(body, rows, ({ userId, total, sessionNum, createTime, tag, content, resourceList }) => ({
      ...person(userId), total, createTime, tag, content,
      sessionNum: multiSession === '1' ? sessionNum : '' as const,
      good: Number(total >= GOOD),
      resourceList: JSON.parse(resourceList),
    }))
  const found = (field: 'sessionId' | 'partyId', id: string, targetId: string) =>
    db.all<Found>(`select rating.*, sessionNum from rating join partySession using (sessionId)
      where ${field} = ? and targetId = ? order by rating.createTime desc, ratingId desc`, id, targetId)

  api.on(ratingApi.getPartyReviews, { open: true }, ({ userId, body }) => {
    const party = visitParty(db, userId, text(body.partyId))
    return page(body, party, found('partyId', party.partyId, ''))
  })
  api.on(ratingApi.getMasterReviews, { open: true }, ({ userId, body }) => {
    const party = visitParty(db, userId, text(body.partyId))
    return page(body, party, found('partyId', party.partyId, party.userId))
  })
  api.on(ratingApi.getMemberReviews, { open: true }, ({ userId, body }) => {
    const { session, party } = visibleSession(userId, body.sessionId)
    return page(body, party, found('sessionId', session.sessionId, needed(body.userId, '用户不存在')))
  })

  /** Names and faces are for everybody; what somebody wrote when signing up is for the host. */
  api.on(partyApi.getPartyUserList, { open: true }, ({ userId: viewer, body }) => {
    const { session: { sessionId }, party } = visibleSession(viewer, body.sessionId)
    const guests = db.all<{ userId: string; joinId: string; form: string }>(
      'select userId, joinId, form from signUp where sessionId = ? and state = ? order by joinId', sessionId, standing.JOINED)
    return paged(body, [{ userId: party.userId, joinId: '', form: '{}' }, ...guests], ({ userId, joinId, form }) => {
      const user = findUser(db, userId) ?? missing('用户')
      const answers = JSON.parse(form)
      const isForViewer = viewer === party.userId
      return {
        ...brief(user, now()),
        tag: user.tag,
        role: userId === party.userId ? 'master' as const : 'member' as const,
        joinId: isForViewer ? joinId : '',
        commentState: hasRated(db, viewer, sessionId, userId) ? '1' : '0',
        form: isForViewer && (answers.realName || answers.phone) ? answers : undefined,
      }
    })
  })

  api.on(partyApi.setComplaintMember, ({ userId, body }) => {
    const { session, targets } = among(core, userId, body)
    if (![STARTED, ENDED].includes(stateOf(session, now()))) refuse('场次开始后才能投诉')
    if (!targets.length) refuse('请选择对象')
    const content = needed(body.content, '请填写投诉内容', longest.note)
    const resourceList = JSON.stringify(picturesOf(body.resourceList))
    for (const target of targets) complain(core, userId, target, { sessionId: session.sessionId, content, resourceList })
  })
}
