import { describe, expect, it } from 'vitest'
import { decode, parseAddress, resolveRoute, tidyAddress } from './address'

describe('addresses', () => {
  it.each([
    ['/pages/party/index', {}],
    ['/pages/party/index?', {}],
    ['/pages/party/index??partyId=1&sessionId=2', { partyId: '1', sessionId: '2' }],
    ['/pages/party/index?partyId=1?', { partyId: '1' }],
    ['/pages/webview/index?url=a=b?c&flag', { url: 'a=b?c', flag: '' }],
    ['/pages/x?ids[]=1&ids[]=2&of[]=3', { ids: '1,2', of: '3' }],
    ['/pages/x?name=%E4%BD%A0 好', { name: '%E4%BD%A0 好' }],
  ])('reads %s', (address, query) => {
    expect(parseAddress(address).query).toEqual(query)
    expect(parseAddress(tidyAddress(address)).query).toEqual(query)
  })

  it.each([
    ['accountList?a=1', '/pages/user/wallet/withDraw/accountList?a=1'],
    ['../title/index', '/pages/user/wallet/title/index'],
    ['pages/my/index', '/pages/my/index'],
    ['/pages/my/index?x=../y', '/pages/my/index?x=../y'],
  ])('finds %s from the page that names it', (route, found) => {
    expect(resolveRoute(route, '/pages/user/wallet/withDraw/index')).toBe(found)
  })

  it('shows text that is not encoded as it came', () => {
    expect(['%E4%BD%A0', '100%', undefined].map(decode)).toEqual(['你', '100%', ''])
  })
})
