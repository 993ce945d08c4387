// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { mounted } from '../mounted'
import LoadFailed from './LoadFailed.vue'

/**
 * A refusal as the tests use it: the HTTP status is 200 all the same, and only the `code` in the
 * body says no.
 */
const refused = (code: number) => ({ statusCode: 200, data: { code, msg: '仅圈主可操作' } })

// An `undefined` here means that no such element is drawn. With 401 the general words stand
// instead of the `msg` that came along.
it.each([
  ['for others only', refused(403), '仅圈主可操作', undefined],
  ['refused for now', refused(500), '仅圈主可操作', '重新加载'],
  ['waiting for a login', refused(401), '加载失败', '重新加载'],
  ['a lost connection', { errMsg: 'lost' }, undefined, '重新加载'],
])('offers another try only where it can help: %s', async (_, error, reason, button) => {
  const { host, find } = await mounted(LoadFailed, { error })
  expect([host.querySelector('p')?.textContent, find('button')?.textContent]).toEqual([reason, button])
})
