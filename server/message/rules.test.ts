import { expect, it } from 'vitest'
import { as, serve } from '../testing'
import { createUser } from '../user/user'
import { notify } from './notice'
import { ruleOf } from './rules'

it.each([
  ['party', 'enroll-apply', 'party'],
  ['party-session', 'member-remove', 'party'],
  ['party', 'collect', 'collect'],
  ['party', 'question', 'comment-or-reply'],
  ['dynamic-comment', 'like', 'like'],
  ['schedule', 'hour1', 'hour1'],
  ['user', 'follow', 'follow'],
  ['community', 'enroll-apply', undefined],
])('files a notice about %s, %s under %s', (targetType, action, rule) => {
  expect(ruleOf(targetType, action)).toBe(rule)
})

it('pushes nothing that somebody has turned off, and keeps it among their reminders', async () => {
  const { core } = serve('empty')
  const [host, guest] = core.transaction(() => [createUser(core, {}).userId, createUser(core, {}).userId]) as [string, string]
  const pushed: unknown[] = []
  core.onNotice(({ kind }) => kind === 'push-receive' && pushed.push(kind))
  const apply = () => core.transaction(() =>
    notify(core, { userId: host, senderId: guest, targetType: 'party', action: 'enroll-apply', targetId: '1', content: '申请加入' }))
  const me = as(core, host)
  const flip = (ruleId: string) => me.post('/api/user/update-info-setting', { ruleId })
  const reminders = () => core.db.all('select 1 from reminder where userId = ?', host).length

  apply()
  expect([pushed.length, reminders()]).toEqual([1, 1])
  await flip('party')
  expect((await me.get('/api/user/info-setting')).data).toContainEqual({ ruleId: 'party', state: 0 })
  apply()
  expect([pushed.length, reminders()]).toEqual([1, 2])
  await flip('party')
  apply()
  expect(pushed.length).toBe(2)
})
