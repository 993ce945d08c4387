import type { DynamicCategory, DynamicInfo, DynamicPrivacy, DynamicType, ForwardType } from '@contracts/dynamic'
import type { Resource } from '@contracts/common'
import { longest } from '@contracts/lengths'
import { isInside } from '../community/rights'
import type { Context, Core } from '../core'
import type { Database } from '../database'
import { distanceToPerson } from '../map/places'
import { remind } from '../message/reminders'
import { missing } from '../refusal'
import { collectNum, hasCollected } from '../user/collected'
import { brief, findUser, isFollowing, regionOnly } from '../user/user'
import { beginningOf, wordsOf } from '../words'

/** A post or an article. */
export interface Dynamic {
  dynamicId: string
  /** The author. */
  userId: string
  /** Empty on the public square. */
  communityId: string
  categoryName: DynamicCategory
  type: DynamicType
  title: string
  /** Of an article, the words of its HTML. */
  content: string
  contentHtml: string
  /** As JSON. */
  resourceList: string
  targetType: ForwardType | ''
  targetId: string
  targetExtra: string
  privacy: DynamicPrivacy
  /** 0 keeps it inside its community. */
  publicShowState: number
  address: string
  latitude: number | null
  longitude: number | null
  forwardNum: number
  createTime: number
}

export const dynamicSchema = `
  create table if not exists dynamic (
    dynamicId text primary key, userId text, communityId text, categoryName text, type text, title text, content text,
    contentHtml text, resourceList text, targetType text, targetId text, targetExtra text, privacy text,
    publicShowState integer, address text, latitude real, longitude real, forwardNum integer, createTime integer
  );
  create index if not exists dynamicOf on dynamic (userId);
  create index if not exists dynamicIn on dynamic (communityId, createTime);
  create index if not exists dynamicListed on dynamic (createTime, dynamicId, userId, communityId, categoryName, privacy, publicShowState);
  create table if not exists dynamicLike (
    targetId text, userId text, createTime integer, primary key (targetId, userId)
  );
`

/**
 * Who may see a post, wherever it is asked for: lists, search, its page, its comments, and whoever wants to
 * like, collect, answer or forward it.
 */
export const isVisible = (db: Database, viewer: string, dynamic: Pick<Dynamic, 'userId' | 'communityId' | 'privacy' | 'publicShowState'>) => {
  const { userId: author, communityId, privacy, publicShowState } = dynamic
  if (viewer && viewer === author) return true
  const isMember = () => !!viewer && isInside(db, communityId, viewer)
  if (!publicShowState && !isMember()) return false
  switch (privacy) {
    case 'all': return true
    case 'community-can': return isMember()
    case 'fans-can': return isFollowing(db, viewer, author)
    case 'fans-follow': return isFollowing(db, viewer, author) && isFollowing(db, author, viewer)
    default: return false
  }
}

/** Nothing when it is gone or not for the viewer. */
export const seeDynamic = (db: Database, viewer: string, dynamicId: string) => {
  const dynamic = db.one<Dynamic>('select * from dynamic where dynamicId = ?', dynamicId)
  return dynamic && isVisible(db, viewer, dynamic) ? dynamic : undefined
}

export const findDynamic = (db: Database, viewer: string, dynamicId: string) =>
  seeDynamic(db, viewer, dynamicId) ?? missing('动态')

const deeds = { like: '赞了您的', collect: '收藏了您的', forward: '转发了您的', comment: '评论了您的' }

/** Tells the author what somebody did with a post, with the comment where it was one. */
export const remindAuthor = (
  core: Core, senderId: string, dynamic: Dynamic, action: keyof typeof deeds,
  comment?: { commentId: string; content: string; createTime: number },
) =>
  remind(core, {
    userId: dynamic.userId, senderId, targetType: 'dynamic', action,
    targetId: comment?.commentId ?? dynamic.dynamicId,
    content: `${deeds[action]}${dynamic.categoryName === 'article' ? '文章' : '动态'}${comment ? `: ${comment.content}` : ''}`,
    targetCover: JSON.parse(dynamic.resourceList)[0]?.url ?? '',
    extra: { dynamicId: dynamic.dynamicId },
    createTime: comment?.createTime ?? core.now(),
  })

const count = (db: Database, sql: string, ...values: (string | number)[]) => db.one<{ n: number }>(sql, ...values)!.n

/** Likes of a post or a comment. */
export const likesOf = (db: Database, viewer: string, targetId: string) => ({
  like: count(db, 'select count(*) n from dynamicLike where targetId = ? and userId = ?', targetId, viewer),
  likeNum: count(db, 'select count(*) n from dynamicLike where targetId = ?', targetId),
})

const isHosting = (db: Database, userId: string, now: number) =>
  count(db, `select count(*) n from partySession join party using (partyId)
    where userId = ? and privacy = 'public' and cancelled = 0 and startTime <= ? and endTime > ?`, userId, now, now) > 0

/** A post as one viewer sees it. */
export const dynamicInfo = (core: Core, { userId: viewer, terminal }: Context, dynamic: Dynamic): DynamicInfo => {
  const { db, now } = core
  const { dynamicId, latitude: _latitude, longitude: _longitude, publicShowState: _shown, ...shown } = dynamic
  return {
    ...shown,
    ...brief(findUser(db, dynamic.userId) ?? missing('用户'), now()),
    dynamicId,
    resourceList: JSON.parse(dynamic.resourceList) as Resource[],
    // Where it was written is where its author was.
    address: regionOnly(dynamic.address),
    distance: distanceToPerson(terminal, dynamic),
    ...likesOf(db, viewer, dynamicId),
    collected: Number(hasCollected(db, viewer, 'dynamic', dynamicId)),
    collectNum: collectNum(db, 'dynamic', dynamicId),
    commentNum: count(db, 'select count(*) n from comment where dynamicId = ?', dynamicId),
    progressParty: Number(isHosting(db, dynamic.userId, now())),
  }
}

/** The same as a row of a list, which opens no article. */
export const dynamicRow = (core: Core, context: Context, dynamic: Dynamic): DynamicInfo => {
  const { content, contentHtml, ...info } = dynamicInfo(core, context, dynamic)
  return { ...info, content: beginningOf(content), contentHtml: contentHtml.length > longest.post ? '' : contentHtml }
}

export type NewDynamic = Partial<Omit<Dynamic, 'resourceList' | 'userId'>> & { userId: string; resourceList?: Resource[] }

/** Publishes for somebody; what a request may bring has been checked by then. Answers the post's id. */
export const addDynamic = ({ db, id, now }: Core, { resourceList = [], ...given }: NewDynamic) => {
  const dynamicId = given.dynamicId ?? id()
  const dynamic: Dynamic = {
    communityId: '', categoryName: 'dynamic', type: 'text', title: '', content: wordsOf(given.contentHtml ?? ''),
    contentHtml: '', targetType: '', targetId: '', targetExtra: '', privacy: 'all', publicShowState: 1, address: '',
    latitude: null, longitude: null, forwardNum: 0, createTime: now(), ...given,
    dynamicId,
    resourceList: JSON.stringify(resourceList),
  }
  const isKnown = db.one('select 1 from dynamic where dynamicId = ?', dynamicId)
  db.put('dynamic', { ...dynamic })
  if (!isKnown && (dynamic.targetType === 'dynamic' || dynamic.targetType === 'article')) countForward(db, dynamic.targetId)
  return dynamicId
}

export const countForward = (db: Database, dynamicId: string) =>
  db.run('update dynamic set forwardNum = forwardNum + 1 where dynamicId = ?', dynamicId)
