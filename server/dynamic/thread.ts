import { dynamicApi } from '@/api/dynamicApi'
import type { DynamicReply } from '@contracts/dynamic'
import { rightsIn } from '../community/rights'
import type { Core, Family } from '../core'
import { remind } from '../message/reminders'
import { refuse } from '../refusal'
import { hasBlocked } from '../user/blocks'
import { findUser } from '../user/user'
import { list, needed, paged, text } from '../values'
import { findDynamic, likesOf, remindAuthor, seeDynamic, type Dynamic } from './dynamic'
import { picture } from './publish'

interface Comment {
  commentId: string
  dynamicId: string
  userId: string
  content: string
  /** As JSON. */
  resourceList: string
  createTime: number
}

interface Reply extends Omit<Comment, 'dynamicId'> {
  replyId: string
  /** Whose reply is answered; empty when it is the comment. */
  targetUserId: string
}

const orders: Record<string, string> = {
  like: '(select count(*) from dynamicLike where targetId = commentId)',
  createTime: 'createTime',
}

export const removeComment = ({ db }: Core, commentId: string) => {
  db.run('delete from dynamicLike where targetId = ?', commentId)
  db.run('delete from commentReply where commentId = ?', commentId)
  db.run('delete from comment where commentId = ?', commentId)
}

export type NewComment = Pick<Comment, 'dynamicId' | 'userId' | 'content'> & Partial<Comment>

export const addComment = ({ db, id, now }: Core, given: NewComment) => {
  const commentId = id()
  db.insert('comment', { commentId, resourceList: '[]', createTime: now(), ...given })
  return commentId
}

export const addReply = ({ db, id, now }: Core, given: Pick<Reply, 'commentId' | 'userId' | 'content'> & Partial<Reply>) => {
  const replyId = id()
  db.insert('commentReply', { replyId, targetUserId: '', resourceList: '[]', createTime: now(), ...given })
  return replyId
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

  const nicknameOf = (userId: string) => findUser(db, userId)?.nickname ?? ''

  const repliesTo = (commentId: string) =>
    db.all<Reply>('select * from commentReply where commentId = ? order by createTime, replyId', commentId)

  const shownReply = ({ replyId, userId, targetUserId, content, resourceList }: Reply): DynamicReply => ({
    replyId, userId, targetUserId, content,
    nickname: nicknameOf(userId),
    targetNickname: nicknameOf(targetUserId),
    resourceList: JSON.parse(resourceList),
  })

  const findComment = (viewer: string, commentId: string) => {
    const comment = db.one<Comment>('select * from comment where commentId = ?', commentId) ?? refuse('评论不存在')
    return { comment, dynamic: findDynamic(db, viewer, comment.dynamicId) }
  }

  api.on(dynamicApi.getCommentList, { open: true }, ({ userId: viewer, body }) => {
    const dynamic = seeDynamic(db, viewer, text(body.dynamicId))
    const order = orders[text(body.field)] ?? orders.createTime
    const direction = text(body.sort) === 'desc' ? 'desc' : 'asc'
    const comments = !dynamic ? [] : db.all<Comment>(
      `select * from comment where dynamicId = ? order by ${order} ${direction}, createTime, commentId`, dynamic.dynamicId)
    return paged(body, comments, ({ commentId, userId, content, resourceList, createTime }) => {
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
    if ([author, answered].some((person) => hasBlocked(db, person, userId))) refuse('对方已将你加入黑名单，无法评论')
    if (!communityId) return
    const { isMember, mayComment } = rightsIn(core, communityId, userId)
    if (!isMember) refuse('请先加入该社群')
    if (!mayComment) refuse('您暂无该权限')
  }

  const written = (body: { content?: unknown; resourceList?: unknown }, longest: number) => {
    const content = needed(body.content, '评论不能为空')
    if (content.length > longest) refuse(`评论最多${longest}字`)
    return { content, resourceList: JSON.stringify(list(body.resourceList).slice(0, 1).map(picture)) }
  }

  const tell = (userId: string, senderId: string, { dynamicId }: Dynamic, action: string, targetId: string, content: string) =>
    remind(core, { userId, senderId, targetType: 'dynamic-comment', action, targetId, content, extra: { dynamicId } })

  api.on(dynamicApi.setComment, ({ userId, body }) => {
    const dynamic = findDynamic(db, userId, text(body.dynamicId))
    refuseSilenced(userId, dynamic)
    const comment = written(body, 1000)
    const commentId = addComment(core, { dynamicId: dynamic.dynamicId, userId, ...comment })
    remindAuthor(core, userId, dynamic, 'comment', commentId, comment.content)
  })

  api.on(dynamicApi.setReply, ({ userId, body }) => {
    const { comment, dynamic } = findComment(userId, text(body.commentId))
    const answered = repliesTo(comment.commentId).find(({ replyId }) => replyId === text(body.replyId))
    if (body.replyId && !answered) refuse('回复不存在')
    const listener = (answered ?? comment).userId
    refuseSilenced(userId, dynamic, listener)
    const reply = written(body, 150)
    const replyId = addReply(core, { commentId: comment.commentId, userId, targetUserId: answered?.userId ?? '', ...reply })
    tell(listener, userId, dynamic, 'reply', replyId, `回复了您的评论: ${reply.content}`)
  })

  api.on(dynamicApi.delComment, ({ userId, body }) => {
    const comment = db.one<Comment>('select * from comment where commentId = ?', text(body.id))
    if (comment?.userId !== userId) return refuse('只能删除自己的评论')
    removeComment(core, comment.commentId)
  })

  api.on(dynamicApi.delReply, ({ userId, body }) => {
    if (!db.run('delete from commentReply where replyId = ? and userId = ?', text(body.id), userId)) refuse('只能删除自己的回复')
  })

  api.on(dynamicApi.setCommentLike, ({ userId, body }) => {
    const { comment, dynamic } = findComment(userId, text(body.id))
    if (!toggleLike(core, userId, comment.commentId)) return
    tell(comment.userId, userId, dynamic, 'like', comment.commentId, '赞了您的评论')
  })
}

/** Answers whether it is liked now. */
export const toggleLike = ({ db, now }: Core, userId: string, targetId: string) => {
  if (db.run('delete from dynamicLike where targetId = ? and userId = ?', targetId, userId)) return false
  db.insert('dynamicLike', { targetId, userId, createTime: now() })
  return true
}
