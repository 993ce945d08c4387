import { expect, it } from 'vitest'
import { hostPage } from './host'

it.each([
  [0, '2', '2', 'authId/tamsel'],
  ['1', '0', '0', 'authId/index?source=masterAuth'],
  [1, '0', '-1', 'authId/index?source=masterAuth'],
  [1, 0, 1, 'authMaster/upload'],
  [1, '0', '2', 'authMaster/upload'],
  [1, '1', '2', 'authMaster/result'],
  [1, '-1', '-1', 'authMaster/result'],
])('leads a host (member %j, host %j, name %j) to %s', (juzhuActive, masterState, realState, page) => {
  expect(hostPage({ juzhuActive, masterState, realState }).join('?')).toBe(`/pages/my/setting/${page}`)
})
