import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { communities } from './seed'

it('names who runs a community to everybody, and its numbers to them alone', async () => {
  const { core } = serve()
  const { communityId, ownerId, memberIds } = communities[0]!
  const [deputy, member] = memberIds as [string, string]
  const [stranger, owner] = [as(core), as(core, ownerId)]

  const { data } = await stranger.post('/api/community/member/quanzhu-admin-list', { communityId, pageNum: 1, pageSize: 100 })
  expect((data as { list: { userId: string }[] }).list.map(({ userId }) => userId)).toEqual([ownerId, deputy])

  expect((await as(core, member).get(`/api/community/count-info/${communityId}`)).msg).toBe('非管理权限!')
  const { msg, data: numbers } = await owner.get(`/api/community/count-info/${communityId}`)
  expect(msg).toBe('success')
  expect(numbers).toMatchObject({ memberNum: memberIds.length + 1, todayMemberNum: 0, lastWeekMemberNum: 0 })
})

it('follows several people at once, and never ends a follow', async () => {
  const { core } = serve()
  const { ownerId, memberIds } = communities[0]!
  const [fan, other] = [memberIds[3]!, memberIds[4]!]
  core.db.run('delete from follow where userId = ?', fan)
  const follow = () => as(core, fan).post('/api/user/batch-follow', { ids: [ownerId, other, fan, 'nobody'].join(',') })
  await follow()
  await follow()
  expect(core.db.all('select targetId from follow where userId = ? order by targetId', fan)).toEqual(
    [ownerId, other].sort().map((targetId) => ({ targetId })))
})
