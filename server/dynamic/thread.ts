/*
 * Stores comments and their replies under posts, serves them as paged lists and handles writing,
 * deleting and liking. The handlers work out whether the viewer may see the post or speak under
 * it, then call the exported helpers, which write rows, send reminders and check no rights
 * themselves. A reply knows only its comment, so its post is found through the comment row. Likes
 * sit in dynamicLike under a plain targetId, which for a comment is its commentId.
 */
import { dynamicApi } from '@/api/dynamicApi'
import type { DynamicReply } from '@contracts/dynamic'
import { longest } from '@contracts/lengths'
import { rightsIn } from '../community/rights'
import type { Core, Family } from '../core'
import { remind } from '../message/reminders'
import { missing, refuse } from '../refusal'
import { picture } from '../resources'
import { hasBlocked } from '../user/blocks'
import { findUser } from '../user/user'
import { list, paged, text } from '../values'
import { findDynamic, likesOf, remindAuthor, seeDynamic, type Dynamic } from './dynamic'

interface Comment {
  commentId: string
  dynamicId: string
  userId: string
  content: string
  /** As JSON. */
  resourceList: string
  createTime: number
}

/**
 * Has no dynamicId: going from a reply to its post means reading the comment first.
 */
interface Reply extends Omit<Comment, 'dynamicId'> {
  replyId: string
  /** Whose reply is answered; empty when it is the comment. */
  targetUserId: string
}

/** Else by time. */
const orders = new Map([['like', '(select count(*) from dynamicLike where targetId = commentId)']])

/**
 * Does not ask who is deleting; the caller must have settled that. The comment goes last because
 * delComment returns early once that row is gone: if an earlier statement fails, the comment is
 * still there and a second call can finish the work.
 */
export const removeComment = ({ db }: Core, commentId: string) => {
  db.run('delete from dynamicLike where targetId = ?', commentId)
  db.run('delete from commentReply where commentId = ?', commentId)
  db.run('delete from comment where commentId = ?', commentId)
}

export type NewComment = Pick<Comment, 'dynamicId' | 'userId' | 'content'> & Partial<Comment>

/** Says something under a post; its author is told. */
export const addComment = (core: Core, given: NewComment) => {
  const { db, id, now } = core
  // What the caller gives overrides the defaults, so setComment can bring its own commentId. A key
  // given as undefined would override its default too.
  const comment = { commentId: id(), resourceList: '[]', createTime: now(), ...given }
  db.insert('comment', comment)
  // The post must exist, which setComment makes sure of with findDynamic before it calls this.
  const dynamic = db.one<Dynamic>('select * from dynamic where dynamicId = ?', comment.dynamicId)!
  remindAuthor(core, comment.userId, dynamic, 'comment', comment)
  return comment.commentId
}

/** Tells the writer of a comment, or of a reply to it. */
const tell = (core: Core, { dynamicId }: Comment, deed: Omit<Parameters<typeof remind>[1], 'targetType'>) =>
  remind(core, { ...deed, targetType: 'dynamic-comment', extra: { dynamicId } })

export type NewReply = Pick<Reply, 'userId' | 'content'> & Partial<Reply>

/** Answers a comment, or with `targetUserId` somebody's reply to it. */
export const addReply = (core: Core, commentId: string, given: NewReply) => {
  const { db, id, now } = core
  // commentId is spread last, so the argument wins over any commentId inside `given`.
  const reply = { replyId: id(), targetUserId: '', resourceList: '[]', createTime: now(), ...given, commentId }
  db.insert('commentReply', reply)
  const comment = db.one<Comment>('select * from comment where commentId = ?', commentId)!
  const { userId: senderId, replyId: targetId, targetUserId, content, createTime } = reply
  // Exactly one person is told. If A wrote the comment and C answers B's reply, targetUserId is B
  // and only B hears of it; with an empty targetUserId the reminder goes to A.
  tell(core, comment, {
    userId: targetUserId || comment.userId, senderId, action: 'reply', targetId, content: `回复了您的评论: ${content}`, createTime,
  })
}

/** The comments of a post, each with its replies. */
export const thread: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists comment (
      commentId text primary key, dynamicId text, userId text, content text, resourceList text, createTime integer
    );
    create index if not exists commentOn on comment (dynamicId, createTime);
    create table if not exists commentReply (
      replyId text primary key, commentId text, userId text, targetUserId text, content text, resourceList text,
      createTime integer
    );
    create index if not exists replyTo on commentReply (commentId, createTime);
  `)

  // A person who is not found gets an empty name, so one lost user does not break the whole list.
  const nicknameOf = (userId: string) => findUser(db, userId)?.nickname ?? ''

  // replyId settles replies of the same createTime, which keeps their order the same from one page
  // request to the next.
  const repliesTo = (commentId: string) =>
    db.all<Reply>('select * from commentReply where commentId = ? order by createTime, replyId', commentId)

  const shownReply = ({ replyId, userId, targetUserId, content, resourceList }: Reply): DynamicReply => ({
    replyId, userId, targetUserId, content,
    nickname: nicknameOf(userId),
    targetNickname: nicknameOf(targetUserId),
    resourceList: JSON.parse(resourceList),
  })

  // For calls that act on a comment: a lost comment ends the call here, and its post is looked up
  // on behalf of the viewer. The lists use seeDynamic instead and answer with an empty page.
  const findComment = (viewer: string, commentId: string) => {
    const comment = db.one<Comment>('select * from comment where commentId = ?', commentId) ?? missing('评论')
    return { comment, dynamic: findDynamic(db, viewer, comment.dynamicId) }
  }

  api.on(dynamicApi.getCommentList, { open: true }, ({ userId: viewer, body }) => {
    const dynamic = seeDynamic(db, viewer, text(body.dynamicId))
    // Order and direction are pasted into the SQL because a placeholder cannot stand for either.
    // The request only picks among fixed strings; an unknown field means createTime, and whatever
    // is not "desc" means asc.
    const order = orders.get(text(body.field)) ?? 'createTime'
    const direction = text(body.sort) === 'desc' ? 'desc' : 'asc'
    // The direction applies to the first sort key only. With field "like" and sort "desc",
    // comments with 0, 3 and 0 likes come as 3, 0, 0, the two equal ones oldest first. posterOnly
    // is applied before paging, so pages are cut from the filtered list.
    const comments = !dynamic ? [] : db.all<Comment>(
      `select * from comment where dynamicId = ? order by ${order} ${direction}, createTime, commentId`, dynamic.dynamicId)
      .filter(({ userId }) => !body.posterOnly || userId === dynamic.userId)
    return paged(body, comments, ({ commentId, userId, content, resourceList, createTime }) => {
      // All replies are read once, for both the count and the preview: with 8 replies replyNum is
      // 8 and replyList holds the 5 oldest. getReplyList serves the full list.
      const replies = repliesTo(commentId)
      return {
        commentId, userId, content, createTime,
        nickname: nicknameOf(userId),
        avatar: findUser(db, userId)?.avatar ?? '',
        resourceList: JSON.parse(resourceList),
        ...likesOf(db, viewer, commentId),
        replyNum: replies.length,
        replyList: replies.slice(0, 5).map(shownReply),
      }
    })
  })

  api.on(dynamicApi.getReplyList, { open: true }, ({ userId: viewer, body }) => {
    const comment = db.one<Comment>('select * from comment where commentId = ?', text(body.commentId))
    const isShown = comment && seeDynamic(db, viewer, comment.dynamicId)
    return paged(body, isShown ? repliesTo(comment.commentId) : [], shownReply)
  })

  /** Who may not speak here, or to this person. */
  const refuseSilenced = (userId: string, { communityId, userId: author }: Dynamic, answered = author) => {
    // Under a plain comment `answered` defaults to the post's author; for a reply both the author
    // and the person answered must not have blocked the writer.
    if ([author, answered].some((person) => hasBlocked(db, person, userId))) refuse('对方已将你加入黑名单，无法评论')
    // Membership and the right to comment matter only for posts that belong to a community.
    if (!communityId) return
    const { isMember, mayComment } = rightsIn(core, communityId, userId)
    if (!isMember) refuse('请先加入该社群')
    if (!mayComment) refuse('您暂无该权限')
  }

  const written = (body: { content?: unknown; resourceList?: unknown }, most: number) => {
    const content = text(body.content) || refuse('评论不能为空')
    // A text of exactly `most` passes. length counts UTF-16 units, so many emoji count as two.
    if (content.length > most) refuse(`评论最多${most}字`)
    // Cut to one entry before `picture` runs, so further entries are dropped without being looked
    // at.
    return { content, resourceList: JSON.stringify(list(body.resourceList).slice(0, 1).map(picture)) }
  }

  // The row must carry newId(), because `stands` looks for the comment under that id. All
  // refusals, including those in `written`, come before addComment inserts anything.
  api.on(dynamicApi.setComment, { stands: (id) => db.one('select 1 from comment where commentId = ?', id) }, ({ userId, body, newId }) => {
    const dynamic = findDynamic(db, userId, text(body.dynamicId))
    refuseSilenced(userId, dynamic)
    addComment(core, { commentId: newId(), dynamicId: dynamic.dynamicId, userId, ...written(body, longest.comment) })
  })

  api.on(dynamicApi.setReply, { stands: (id) => db.one('select 1 from commentReply where replyId = ?', id) }, ({ userId, body, newId }) => {
    const { comment, dynamic } = findComment(userId, text(body.commentId))
    // Searched among this comment's replies only, so a replyId that belongs to another comment
    // counts as missing.
    const answered = repliesTo(comment.commentId).find(({ replyId }) => replyId === text(body.replyId))
    if (body.replyId && !answered) missing('回复')
    refuseSilenced(userId, dynamic, (answered ?? comment).userId)
    addReply(core, comment.commentId, { replyId: newId(), userId, targetUserId: answered?.userId ?? '', ...written(body, longest.reply) })
  })

  api.on(dynamicApi.delComment, ({ userId, body }) => {
    const comment = db.one<Comment>('select * from comment where commentId = ?', text(body.id))
    if (!comment) return
    if (comment.userId !== userId) refuse('只能删除自己的评论')
    removeComment(core, comment.commentId)
  })

  api.on(dynamicApi.delReply, ({ userId, body }) => {
    const id = text(body.id)
    // The delete matches only the person's own reply. If the id still exists afterwards, it is
    // somebody else's; an id that never existed or is already gone passes quietly.
    db.run('delete from commentReply where replyId = ? and userId = ?', id, userId)
    if (db.one('select 1 from commentReply where replyId = ?', id)) refuse('只能删除自己的回复')
  })

  api.on(dynamicApi.setCommentLike, ({ userId, body }) => {
    const { comment } = findComment(userId, text(body.id))
    // Taking a like back ends here, so only a new like sends a reminder.
    if (!toggleLike(core, userId, comment.commentId)) return
    tell(core, comment, {
      userId: comment.userId, senderId: userId, action: 'like', targetId: comment.commentId, content: '赞了您的评论',
    })
  })
}

/** Answers whether it is liked now. */
export const toggleLike = ({ db, now }: Core, userId: string, targetId: string) => {
  // The delete doubles as the test: if it removed a row, there was a like and it is now gone.
  // Otherwise one is inserted, so calling twice restores the first state.
  if (db.run('delete from dynamicLike where targetId = ? and userId = ?', targetId, userId)) return false
  db.insert('dynamicLike', { targetId, userId, createTime: now() })
  return true
}
