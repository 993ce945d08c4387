import { expect, it } from 'vitest'
import type { Core } from '../core'
import { as, serve } from '../testing'
import { HOUR, scene, signUp } from './states/scene'
import { meet } from '../meet'

/** A dinner with a host and two guests; a stranger stays outside. */
const dinner = () => {
  const { core } = serve('empty')
  const found = core.transaction(() => {
    const { host, guest, partyId, sessionId } = scene(core)
    const [other, stranger] = ['小吴', '路人'].map((nickname) => meet(core, { nickname }).userId)
    for (const userId of [guest.userId, other]) signUp(core, userId, { sessionId })
    return { host: host.userId, guest: guest.userId, other, stranger, partyId, sessionId }
  })
  const end = () => core.setClock(core.db.one<{ endTime: number }>('select endTime from partySession')!.endTime + HOUR)
  return { core, end, ...found }
}

const picture = { type: 'image', url: 'https://example.com/a.jpg', name: 'a.jpg', scaling: '3,4' }
const stars = { total: 4, environment: 5, prepare: 4, procedure: 3, atmosphere: 5 }

it('takes a rating of a session once, after its end, from those who were there', async () => {
  const { core, end, host, guest, other, stranger, partyId, sessionId } = dinner()
  const review = { sessionId, content: '汤很好喝', resourceList: [picture], ...stars }
  const rate = async (userId: string, given = {}) => (await as(core, userId).post('/api/party/comment/create', { ...review, ...given })).msg
  expect(await rate(guest)).toBe('场次结束后才能评价')
  end()
  expect(await rate(stranger)).toBe('仅该场次成员可操作')
  expect(await rate(guest, { prepare: 6 })).toBe('请选择1至5星')
  expect(await rate(guest, { content: ' ' })).toBe('评价内容不能为空')
  expect(await rate(guest, { resourceList: Array(4).fill(picture) })).toBe('最多上传3张图片')
  const toRate = async () => (await as(core, guest).get('/api/v2/user/party/badge-remind')).data
  expect(await toRate()).toMatchObject({ notRecommend: 1 })
  // Again for want of an answer, with other stars at last.
  for (const procedure of [5, 5, 3]) expect(await rate(guest, { requestKey: 'a', procedure })).toBe('success')
  expect(await toRate()).toMatchObject({ notRecommend: 0 })
  expect(await rate(guest)).toBe('您已评价过该场次')
  expect(await rate(other, { total: 5 })).toBe('success')

  const summary = (await as(core).get(`/api/party/comment/${partyId}`)).data
  expect(summary).toMatchObject({ total: 4.5, procedure: 3, commentNum: 2, sessionNum: 1, totalSession: 1, completeSession: '1', userId: host })
  const { list } = (await as(core).post('/api/party/comment/detail', { partyId, userId: host })).data as { list: object[] }
  expect(list).toMatchObject([{ userId: other, good: 1 }, { userId: guest, content: '汤很好喝', resourceList: [picture] }])
  const told = (await as(core, host).post('/api/info/comment-remind-list')).data as { list: object[] }
  expect(told.list).toMatchObject([{ senderId: other }, { senderId: guest, extra: JSON.stringify({ partyId }) }])
})

it('takes ratings of several people all or not at all, and nobody rates themselves', async () => {
  const { core, end, host, guest, other, stranger, partyId, sessionId } = dinner()
  end()
  const rate = async (targetUserId: string, given = {}) =>
    (await as(core, guest).post('/api/party/comment/member-create', { sessionId, targetUserId, total: 5, tag: '守时', content: '好', ...given })).msg
  expect(await rate(guest)).toBe('不能选择自己')
  expect(await rate(`${host},${stranger}`)).toBe('所选用户不是该场次成员')
  expect(await rate(host, { total: 0 })).toBe('请选择1至5星')
  expect(await rate(host, { total: 3 })).toBe('标签不存在')
  for (const total of [4, 5]) expect(await rate(host, { requestKey: 'a', total })).toBe('success')
  expect(await rate(`${other},${host}`)).toBe('选择中有成员已评价')

  const own = async () => ((await as(core, guest).post('/api/party/comment/session-list', { partyId })).data as { list: object[] }).list
  expect(await own()).toMatchObject([{ member: '1', commentSession: '0', commentAllMember: '0' }])
  expect(await rate(other, { total: 2, tag: '' })).toBe('success')
  // A correction reaches nobody whom another rating has judged.
  expect(await rate(`${host},${other}`, { requestKey: 'a', total: 4 })).toBe('选择中有成员已评价')
  expect(await own()).toMatchObject([{ commentSession: '0', commentAllMember: '1' }])

  const { list } = (await as(core).post('/api/party/comment/session-member-comment', { sessionId })).data as { list: object[] }
  expect(list).toMatchObject([
    { userId: host, total: 5, commentNum: 1, tagList: [{ tag: '守时', num: 1, good: 1 }] },
    { userId: guest, commentNum: 0 },
    { userId: other, total: 2, tagList: [] },
  ])
  expect((await as(core).get(`/api/home-page/party/${partyId}`)).data).toMatchObject({ favorableRate: '100%' })
})

it('shows what guests wrote when signing up to the host only', async () => {
  const { core, host, guest, other, sessionId } = dinner()
  core.db.run('update signUp set form = ? where userId = ?', JSON.stringify({ realName: '周', phone: '139' }), guest)
  const rows = async (userId: string) =>
    ((await as(core, userId).post('/api/session/member-list', { sessionId })).data as { list: object[] }).list
  expect(await rows(host)).toMatchObject([{ role: 'master' }, { userId: guest, form: { phone: '139' } }, { userId: other }])
  for (const viewer of [guest, other, '']) expect(JSON.stringify(await rows(viewer))).not.toContain('"139"')
})

it('takes complaints about people of a session from people of it, once it has begun', async () => {
  const { core, end, host, guest, stranger, sessionId } = dinner()
  const complain = async (by: string, targetUserId: string, who: Core = core) =>
    (await as(who, by).post('/api/complain/party-member-create', { sessionId, targetUserId, content: '吵', resourceList: [picture], userId: host })).msg
  expect(await complain(guest, host)).toBe('场次开始后才能投诉')
  end()
  expect(await complain(stranger, host)).toBe('仅该场次成员可操作')
  expect(await complain(guest, stranger)).toBe('所选用户不是该场次成员')
  expect(await complain(guest, host)).toBe('success')
  expect(core.db.all('select userId, targetId, sessionId, content from complaint')).toEqual([{ userId: guest, targetId: host, sessionId, content: '吵' }])
})
