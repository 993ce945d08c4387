import { beforeEach, describe, expect, it, vi } from 'vitest'
import { forwardApi } from '@/api/forwardApi'
import { isInstalled } from '@/platform/apps'
import { share } from '@/platform/share'
import { showModal, showToast } from '@/runtime'
import { getShare } from './share'

vi.mock('@/api/configApi', () => ({ configApi: {} }))
vi.mock('@/api/forwardApi', () => ({
  forwardApi: {
    setPartyForward: vi.fn(async () => {}),
    setUserForward: vi.fn(async () => {}),
    setDynamicForward: vi.fn(async () => {}),
    setWishForward: vi.fn(async () => {}),
  },
}))
vi.mock('@/platform/apps', () => ({ isInstalled: vi.fn() }))
vi.mock('@/platform/share', () => ({ share: vi.fn() }))
vi.mock('@/runtime', () => ({ showModal: vi.fn(), showToast: vi.fn(async () => {}) }))

const card = (type: string) => ({ link: 'https://velmora.example/a', image: '/a.png', id: '7', type })
const counts = () =>
  Object.entries(forwardApi).flatMap(([name, post]) => vi.mocked(post).mock.calls.map(([body]) => [name, body]))

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.mocked(share).mockResolvedValue()
})

describe('sharing a card', () => {
  it.each([
    ['party', 'source=share&type=party&partyId=7', 'setPartyForward'],
    ['party-session', 'source=share&type=partySession&sessionId=7', undefined],
    ['party_Wish', 'source=share&type=partyWish&groupId=7', 'setWishForward'],
    ['dynamic', 'source=share&type=dynamic&dynamicId=7', 'setDynamicForward'],
    ['userHome', 'source=share&type=userHome&userId=7', 'setUserForward'],
    ['community', 'source=share&type=community&communityId=7', undefined],
    ['site', 'source=share&type=site&siteId=7', undefined],
    ['pintuan', '', undefined],
  ])('of type %s to WeChat names its mini-program page and counts it where counted', async (type, query, counter) => {
    await getShare('wx-pyq', card(type))
    vi.runAllTimers()
    const path = `/pages/index/index${query && `?${query}`}`
    expect(share).toHaveBeenCalledWith(
      expect.objectContaining({
        provider: 'weixin',
        scene: 'timeline',
        kind: 'web',
        title: 'Velmora',
        summary: '不开心?来Velmora!',
        miniProgram: expect.objectContaining({ path }),
      }),
    )
    expect(showToast).toHaveBeenCalledWith('分享成功')
    expect(counts()).toEqual(counter ? [[counter, { id: '7' }]] : [])
  })

  it.each([
    ['qq-friend', 'party', 'image'],
    ['wx-friend', 'forward', 'image'],
    ['wx-friend', 'party', 'web'],
  ])('through %s, a %s goes out as %s', async (channel, type, kind) => {
    await getShare(channel, card(type))
    expect(share).toHaveBeenCalledWith(expect.objectContaining({ kind, scene: 'session' }))
  })

  it('that fails counts nothing and says why', async () => {
    vi.mocked(share).mockRejectedValue(new Error('not shared'))
    vi.mocked(isInstalled).mockReturnValueOnce(true).mockReturnValueOnce(false)
    await getShare('qq-zone', card('party'))
    expect(showToast).toHaveBeenCalledWith('分享失败')
    await getShare('qq-zone', card('party'))
    expect(showModal).toHaveBeenCalledWith(
      expect.objectContaining({ content: '未安装QQ客户端或版本过低', showCancel: false }),
    )
    vi.runAllTimers()
    expect(counts()).toEqual([])
  })

  it('through an unknown channel does nothing', async () => {
    await getShare('sms', card('party'))
    expect(share).not.toHaveBeenCalled()
  })
})
