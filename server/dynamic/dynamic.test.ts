import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { DynamicComment, DynamicInfo } from '@contracts/dynamic'
import { people } from '../user/people'
import { as, serve } from '../testing'

const feed = async (caller: ReturnType<typeof as>, filters: object = { type: 'lately' }) =>
  (await caller.post('/api/find/dynamic-list', { pageNum: 1, pageSize: 100, ...filters })).data as PageResult<DynamicInfo>

it('opens every post of the square to a visitor, with its comments', async () => {
  const { core } = serve()
  const visitor = as(core)
  const { list } = await feed(visitor)
  expect(list.length).toBeGreaterThan(15)
  for (const row of list) {
    expect((await visitor.get(`/api/home-page/dynamic/${row.dynamicId}`)).data).toEqual(row)
    const comments = await visitor.post('/api/home-page/dynamic-comment-list', { dynamicId: row.dynamicId, pageNum: 1, pageSize: 10 })
    expect((comments.data as PageResult<DynamicComment>).total).toBe(row.commentNum)
  }
  expect(list.filter(({ privacy }) => privacy !== 'all')).toEqual([])
  expect((await feed(as(core, people[2].userId))).total).toBeGreaterThan(list.length)
})
