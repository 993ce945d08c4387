import { ratingApi } from '@/api/ratingApi'
import { longest } from '@contracts/lengths'
import type { RatingTags, Scores } from '@contracts/rating'
import type { Context, Core, Family } from '../core'
import type { Database } from '../database'
import { remind } from '../message/reminders'
import { missing, refuse } from '../refusal'
import { picturesOf } from '../resources'
import { needed, text, whole } from '../values'
import { aboutParty, ENDED, findParty, findSession, standing, stateOf, type Party, type Session } from './party'

export interface Rating extends Scores {
  ratingId: string
  sessionId: string
  /** Who has written it. */
  userId: string
  /** The person rated, or empty for the session as such. */
  targetId: string
  /** Names joined by ",". */
  tag: string
  content: string
  /** As JSON. */
  resourceList: string
  createTime: number
}

/** From this many stars on a rating is a good one. */
export const GOOD = 4

export const tags: Record<RatingTags, string[]> = {
  'party-member-good-comment': ['守时', '热情友善', '聊得来', '乐于分享', '细心周到', '幽默风趣', '遵守约定', '气氛担当'],
  'party-member-bad-comment': ['迟到早退', '中途失联', '不太礼貌', '过度推销', '不守规则', '影响他人'],
}

/** Whether somebody has rated the session as such. */
export const hasRated = (db: Database, userId: string, sessionId: string, targetId = '') =>
  !!db.one('select 1 from rating where sessionId = ? and userId = ? and targetId = ?', sessionId, userId, targetId)

/** Whether somebody has rated each of the others who were there; `host` was there without a sign-up. */
export const hasRatedAll = (db: Database, userId: string, sessionId: string, host: string) => {
  const rated = 'select targetId from rating where sessionId = ? and userId = ?'
  const missing = `select userId from signUp where sessionId = ? and state = ${standing.JOINED} union select ?
    except select ? except ${rated} limit 1`
  return !db.one(missing, sessionId, host, userId, sessionId, userId)
}

/** The share of good ratings among those that a person has got; empty while there are none. */
export const favorableRate = (db: Database, userId: string) => {
  const { rate } = db.one<{ rate: number | null }>(
    `select round(100 * avg(total >= ${GOOD})) rate from rating where targetId = ?`, userId)!
  return rate === null ? '' : `${rate}%`
}

/** The host first, then the guests in the order of their sign-ups. */
export const peopleOf = (db: Database, { sessionId }: Session, { userId: host }: Party) => [
  host,
  ...db.all<{ userId: string }>('select userId from signUp where sessionId = ? and state = ? order by joinId', sessionId, standing.JOINED)
    .map(({ userId }) => userId),
]

/** The session that somebody writes about, and the others there whom they name. */
export const among = ({ db }: Core, userId: string, body: Context['body']) => {
  const session = findSession(db, text(body.sessionId))
  const party = findParty(db, session.partyId)
  const people = peopleOf(db, session, party)
  if (!people.includes(userId)) refuse('仅该场次成员可操作', { code: 403 })
  const targets = [...new Set(text(body.targetUserId).split(',').filter(Boolean))]
  if (targets.includes(userId)) refuse('不能选择自己')
  if (targets.some((target) => !people.includes(target))) refuse('所选用户不是该场次成员')
  return { session, party, targets }
}

const stars = (given: unknown) => {
  const found = whole(given)
  return found >= 1 && found <= 5 ? found : refuse('请选择1至5星')
}

export const addRating = ({ db, id, now }: Core, given: Pick<Rating, 'sessionId' | 'userId' | 'total'> & Partial<Rating>) =>
  db.insert('rating', {
    ratingId: id(), targetId: '', environment: 0, prepare: 0, procedure: 0, atmosphere: 0, tag: '', content: '',
    resourceList: '[]', createTime: now(), ...given,
  })

/** Tells a host that their party was rated, or a guest that they were. */
export const tellRated = (core: Core, party: Party, userId: string, senderId: string, createTime = core.now()) => {
  const isHost = userId === party.userId
  remind(core, {
    userId, senderId, targetType: isHost ? 'party' : 'user', action: 'comment', isNew: true,
    ...aboutParty(party), createTime,
    content: isHost ? `评价了您的局「${party.subject}」` : `在「${party.subject}」中评价了您`,
    extra: { partyId: party.partyId },
  })
}

/** Who was at a session rates it once it is over, and each of the others there; each once. */
export const ratings: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists rating (
      ratingId text primary key, sessionId text, userId text, targetId text, total integer, environment integer,
      prepare integer, procedure integer, atmosphere integer, tag text, content text, resourceList text, createTime integer
    );
    create unique index if not exists ratedOnce on rating (sessionId, userId, targetId);
    create index if not exists ratingsOf on rating (targetId);
  `)

  const written = (body: Context['body']) => ({
    content: needed(body.content, '评价内容不能为空', longest.note),
    resourceList: JSON.stringify(picturesOf(body.resourceList)),
  })

  const rateable = (userId: string, body: Context['body']) => {
    const found = among(core, userId, body)
    return stateOf(found.session, now()) === ENDED ? found : refuse('场次结束后才能评价')
  }

  /** A correction takes the place of what it has made, and of nothing else. */
  const takeBack = (made: string) => db.run('delete from rating where ratingId between ? and ?', made, `${made}.`)

  api.on(ratingApi.setSessionReview, ({ userId, body, newId, isAgain }) => {
    const { session: { sessionId }, party } = rateable(userId, body)
    const ratingId = newId()
    takeBack(ratingId)
    if (hasRated(db, userId, sessionId)) refuse('您已评价过该场次')
    addRating(core, {
      ratingId, sessionId, userId, ...written(body),
      total: stars(body.total),
      environment: stars(body.environment),
      prepare: stars(body.prepare),
      procedure: stars(body.procedure),
      atmosphere: stars(body.atmosphere),
    })
    if (!isAgain) tellRated(core, party, party.userId, userId)
  })

  /** Several at once get the same words; where one of them can't be rated, none is. */
  api.on(ratingApi.setMemberReview, ({ userId, body, newId, isAgain }) => {
    const { session: { sessionId }, party, targets } = rateable(userId, body)
    if (!targets.length) refuse('请选择对象')
    const made = newId()
    takeBack(made)
    if (targets.some((target) => hasRated(db, userId, sessionId, target))) refuse('选择中有成员已评价')
    const total = stars(body.total)
    const known = tags[total >= GOOD ? 'party-member-good-comment' : 'party-member-bad-comment']
    const chosen = [...new Set(text(body.tag).split(',').filter(Boolean))]
    if (chosen.length > 3) refuse('最多选择3个标签')
    if (chosen.some((name) => !known.includes(name))) missing('标签')
    const review = { sessionId, userId, total, tag: chosen.join(), ...written(body) }
    for (const targetId of targets) {
      addRating(core, { ...review, targetId, ratingId: `${made}-${targetId}` })
      if (!isAgain) tellRated(core, party, targetId, userId)
    }
  })

  api.on(ratingApi.getTagList, { open: true }, ({ params }) =>
    (Object.hasOwn(tags, params.id) ? tags[params.id as RatingTags] : []).map((name) => ({ name })))
}
