import { ref } from 'vue'
import type { DynamicComment, DynamicReply } from '@contracts/dynamic'
import { dynamicApi } from '@/api/dynamicApi'
import { turnCounted } from '@/common/toggle'
import { isOn } from '@/common/utils'
import { usePager, type Pager } from '@/components/list'

export const replyPage = 5

export interface CommentRow extends DynamicComment {
  /** How many of its replies are shown. */
  showIndex: number
}

/** What can be answered; a reply knows its comment. */
export type Answered = (DynamicComment | DynamicReply) & { commentId: string; replyId?: string }

export const orders = [
  { title: '热门', field: 'like', sort: 'desc' },
  { title: '正序', field: 'createTime', sort: 'asc' },
  { title: '倒序', field: 'createTime', sort: 'desc' },
]

/** What the line below a comment's replies says; nothing while they need no folding. */
export const foldLine = ({ replyNum, showIndex }: Pick<CommentRow, 'replyNum' | 'showIndex'>) => {
  if (replyNum <= replyPage) return ''
  return replyNum > showIndex ? `展开${replyNum - showIndex}条回复` : '收起回复内容'
}

/** The comments of a post, with their replies. */
export const useThread = (dynamicId: () => string) => {
  const order = ref(1)

  const comments: Pager<CommentRow> = usePager<CommentRow>(
    async (pageNum, pageSize) => {
      const { field, sort } = orders[order.value]!
      const answer = await dynamicApi.getCommentList({ dynamicId: dynamicId(), pageNum, pageSize, field, sort, posterOnly: false })
      const list = answer.list.map((row) => {
        // Unfolded replies stay so while there are no others.
        const { replyList, showIndex = 0, replyNum } = comments.find(row.commentId) ?? {}
        const isUnfolded = replyList && showIndex > replyPage && replyNum === row.replyNum
        return { ...row, ...(isUnfolded ? { replyList, showIndex } : { showIndex: replyPage }) }
      })
      return { ...answer, list }
    },
    { key: 'commentId' },
  )

  const choose = async (index: number) => {
    const former = order.value
    order.value = index
    await comments.refresh()
    // What stands there is still in its former order.
    if (comments.error && order.value === index) order.value = former
  }

  const reading = new Set<string>()
  const readReplies = async (commentId: string, pageNum = 1) => {
    if (reading.has(commentId)) return
    reading.add(commentId)
    try {
      const { list, total } = await dynamicApi.getReplyList({ commentId, pageNum, pageSize: replyPage })
      const row = comments.find(commentId)
      if (!row) return
      const held = pageNum > 1 ? row.replyList : []
      row.replyList = [...held, ...list.filter(({ replyId }) => !held.some((reply) => reply.replyId === replyId))]
      row.showIndex = replyPage * pageNum
      row.replyNum = Number(total)
    } finally {
      reading.delete(commentId)
    }
  }

  const turnFold = ({ commentId, replyNum, showIndex, replyList }: CommentRow) =>
    readReplies(commentId, replyNum > showIndex ? Math.ceil(replyList.length / replyPage) + 1 : 1)

  const like = async (shown: CommentRow) => {
    const { commentId } = shown
    const read = async () => {
      const now = (await comments.ask(commentId)) ?? shown
      return [now.like, now.likeNum] as const
    }
    const [isLiked, likeNum] = await turnCounted(!isOn(shown.like), read, () => dynamicApi.setCommentLike({ id: commentId }))
    const row = comments.find(commentId)
    if (row) Object.assign(row, { like: isLiked, likeNum })
  }

  const removeComment = async ({ commentId }: CommentRow) => {
    await dynamicApi.delComment({ id: commentId })
    comments.remove(commentId)
  }

  const removeReply = async ({ commentId }: CommentRow, { replyId }: DynamicReply) => {
    await dynamicApi.delReply({ id: replyId })
    void readReplies(commentId)
  }

  return { order, comments, choose, readReplies, turnFold, like, removeComment, removeReply }
}

export type Thread = ReturnType<typeof useThread>
