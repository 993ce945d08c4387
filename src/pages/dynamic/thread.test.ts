import { afterEach, expect, it, vi } from 'vitest'
import { dynamicApi } from '@/api/dynamicApi'
import type { DynamicComment, DynamicReply } from '@contracts/dynamic'
import { foldLine, useThread } from './thread'

const reply = (number: number) => ({ replyId: `r${number}`, content: String(number) }) as DynamicReply
const replies = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, place) => reply(first + place))

const setUp = async (replyNum: number) => {
  const comment = { commentId: 'c1', like: 0, likeNum: '3', replyNum, replyList: replies(1, Math.min(5, replyNum)) } as unknown as DynamicComment
  vi.spyOn(dynamicApi, 'getCommentList').mockImplementation(async () => ({ list: [{ ...comment }], total: 1, pages: 1 }))
  const read = vi.spyOn(dynamicApi, 'getReplyList').mockImplementation(async ({ pageNum }) => ({
    list: replies(Number(pageNum) * 5 - 4, Math.min(Number(pageNum) * 5, replyNum)), total: replyNum, pages: 3,
  }))
  const thread = useThread(() => 'd1')
  await thread.comments.loadMore()
  return { thread, read, row: () => thread.comments.rows[0]! }
}
afterEach(() => void vi.restoreAllMocks())

it('unfolds the replies five at a time, and folds them again', async () => {
  const { thread, row } = await setUp(12)
  const seen = [[foldLine(row()), row().replyList.length]]
  for (let tap = 0; tap < 3; tap++) {
    await thread.turnFold(row())
    seen.push([foldLine(row()), row().replyList.slice(0, row().showIndex).length])
  }
  expect(seen).toEqual([['展开7条回复', 5], ['展开2条回复', 10], ['收起回复内容', 12], ['展开7条回复', 5]])
})

it('leaves replies unfolded when the comments are read again, unless there are others', async () => {
  const { thread, row } = await setUp(12)
  await thread.turnFold(row())
  await thread.comments.renew()
  expect([foldLine(row()), row().replyList.length]).toEqual(['展开2条回复', 10])
  row().replyNum = 11
  await thread.comments.renew()
  expect([foldLine(row()), row().replyList.length]).toEqual(['展开7条回复', 5])
})

it.each([[0, ''], [5, ''], [6, '展开1条回复']])('with %i replies the fold line says %j', (replyNum, line) => {
  expect(foldLine({ replyNum, showIndex: 5 })).toBe(line)
})

it('takes one reply page at a time, and none for a comment that went meanwhile', async () => {
  const { thread, read, row } = await setUp(12)
  const { commentId } = row()
  const taps = [thread.turnFold(row()), thread.turnFold(row())]
  vi.spyOn(dynamicApi, 'delComment').mockResolvedValue()
  await thread.removeComment(row())
  await Promise.all(taps)
  expect(read).toHaveBeenCalledTimes(1)
  expect(thread.comments.find(commentId)).toBeUndefined()
  expect(thread.comments.total).toBe(0)
})

it('keeps the order that is shown when another could not be read', async () => {
  const { thread } = await setUp(0)
  vi.spyOn(dynamicApi, 'getCommentList').mockRejectedValueOnce({ errMsg: 'lost' })
  await thread.choose(0)
  expect(thread.order.value).toBe(1)
  await thread.choose(0)
  expect(thread.order.value).toBe(0)
  expect(dynamicApi.getCommentList).toHaveBeenLastCalledWith(expect.objectContaining({ field: 'like', sort: 'desc', pageNum: 1 }))
})
