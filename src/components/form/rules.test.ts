import { expect, it } from 'vitest'
import { findFault, givenAnswers } from './rules'

const form = { realName: '林满', phone: '13800000003', email: '', weixin: '', formItem: [] }
const row = (name: string, required: string | number, value = '') =>
  ({ name, required, value, tips: '', type: 'custom' }) as const

it.each([
  [{ realName: '', phone: '' }, [], '请填写您的姓名'],
  [{ phone: '' }, [], '请填写您的手机'],
  [{ phone: '1380000000' }, [], '手机号输入错误'],
  [{}, [row('城市', '0'), row('年龄', '1'), row('职业', 1)], '请填写年龄'],
  [{}, [row('年龄', 1, 'null')], '请填写年龄'],
  [{}, [row('城市', 0), row('年龄', 1, '30')], undefined],
])('finds the first fault: %j %j', (given, rows, message) => {
  expect(findFault({ ...form, ...given }, [...rows])?.message).toBe(message)
})

it('shows only answers that say something, from text or from a list', () => {
  const answers = [{ name: '年龄', value: '30' }, { name: '城市', value: '' }]
  expect(givenAnswers(JSON.stringify(answers))).toEqual([answers[0]])
  expect(givenAnswers(answers)).toEqual([answers[0]])
  for (const odd of [undefined, '', '{', 'null', '{"a":1}', '[null,7]']) expect(givenAnswers(odd)).toEqual([])
})
