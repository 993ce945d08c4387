/*
 * Reads dynamics and their comments and replies, and sends the viewer's actions on them. The calls
 * follow the nesting: a dynamic's id fetches its comments, and a comment's id fetches its replies.
 */
import type { ById, Id, Resource } from '@contracts/common'
import type { DynamicComment, DynamicInfo, DynamicReply } from '@contracts/dynamic'
import type { CollectType } from '@contracts/user'
import { getBy, list, make, post } from './calls'

/**
 * Holds the part shared by setComment and setReply, each of which adds the ids of what is
 * answered. Inside this module it hides the DOM type of the same name.
 */
interface Comment {
  content: string
  /**
   * Required, so text without attachments still needs an empty array.
   */
  resourceList: Resource[]
}

export const dynamicApi = {
  /** Nothing when it is gone or not for the viewer. */
  getDynamic: getBy<DynamicInfo | null>('/api/home-page/dynamic/'),
  setLike: post<ById>('/api/dynamic/like'),
  setCollect: post<{ sourceId: Id; sourceType: CollectType }>('/api/user/collect/doCollect'),
  getCommentList: list<DynamicComment, { dynamicId: Id; posterOnly: boolean }>(
    '/api/home-page/dynamic-comment-list',
  ),
  getReplyList: list<DynamicReply, { commentId: Id }>('/api/home-page/dynamic-reply-list'),
  setComment: make<Comment & { dynamicId: Id }>('/api/dynamic/comment'),
  /** `replyId` is empty when the comment itself is answered. */
  setReply: make<Comment & { commentId: Id; replyId: Id }>('/api/dynamic/comment-reply'),
  setCommentLike: post<ById>('/api/dynamic/comment-like'),
  delComment: post<ById>('/api/dynamic/delete-comment'),
  delReply: post<ById>('/api/dynamic/delete-reply'),
  setComplain: make<ById>('/api/dynamic/complain'),
  delDynamic: post<ById>('/api/dynamic/delete'),
}
