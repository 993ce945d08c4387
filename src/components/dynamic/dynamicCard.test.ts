// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { DynamicInfo } from '@contracts/dynamic'
import { communityApi } from '@/api/communityApi'
import { dynamicApi } from '@/api/dynamicApi'
import { userApi } from '@/api/userApi'
import { go } from '@/common/navigation'
import { storage } from '@/platform/storage'
import { mounted } from '../mounted'
import dynamicCard from './dynamicCard.vue'

/**
 * Mock factories are hoisted above the imports, so the function they hand out has to be hoisted as
 * well or it would not exist yet.
 */
const readForwarded = vi.hoisted(() =>
  vi.fn(async () => ({ siteId: '5', name: '看见与听见', avatar: '', communityNum: 3, partyNum: 6 })))
vi.mock('./forwarded', () => ({ readForwarded }))

/**
 * A complete record of a plain text post; a test passes just the fields that matter to it, and
 * these win over the defaults.
 */
const post = (more: Partial<DynamicInfo> = {}) => ({
  dynamicId: '9', userId: '1', nickname: '小林', avatar: '', createTime: 0, privacy: 'all', categoryName: 'dynamic', type: 'text',
  title: '', content: '今天的晚霞', contentHtml: '', resourceList: [], targetType: '', targetId: '', targetExtra: '', address: '',
  like: 0, likeNum: '0', collected: 0, collectNum: 0, forwardNum: 0, commentNum: 0, ...more,
})
const open = vi.fn(() => Promise.resolve())
const like = vi.fn(async () => {})
/**
 * The answers of the right to share have two numbers; the last test varies `member` to get a
 * refusal.
 */
const mayForward = vi.fn(async () => ({ member: 0, state: 1 }))

// The clock is faked before a card is mounted, so that timers started while mounting are under the
// test's control too.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  storage.set('token', 't')
  storage.set('userInfo', { userId: '7' })
  vi.spyOn(go, 'navigateTo').mockImplementation(open)
  vi.spyOn(userApi, 'getUserAvatarList').mockResolvedValue([])
  vi.spyOn(dynamicApi, 'setLike').mockImplementation(like)
  vi.spyOn(communityApi, 'getShareAuth').mockImplementation(mayForward)
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})
/**
 * Moves the faked clock on by 50 ms and lets pending promises run in between, which a plain
 * advance of the timers would not do.
 */
const settle = () => vi.advanceTimersByTimeAsync(50)

it('opens its page, and counts a like once the backend has taken it', async () => {
  const dataInfo = post()
  const { tap, find } = await mounted(dynamicCard, { dataInfo })
  await settle()
  await tap('p', '晚霞')
  expect(open).toHaveBeenCalledWith('/pages/dynamic/index', '?dynamicId=9')
  // A turn reads the post before it flips anything, so the test decides here what the backend
  // holds at that moment.
  const read = vi.spyOn(dynamicApi, 'getDynamic').mockResolvedValue(post() as DynamicInfo)
  // The request fails once, and the card's record has to stay at 0 likes rather than run ahead of
  // the backend.
  like.mockRejectedValueOnce({ errMsg: 'lost' })
  await tap('button', '点赞')
  await settle()
  expect(dataInfo).toMatchObject({ like: 0, likeNum: '0' })
  expect(find('button', '点赞')).toBeTruthy()
  // The lost one had counted: a second would take it back.
  read.mockResolvedValue({ ...post(), like: 1, likeNum: 1 } as DynamicInfo)
  // The post now reads as liked already, so this tap takes over the number 1 without sending
  // anything.
  await tap('button', '点赞')
  await settle()
  expect(dataInfo).toMatchObject({ like: 1, likeNum: 1 })
  // The one call is the lost one from before.
  expect(like).toHaveBeenCalledTimes(1)
})

it('is only looked at on a community’s preview', async () => {
  const { tap, host } = await mounted(dynamicCard, { dataInfo: post({ progressParty: 1 }), isDisplay: true, isManage: true })
  await settle()
  // Presses all four buttons and the text, each of which would do something on a normal card.
  for (const word of ['转发', '评论', '点赞', '收藏']) await tap('button', word)
  await tap('p', '晚霞')
  await settle()
  // No page opened, no like sent and no right asked for, in that order.
  expect([open, like, mayForward].map((call) => call.mock.calls.length)).toEqual([0, 0, 0])
  expect(host.querySelector('.manage')).toBeTruthy()
  expect(host.textContent).not.toContain('活动进行中')
})

// A site shows its card in both modes but loses the post's words in the preview; a group purchase
// in the preview shows neither.
it.each([
  ['site', false, true, '今天的晚霞'],
  ['site', true, true, ''],
  ['pintuan', true, false, ''],
] as const)('shows a forwarded %s (preview: %s)', async (targetType, isDisplay, hasCard, words) => {
  const { host } = await mounted(dynamicCard, { dataInfo: post({ type: 'forward', targetType, targetId: '5' }), isDisplay })
  await settle()
  expect(Boolean(host.querySelector('.share-content'))).toBe(hasCard)
  expect(host.textContent?.includes('看见与听见')).toBe(hasCard)
  expect(host.querySelector('.post > div > p')?.textContent ?? '').toBe(words)
})

it('reads what it forwards again when that has failed', async () => {
  // Fails a single time, so the tap on the failure message gets the default answer with the site's
  // name.
  readForwarded.mockRejectedValueOnce({ errMsg: 'lost' })
  const { host, tap } = await mounted(dynamicCard, { dataInfo: post({ type: 'forward', targetType: 'site', targetId: '5' }) })
  await settle()
  await tap('p', '加载失败')
  await settle()
  expect(host.textContent).toContain('看见与听见')
})

// The post's own community is asked first, then the owner of what it forwards. An empty id is
// skipped, as in the first two rows, and in the last row both are 8, which makes one question
// instead of two.
it.each([
  ['community', '3', '', { communityId: '3' }, ['3']],
  ['party', '5', '', { partyId: '5', communityId: '8' }, ['8']],
  ['party', '5', '7', { partyId: '5', communityId: '8' }, ['7', '8']],
  ['party', '5', '8', { partyId: '5', communityId: '8' }, ['8']],
] as const)('asks for the right to pass on a forwarded %s %s of community "%s" before the sheet opens', async (targetType, targetId, communityId, object, asked) => {
  readForwarded.mockResolvedValue(object as never)
  // Only the last one says no.
  mayForward.mockImplementation(async (...[id]: unknown[]) => ({ member: Number(id !== asked.at(-1)), state: 1 }))
  const { tap } = await mounted(dynamicCard, { type: 'detail', dataInfo: post({ type: 'forward', targetType, targetId, communityId }) })
  await tap('button', '转发')
  await settle()
  expect(mayForward.mock.calls.map((call: unknown[]) => call[0])).toEqual(asked)
  // The last community asked refuses, so the sheet must stay closed although an earlier one may
  // have agreed.
  expect(document.querySelector('[role=dialog]')).toBeNull()
})
