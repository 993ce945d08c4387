/*
 * Tests the people and numbers of a community through its HTTP routes, on the seeded first
 * community. Changes are made with `join`, `leave` or plain SQL, and the figures are then read
 * back as the owner would see them. Each test starts its own server through `serve`.
 */
import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { MyCommunity } from '@contracts/community'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { join, leave } from './joining'
import { communities } from './seed'

it('names who runs a community to everybody, and its numbers to them alone', async () => {
  const { core } = serve()
  const { communityId, ownerId, memberIds } = communities[0]!
  // The seed's first member is expected to be an admin, the second a plain member.
  const [deputy, member] = memberIds as [string, string]
  const [stranger, owner] = [as(core), as(core, ownerId)]

  const { data } = await stranger.post('/api/community/member/quanzhu-admin-list', { communityId, pageNum: 1, pageSize: 100 })
  expect((data as { list: { userId: string }[] }).list.map(({ userId }) => userId)).toEqual([ownerId, deputy])

  // A plain member is turned away from the numbers just as a stranger would be; the refusal is
  // told by its message.
  expect((await as(core, member).get(`/api/community/count-info/${communityId}`)).msg).toBe('非管理权限!')
  const { msg, data: numbers } = await owner.get(`/api/community/count-info/${communityId}`)
  expect(msg).toBe('success')
  // `memberIds` leaves out the owner, hence the one more.
  expect(numbers).toMatchObject({ memberNum: memberIds.length + 1, todayMemberNum: 0, lastWeekMemberNum: 0 })
})

it('counts as taking part who came, and as lost who was a member yesterday', async () => {
  const { core } = serve()
  const { communityId, ownerId, memberIds } = communities[0]!
  const owner = as(core, ownerId)
  const figures = async () => {
    const { list } = (await owner.post('/api/user/community/manage-list', { pageNum: 1, pageSize: 50 })).data as PageResult<MyCommunity>
    const { partyJoinNum, todayMemberNum } = list.find((row) => row.communityId === communityId)!
    return { partyJoinNum, todayMemberNum }
  }
  const before = await figures()
  const joined = core.db.one<{ joinId: string }>(
    'select joinId from signUp join party using (partyId) where communityId = ? and state = 1', communityId)!
  // Any state but 1 drops the application out of the count; the row itself stays.
  core.db.run('update signUp set state = -3 where joinId = ?', joined.joinId)
  expect((await figures()).partyJoinNum).toBe(before.partyJoinNum - 1)

  // Somebody who is neither owner nor member, since joining must add a new person for the count to
  // move.
  const guest = people.find(({ userId }) => userId !== ownerId && !memberIds.includes(userId))!.userId
  join(core, guest, { communityId, feeDuration: '', form: '{}' })
  expect((await figures()).todayMemberNum).toBe(before.todayMemberNum + 1)
  // Joined and gone on the same day comes to nothing: up one, then down one.
  leave(core, communityId, guest)
  expect((await figures()).todayMemberNum).toBe(before.todayMemberNum)
  // This member joined before today, so leaving takes the day's figure one below where it began.
  // It is a balance, not a count of arrivals.
  leave(core, communityId, memberIds[1]!)
  expect((await figures()).todayMemberNum).toBe(before.todayMemberNum - 1)
  // Coming back on the same day cancels the loss, and the figure is where it started.
  join(core, memberIds[1]!, { communityId, feeDuration: '', form: '{}' })
  expect((await figures()).todayMemberNum).toBe(before.todayMemberNum)
})

it('follows several people at once, and never ends a follow', async () => {
  const { core } = serve()
  const { ownerId, memberIds } = communities[0]!
  const [fan, other] = [memberIds[3]!, memberIds[4]!]
  core.db.run('delete from follow where userId = ?', fan)
  // The list also holds the fan's own id and one that nobody has; neither may end up as a follow.
  const follow = () => as(core, fan).post('/api/user/batch-follow', { ids: [ownerId, other, fan, 'nobody'].join(',') })
  await follow()
  // Sent twice on purpose: the second call must neither add rows again nor turn the follows off.
  await follow()
  expect(core.db.all('select targetId from follow where userId = ? order by targetId', fan)).toEqual(
    [ownerId, other].sort().map((targetId) => ({ targetId })))
})
