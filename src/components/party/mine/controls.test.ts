import { expect, it } from 'vitest'
import type { MyPartyInfo } from '@contracts/party'
import { leftControls, rightControls } from './controls'

const texts = (row: object, isWithin = false) =>
  [leftControls, rightControls].map((controls) =>
    controls({ commentState: '1', commentAllMember: '1', multiSession: '0', price: '0', ...row } as MyPartyInfo, isWithin)
      .map(({ text, badge, hasDot }) => `${text}${badge ?? ''}${hasDot ? '•' : ''}`).join(' ')).join(' | ')

const host = { role: 'master', joinState: '1' }
const guest = { role: 'member', joinState: '1' }

it.each<[object, string, string?]>([
  [{ ...host, sessionState: '2', unHandleNum: 1 }, '邀请 成员• | 关闭'],
  [{ ...host, sessionState: '3' }, '成员 | 完成'],
  [{ ...host, sessionState: '1', commentState: '0', commentAllMember: '0' }, '成员评价 对局评价 | 删除记录'],
  [{ ...host, sessionState: '-2' }, ' | 删除记录'],
  [{ ...guest, sessionState: '2' }, '邀请 成员 | 申请退出'],
  [{ ...guest, sessionState: '2', price: '35' }, '邀请 成员 | '],
  [{ ...guest, sessionState: '1', commentState: '0' }, '成员 对局评价 | ', '成员 对局评价 | 删除记录'],
  [{ ...guest, sessionState: '2', joinState: '0' }, ' | 取消报名'],
  [{ ...guest, sessionState: '2', joinState: '-2' }, ' | 删除记录'],
  [{ ...guest, sessionState: '2', joinState: '-10' }, ' | 关闭'],
  [{ ...host, multiSession: '1', totalJoinRecord: 12, sessionState: '' }, '12场 > | 多场次管理 >', ' | '],
  [{ ...guest, multiSession: '1', totalJoinRecord: 2, sessionState: '' }, '2场 > | ', ' | '],
])('%j offers "%s"', (row, expected, within = expected) => {
  expect(texts(row)).toBe(expected)
  expect(texts(row, true)).toBe(within)
})
