// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { userApi } from '@/api/userApi'
import { go } from '@/common/navigation'
import { storage } from '@/platform/storage'
import { mounted } from '../mounted'
import ageSex from './ageSex.vue'
import avatarSex from './avatarSex.vue'
import { firstTags } from './people'

const info = (userId: string, more = {}) => ({
  userId, nickname: `n${userId}`, avatar: `/${userId}.jpg`, sex: 'male' as const, age: 30,
  realState: 0, zorviMember: 0, masterState: 0, inviteCode: '', ...more,
})

/** Who was asked for, and how to answer. */
const asked: { id: string | number; answer: (list: ReturnType<typeof info>[]) => void; fail: (why: object) => void }[] = []
const open = vi.fn(() => Promise.resolve())

// Answers are kept for a moment; each test begins long after the one before.
let start = Date.parse('2025-06-01')

beforeEach(() => {
  vi.useFakeTimers({ now: (start += 60_000) })
  asked.length = 0
  open.mockClear()
  vi.spyOn(go, 'navigateTo').mockImplementation(open)
  vi.spyOn(userApi, 'getUserAvatarList').mockImplementation(
    (id) => new Promise((answer, fail) => asked.push({ id, answer, fail })),
  )
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
})
/** Long enough for what is asked together to be sent. */
const settle = () => vi.advanceTimersByTimeAsync(10)

it('shows the person of a reused row, and drops the late answer for the former one', async () => {
  const avatar = await mounted(avatarSex, { dataInfo: { userId: '1', avatar: '' } })
  const badges = await mounted(ageSex, { userId: '1' }, ['change'])
  await vi.advanceTimersByTimeAsync(210)
  avatar.props.dataInfo = { userId: '2', avatar: '' }
  badges.props.userId = '2'
  await settle()
  // Picture and badges are asked for once.
  expect(asked.map(({ id }) => id)).toEqual(['1', '2'])

  asked[1]!.answer([info('2', { sex: 'female', age: 20 })])
  await settle()
  asked[0]!.answer([info('1')])
  await settle()
  expect(avatar.find<HTMLImageElement>('img')?.getAttribute('src')).toBe('/2.jpg')
  expect(badges.host.textContent).toBe('20')
  expect(badges.events).toMatchObject([['change', { userId: '2' }]])

  avatar.props.dataInfo = { userId: '3', avatar: '' }
  badges.props.userId = '3'
  await settle()
  expect(avatar.find('img')).toBeUndefined()
  expect(badges.host.textContent).toBe('保密')
})

it('shows the default picture when nothing is known, and tries again when the list is read again', async () => {
  const { props, host } = await mounted(avatarSex, { dataInfo: { userId: '1', avatar: '' } })
  await vi.advanceTimersByTimeAsync(210)
  asked[0]!.fail({ errMsg: 'lost' })
  await settle()
  expect(host.querySelector('img')?.getAttribute('src')).toBe('/static/img/default/avatar.jpg')
  props.dataInfo = { userId: '1', avatar: '' }
  await settle()
  asked[1]!.answer([info('1', { zorviMember: 1, realState: 1 })])
  await settle()
  expect([...host.querySelectorAll('img')].map((image) => image.getAttribute('src'))).toEqual([
    '/1.jpg',
    '/static/img/common/auth_icon.png',
  ])
})

it('asks nothing about a system sender and leads nowhere from it', async () => {
  const { tap, host } = await mounted(avatarSex, { userId: '-1', dataInfo: { userId: '5', avatar: '/5.jpg' } })
  await vi.advanceTimersByTimeAsync(300)
  expect(host.querySelector('img')?.getAttribute('src')).toBe('/static/img/default/avatar.jpg')
  await tap('.avatar-sex')
  expect(asked).toEqual([])
  expect(open).not.toHaveBeenCalled()
})

it.each([
  [{ dataInfo: { userId: '1', senderId: '2', avatar: '' } }, '/pages/user/index', '?userId=2'],
  [{ userId: '1', communityId: '9', existsCard: '0' }, '/pages/user/index', '?userId=1'],
  [{ userId: '1', communityId: '9', existsCard: 1 }, '/pages/community/card/view', '?userId=1&communityId=9'],
])('leads to the person: %j', async (props, route, query) => {
  const { tap, host } = await mounted(avatarSex, { ...props, isShowSex: false })
  const around = vi.fn()
  host.addEventListener('click', around)
  await tap('.avatar-sex')
  expect(open).toHaveBeenCalledWith(route, query)
  expect(around).not.toHaveBeenCalled()
})

it.each([
  [{ sex: 'secrecy', age: 30 }, '保密', 0],
  [{ sex: 'male', age: 0 }, '', 1],
  [{ sex: 'female', age: 24, zorviMember: 1, realState: 1 }, '24', 3],
])('shows sex, age and what the person is: %j', async (more, text, icons) => {
  const { host, tap } = await mounted(ageSex, { userId: '1' })
  await vi.advanceTimersByTimeAsync(110)
  asked[0]!.answer([info('1', more)])
  await settle()
  expect([host.textContent, host.querySelectorAll('img').length]).toEqual([text, icons])
  if (icons < 3) return
  await tap('[aria-label=实名认证]')
  expect(open).not.toHaveBeenCalled()
  storage.set('userInfo', { userId: '7' })
  await tap('[aria-label=实名认证]')
  expect(open).toHaveBeenCalledWith('/pages/my/setting/authId/result', '?userId=1')
})

it('names the first three tags', () => {
  expect(firstTags('徒步,咖啡,摄影,桌游')).toBe('徒步·咖啡·摄影')
  expect(firstTags()).toBe('')
})
