/*
 * Walks the real-name and host reviews through sending in, refusal, sending in again and approval,
 * over the same endpoints that the app and the operator use. `start` gives each test a fresh
 * server and one person, with helpers to send the form and to decide. The steps build on each
 * other, because every answer depends on the state the previous call left.
 */
import { expect, it } from 'vitest'
import type { HostAuthInfo, RealNameInfo } from '@contracts/user'
import { settings } from '../settings'
import { as, serve } from '../testing'
import { people } from '../user/people'
import { verifiedName } from './authentication'

const start = (index: number) => {
  const { core } = serve()
  const { userId } = people[index]
  const me = as(core, userId)
  // Without this row the picture would not count as uploaded, and every form would be refused for
  // its photos.
  core.db.insert('object', { key: 'card.png', size: 1, createTime: 0 })
  const picture = `${settings.storagePath}card.png`
  // Ends in a small x, so the tests also show that the check character may be lower case.
  const form = { realName: '周岩', idNumber: '11010519491231002x', idFront: picture, idBack: picture }
  return {
    core, userId, me, picture, form,
    send: (more: object = {}) => me.post('/api/user/auth/real', { ...form, ...more }),
    decide: (kind: string, body: object) => me.post(`/local/review/${kind}/${userId}`, body),
    info: async () => (await me.get('/api/user/auth/real-info')).data as RealNameInfo,
  }
}

it('makes a name known only once it was found true, and then for good', async () => {
  const { core, userId, me, send, decide, info } = start(3)
  const name = async () => ((await me.get('/api/user/phone-real')).data as { realName: string }).realName
  // Each entry spoils one field of a good form. The second swaps the final x for a 1, which no
  // longer fits the other 17 digits; the last points to a picture that was not uploaded here.
  for (const wrong of [{ realName: '' }, { idNumber: '110105194912310021' }, { idFront: '' }, { idBack: 'https://elsewhere.example/a.png' }]) {
    expect((await send(wrong)).code).toBe(500)
  }
  expect((await info()).realState).toBe('0')

  expect((await send()).code).toBe(200)
  // While the review is waiting the name stays empty and a second form is refused.
  expect([await name(), (await send()).code]).toEqual(['', 500])
  await decide('real-name', { reason: '照片模糊' })
  expect(await info()).toMatchObject({ realState: '-1', comment: '照片模糊' })
  expect(() => verifiedName(core, userId)).toThrow()

  expect((await send()).code).toBe(200)
  // Sending in again after a refusal puts the state back to "1" and clears the old reason.
  expect(await info()).toMatchObject({ realState: '1', comment: '' })
  expect((await me.get('/local/reviews')).data).toMatchObject([{ kind: 'real-name', id: userId, subject: '实名认证：周岩' }])
  await decide('real-name', { isPassed: true })
  expect([await name(), verifiedName(core, userId)]).toEqual(['周岩', '周岩'])
  // Once verified, neither a late refusal nor a new form may change anything.
  expect((await decide('real-name', { reason: '又看了一遍' })).code).toBe(500)
  expect((await send({ realName: '别人' })).code).toBe(500)
  expect(JSON.stringify(await as(core).get(`/api/home-page/user/${userId}`))).not.toContain('周岩')
})

it('takes a host who is a member and has a name, with nobody else\'s card', async () => {
  const { core, userId, me, picture, form, send, decide, info } = start(3)
  const apply = (more: object = {}) => me.post('/api/user/auth/master', { idHand: picture, ...more })
  expect((await apply()).msg).toBe('请先激活Zorvi会员')
  core.db.run('update user set zorviMember = 1 where userId = ?', userId)
  expect((await apply()).msg).toBe('请先进行实名认证')
  await send()
  expect((await apply({ idHand: '' })).code).toBe(500)
  // A name sent along with the host application is accepted but ignored, as the next line shows.
  // The real name is still under review here, which is enough to apply.
  expect((await apply({ ...form, realName: '别人' })).code).toBe(200)
  expect([(await info()).realName, (await apply()).code]).toEqual(['周岩', 500])

  // Applying may run ahead of the real-name review, but approval may not.
  expect((await decide('host', { isPassed: true })).msg).toBe('请先审核实名认证')
  await decide('real-name', { isPassed: true })
  await decide('host', { reason: '看不清证件号' })
  const host = async () => (await me.get('/api/user/auth/master-info')).data as HostAuthInfo
  expect(await host()).toMatchObject({ masterState: '-1', comment: '看不清证件号' })
  await apply()
  expect(await host()).toMatchObject({ masterState: '1', comment: '' })
  await decide('host', { isPassed: true })
  expect((await me.get('/api/user/auth/state')).data).toMatchObject({ realState: '2', masterState: '2' })
})
