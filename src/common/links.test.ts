import { beforeEach, describe, expect, it, vi } from 'vitest'
import { isInstalled, launchApp } from '@/platform/apps'
import { getSystemInfo } from '@/platform/device'
import { showModal } from '@/runtime'
import { goWebSiteLinkUrl } from './links'
import { go } from './navigation'

vi.mock('@/platform/apps', () => ({ isInstalled: vi.fn(), launchApp: vi.fn() }))
vi.mock('@/platform/device', () => ({ getSystemInfo: vi.fn() }))
vi.mock('@/runtime', () => ({ showModal: vi.fn(), decode: (text: string) => text }))
vi.mock('./navigation', () => ({ go: { navigateTo: vi.fn() } }))
vi.mock('./config', () => ({ env: {} }))

const onPhone = (platform: string, installed = true) => {
  vi.mocked(getSystemInfo).mockReturnValue({ platform, osName: '', version: '' })
  vi.mocked(isInstalled).mockReturnValue(installed)
  vi.mocked(launchApp).mockResolvedValue()
}

const expectOwnPage = (link: string) => {
  expect(go.navigateTo).toHaveBeenCalledWith('/pages/webview/index', `url=${encodeURIComponent(link)}&type=link`)
}

describe('an outside link', () => {
  beforeEach(() => void vi.clearAllMocks())

  it.each([
    ['of no known app', 'https://www.example.com/a?b=1&c=2', true],
    ['of an app that is not installed', 'https://item.taobao.com/a?id=1', false],
    ['that is a script', 'javascript://taobao.com/%0aalert(1)', true],
    ['of an app that takes no addresses', 'https://m.weibo.com/a', true],
  ])('%s opens in a page of ours, query and all', async (_, link, installed) => {
    onPhone('android', installed)
    await goWebSiteLinkUrl({ link })
    expectOwnPage(link)
    expect(launchApp).not.toHaveBeenCalled()
  })

  it.each([
    ['https://item.taobao.com/a?id=1', 'taobao://item.taobao.com/a?id=1'],
    [
      'http://item.jd.com/1.html?a=1&b=2',
      'openApp.jdMobile://virtual?params=%7B%22category%22%3A%22jump%22%2C%22des%22%3A%22getCoupon%22%2C%22url%22%3A%22' +
        'item.jd.com%2F1.html%3Fa%3D1%26b%3D2%22%2C%22sourceType%22%3A%22PCUBE_CHANNEL%22%7D',
    ],
    ['https://www.douyin.com/share/video/77/', 'snssdk1128://aweme/detail/77'],
    ['https://v.douyin.com/abc', 'snssdk1128://aweme/detail/'],
  ])('%s opens in its app on Android', async (link, address) => {
    onPhone('android')
    await goWebSiteLinkUrl({ link })
    expect(launchApp).toHaveBeenCalledWith(address)
    expect(go.navigateTo).not.toHaveBeenCalled()
  })

  it('opens in a page of ours when the app does not take it', async () => {
    onPhone('android')
    vi.mocked(launchApp).mockRejectedValue(new Error('no'))
    await goWebSiteLinkUrl({ link: 'https://item.taobao.com/a' })
    expectOwnPage('https://item.taobao.com/a')
  })

  it('goes to iOS as it is, which says when it fails', async () => {
    onPhone('ios')
    vi.mocked(launchApp).mockRejectedValue(new Error('refused'))
    await goWebSiteLinkUrl({ link: 'https://item.taobao.com/a' })
    expect(launchApp).toHaveBeenCalledWith('https://item.taobao.com/a')
    expect(showModal).toHaveBeenCalledWith(
      expect.objectContaining({ content: 'Open system default browser failed: refused', showCancel: false }),
    )
    expect(go.navigateTo).not.toHaveBeenCalled()
  })
})
