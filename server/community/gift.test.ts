/*
 * Runs gifts of membership through the HTTP routes of a served core, from giving to taking up.
 * `begin` gives each test its own core, a giver who owns the community and two people outside it.
 * Where time or prices matter, a test moves the clock or changes the tables directly between
 * calls.
 */
import { expect, it } from 'vitest'
import type { CommunityInviteInfo } from '@contracts/community'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { communities } from './seed'

/**
 * The tests count on the first demo community selling a month for 20.00 and on the second offering
 * "free".
 */
const [paid, free] = communities
const isOutside = ({ memberIds, ownerId }: typeof paid) => ({ userId }: { userId: string }) => ![...memberIds, ownerId].includes(userId)

const begin = (community = paid, feeDuration = 'month') => {
  const { core } = serve()
  // Neither of them may belong to the community already, or the membership checks would start from
  // the wrong state. Each carries both the userId and the calls made in their name.
  const [receiver, stranger] = people.filter(isOutside(community)).map(({ userId }) => ({ userId, ...as(core, userId) }))
  const giver = as(core, community.ownerId)
  // Passing undefined as the caller picks the giver, which lets a test change only the fields.
  const give = (caller = giver, fields = {}) =>
    caller.post('/api/community/invite', { communityId: community.communityId, targetUserId: receiver.userId, feeDuration, ...fields })
  return { core, receiver, stranger, giver, give }
}

it('a given membership is for one person, once', async () => {
  const { receiver, stranger, giver, give } = begin()
  const { recordId } = (await give()).data as { recordId: string }
  const look = async (caller = receiver) => (await caller.get(`/api/community/invite-info/${recordId}`)).data as CommunityInviteInfo | null
  expect(await look()).toMatchObject({ state: 0, feeAmount: '20.00', communityId: paid.communityId })
  // For anybody but the giver and the receiver the gift doesn't exist.
  expect(await look(stranger)).toBeNull()

  const takeUp = async (caller: Pick<typeof receiver, 'post'>) => (await caller.post('/api/community/invite-join', { id: recordId })).msg
  expect(await takeUp(stranger)).toBe('赠送资格不存在')
  // The giver does find the gift, and is stopped by a check of their own.
  expect(await takeUp(giver)).toBe('这是您赠送的邀请资格')
  const isMember = async () => (await receiver.get(`/api/community/member/check/${paid.communityId}`)).data
  expect(await isMember()).toBe(0)
  await takeUp(receiver)
  expect(await isMember()).toBe(1)
  // The second attempt must be told that the gift is used, not that it is missing or expired.
  expect(await takeUp(receiver)).toBe('赠送资格已使用')
  expect(await look()).toMatchObject({ state: 1 })
})

it('a gift can be looked at when its community sells no such time any more, or is gone', async () => {
  const { core, receiver, give } = begin()
  const { recordId } = (await give()).data as { recordId: string }
  const look = async () => (await receiver.get(`/api/community/invite-info/${recordId}`)).data
  // A gift keeps no price of its own, so the amount shown follows the fee table.
  core.db.run("update communityFee set price = 0 where feeDuration = 'month'")
  expect(await look()).toMatchObject({ state: 0, feeAmount: '0.00' })
  core.db.run('update community set isDismissed = 1 where communityId = ?', paid.communityId)
  expect(await look()).toMatchObject({ state: -1 })
})

it('asks whoever takes up a gift for name and phone, not what applicants are asked', async () => {
  const { core, receiver, give } = begin()
  core.db.run("update community set formState = 1, formItem = ?", JSON.stringify([{ name: '走过山路吗', required: '1' }]))
  const { recordId } = (await give()).data as { recordId: string }
  // All three attempts use the same gift: the two refused ones must leave it open, or the last
  // couldn't succeed.
  const takeUp = async (fields = {}) =>
    (await receiver.post('/api/community/invite-join', { id: recordId, form: { realName: '林', phone: '13900000001', formItem: '[]', ...fields } })).msg
  expect(await takeUp({ formItem: '{' })).toBe('报名表单格式不正确')
  expect(await takeUp({ phone: '' })).toBe('请填写您的手机')
  expect(await takeUp()).toBe('success')
})

it('a gift ends after three days', async () => {
  const { core, receiver, give } = begin(free, 'free')
  const { recordId } = (await give()).data as { recordId: string }
  // Three days to the millisecond is already too late, since a gift is open only while its
  // expireTime lies ahead of now.
  core.setClock(core.now() + 3 * 24 * 3_600_000)
  expect((await receiver.get(`/api/community/invite-info/${recordId}`)).data).toMatchObject({ state: -1, feeAmount: '0.00' })
  expect((await receiver.post('/api/community/invite-join', { id: recordId })).msg).toBe('已过期')
})

it('only managers give, to others, and only what is sold there', async () => {
  const { receiver, give } = begin()
  // The owner is both caller and target here.
  expect((await give(undefined, { targetUserId: paid.ownerId })).msg).toBe('不能赠送给自己')
  expect((await give(receiver)).msg).toBe('暂无赠送权限')
  // The community exists and the giver may give; only the duration is wrong.
  expect((await give(undefined, { feeDuration: 'free' })).msg).toBe('请选择套餐')
})
