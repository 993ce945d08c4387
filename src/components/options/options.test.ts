// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { go } from '@/common/navigation'
import { mounted } from '../mounted'
import ColumnChoice from './ColumnChoice.vue'
import type { Prerequisites } from './options'
import popupReal from './popupReal.vue'
import tagRadio from './tagRadio.vue'

const open = vi.spyOn(go, 'navigateTo').mockImplementation(() => Promise.resolve())
beforeEach(() => open.mockClear())

const list = [{ title: '免费', key: 0 }, { title: '收费', key: '1' }]

it.each([
  ['a verified member', { realState: '2', zorviMember: 1 }, true, '收费', ['1'], false],
  ['a verified person', { realState: 2, zorviMember: 0 }, true, '收费', [], true],
  ['somebody unknown', {}, true, '收费', [], true],
  ['the free option', {}, true, '免费', [0], false],
  ['a locked switch', { realState: '2', zorviMember: 1 }, false, '收费', [], false],
  ['a locked switch without the steps', {}, false, '收费', [], true],
])('the paid option and %s', async (_who, realInfo, isDisabled, chip, chosen, asks) => {
  const { tap, events, find } = await mounted(tagRadio, { list, realInfo, isDisabled }, ['input'])
  await tap('[role=radio]', chip)
  expect(events.map(([, key]) => key)).toEqual(chosen)
  expect(Boolean(find('[role=dialog]'))).toBe(asks)
})

it('the paid option waits for an answer that is on its way', async () => {
  const answers: ((state?: Prerequisites) => void)[] = []
  const realInfo = () => new Promise<Prerequisites | undefined>((answer) => answers.push(answer))
  const { tap, events, find } = await mounted(tagRadio, { list, realInfo }, ['input'])
  const answer = async (state?: Prerequisites) => {
    answers.shift()!(state)
    await new Promise((resolve) => setTimeout(resolve))
  }
  await tap('[role=radio]', '收费')
  await tap('[role=radio]', '免费')
  await answer({ realState: '2', zorviMember: 1 })
  expect(events).toEqual([['input', 0]])
  await tap('[role=radio]', '收费')
  await answer()
  expect(events.splice(0)).toEqual([['input', 0], ['input', '1']])
  await tap('[role=radio]', '收费')
  expect(find('[role=dialog]')).toBeUndefined()
  await answer({ realState: '2', zorviMember: 0 })
  expect(events).toEqual([])
  expect(find('[role=dialog]')?.textContent).toContain('前往激活')
})

it.each([
  ['0', '/pages/my/setting/authId/index'],
  ['', '/pages/my/setting/authId/index'],
  [1, '/pages/my/setting/authId/result'],
  ['-1', '/pages/my/setting/authId/result'],
  [undefined, undefined],
])('goes on with the authentication in state %j', async (realState, page) => {
  const { tap, events } = await mounted(popupReal, { value: true, dataInfo: { realState } }, ['input'])
  await tap('button', '前往认证')
  expect(events).toEqual([['input', false]])
  expect(open.mock.calls.map(([route]) => route)).toEqual(page ? [page] : [])
})

it('goes down through the regions to one that holds no other', async () => {
  const [town, village] = [{ id: '3', name: '临安区', children: [{ id: '4', name: '青山湖街道' }] }, { id: '5', name: '滨江区' }]
  const record = { data: [{ id: '1', name: '浙江省', children: [{ id: '2', name: '杭州市', children: [town, village] }] }, { id: '6', name: '澳门' }] }
  const { tap, events } = await mounted(ColumnChoice, { record, none: '不限' }, ['choose'])
  for (const name of ['浙江省', '杭州市', '临安区', '青山湖街道', '浙江省', '杭州市', '滨江区', '澳门', '不限']) await tap('button', name)
  expect(events.map(([, region]) => region)).toEqual([town.children![0], village, { id: '6', name: '澳门' }, undefined])
})
