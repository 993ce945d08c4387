// @vitest-environment jsdom
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { bus, getPages, navigateTo, openFirstPage, pressBack, reLaunch } from '@/runtime'
import { storage } from '@/platform/storage'
import { routes, tabs } from '@/routes'
import { askEither, go, installGuard, questionOn, showModal, useNavigation } from './navigation'

const { usePage } = vi.hoisted(() => ({ usePage: vi.fn() }))
vi.mock('@/runtime', async () => ({
  usePage,
  showModal: vi.fn(),
  showActionSheet: vi.fn(),
  ...(await import('@/runtime/address')),
  ...(await import('@/runtime/navigation')),
  bus: (await import('@/runtime/bus')).bus,
}))

const open = () => getPages().map((page) => page.route)
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const home = '/pages/index/index'
const signIn = () => storage.set('userInfo', { userId: '1' })

beforeAll(() => {
  installGuard()
  openFirstPage({ entry: home, home, tabs, middleIcon: '', routes, load: () => Promise.reject(new Error('not drawn')) })
})

beforeEach(async () => {
  vi.useFakeTimers()
  storage.remove('userInfo')
  reLaunch(home)
  await pass(600)
})
afterEach(() => vi.useRealTimers())

describe('opening pages', () => {
  it('opens one page for two taps, whatever their query, and the same one again after going back', async () => {
    void go.navigateTo('/pages/party/index', '?partyId=1')
    void go.navigateTo('/pages/party/index', '?partyId=2')
    await pass(20)
    expect(open()).toEqual([home, '/pages/party/index'])
    expect(getPages()[1]!.query).toEqual({ partyId: '1' })
    go.navigateBack()
    void go.navigateTo('/pages/party/index', '?partyId=2')
    await pass(20)
    expect(open()).toEqual([home, '/pages/party/index'])
    pressBack('bar')
    void go.navigateTo('/pages/party/index', '?partyId=3')
    await pass(20)
    expect(open()).toEqual([home, '/pages/party/index'])
  })

  it('sends strangers to the login page and lets a dropped route be tapped again', async () => {
    void go.navigateTo('/pages/user/ticket/index')
    await pass(20)
    expect(open()).toEqual([home, '/pages/login/index'])
    signIn()
    await pass(600)
    void go.navigateTo('/pages/user/ticket/index')
    await pass(20)
    expect(open().at(-1)).toBe('/pages/user/ticket/index')
  })

  it('asks for a login once, but also where an older login page lies below', async () => {
    const login = '/pages/login/index'
    for (const route of [login, login, '/pages/login/components/verify/index', login, '/pages/party/index', login]) {
      navigateTo(route)
    }
    expect(open()).toEqual([home, login, '/pages/login/components/verify/index', '/pages/party/index', login])
  })

  it('lets a route that leads nowhere be tapped again', async () => {
    const dropped = vi.spyOn(console, 'warn').mockImplementation(() => {})
    for (const times of [1, 2]) {
      void go.navigateTo('/pages/nowhere')
      await pass(600)
      expect(dropped).toHaveBeenCalledTimes(times)
    }
  })

  it('hides the publish menus instead of opening the publish page', async () => {
    storage.set('token', 'mine')
    const heard = vi.fn()
    const off = bus.on('indexPage_Info', heard)
    void go.navigateTo('/pages/publish/index')
    await pass(20)
    off()
    storage.remove('token')
    expect(heard).toHaveBeenCalledExactlyOnceWith({ init: 'publish', data: false })
    expect(open()).toEqual([home])
  })

  it('goes back to the lowest page at most, and home from a lone one', async () => {
    signIn()
    for (const route of ['/pages/user/fav/index', '/pages/user/draft/index']) {
      void go.navigateTo(route)
      await pass(600)
    }
    go.navigateBack(9)
    await pass(20)
    expect(open()).toEqual([home])
    go.reLaunch('/pages/user/fav/index')
    await pass(20)
    go.navigateBack()
    await pass(20)
    expect(open()).toEqual([home])
  })
})

describe('questions', () => {
  const shownTitle = () => decodeURIComponent(getPages().at(-1)!.query.title ?? '')
  /** As the dialog page does. */
  const tap = async (button?: 'left' | 'right', typed = '') => {
    const question = questionOn(getPages().at(-1)!)!
    if (button) question.answer = () => (button === 'right' ? question.confirm(typed) : question.cancel())
    go.navigateBack(0)
    await pass(100)
  }

  it('come one after the other, each with its own answer', async () => {
    const answers: string[] = []
    const ask = (title: string) =>
      void showModal({ title }).then(
        (typed) => answers.push(`${title} yes${typed}`),
        () => answers.push(`${title} no`),
      )
    ask('a & b = 100%')
    ask('second')
    ask('third')
    // Tapped twice.
    ask('third')
    await pass(20)
    expect(shownTitle()).toBe('a & b = 100%')
    await tap('right')
    expect(shownTitle()).toBe('second')
    await tap('left')
    expect(shownTitle()).toBe('third')
    await tap('right', ', please')
    expect(answers).toEqual(['third no', 'a & b = 100% yes', 'second no', 'third yes, please'])
    expect(open()).toEqual([home])
  })

  it('tell the left button from no answer, as of a second tap or a dialog that was closed', async () => {
    for (const [button, chosen] of [['right', 'right'], ['left', 'left'], [undefined, undefined]] as const) {
      const [first, second] = [askEither({ title: '保存吗' }), askEither({ title: '保存吗' })]
      await expect(second).resolves.toBeUndefined()
      await pass(20)
      await tap(button)
      await expect(first).resolves.toBe(chosen)
    }
  })

  it.each([
    ['退款50%', '退款50%'],
    ['%E9%80%80%E6%AC%BE50%25', '退款50%'],
  ])('show %s whole', async (content, shown) => {
    void showModal({ content }).catch(() => {})
    await pass(20)
    expect(decodeURIComponent(getPages().at(-1)!.query.content!)).toBe(shown)
    await tap('left')
  })

  const [settings, party, dialog] = ['/pages/my/setting/index', '/pages/party/index', '/components/modal/confirmModal/index']

  it.each<[string, () => unknown, string[]]>([
    ['a push opens a page', () => go.navigateTo(party), [home, settings, party]],
    ['a push leads to a tab', () => go.switchTab('/pages/station/index'), ['/pages/station/index']],
    ['the session ends', () => navigateTo('/pages/login/index'), [home, settings, '/pages/login/index']],
    ['the page below makes room for another', () => go.redirectTo(party), [home, party]],
    ['the page below closes', () => go.navigateBack(), [home]],
  ])('give way when %s, and the next one is asked there', async (_, act, left) => {
    signIn()
    void go.navigateTo(settings)
    await pass(600)
    const first = askEither({ title: '退出登录' })
    await pass(20)
    void showModal({ title: 'next' }).catch(() => {})
    void act()
    await pass(20)
    expect(open()).toEqual(left)
    await expect(first).resolves.toBeUndefined()
    await pass(60)
    expect([open(), shownTitle()]).toEqual([[...left, dialog], 'next'])
    await tap('left')
    expect(open()).toEqual(left)
  })

  it('wait until what the answer opens is there', async () => {
    signIn()
    void showModal({ title: '恢复' }).then(() => setTimeout(() => void go.navigateTo(settings), 10))
    void showModal({ title: 'next' }).catch(() => {})
    await pass(20)
    await tap('right')
    expect([open(), shownTitle()]).toEqual([[home, settings, dialog], 'next'])
    await tap('left')
  })
})

it('lets a page that was left or covered open, close and ask nothing', async () => {
  signIn()
  void go.navigateTo('/pages/user/fav/index')
  await pass(600)
  usePage.mockReturnValue(getPages().at(-1))
  const own = useNavigation()
  void go.navigateTo('/pages/user/browse/index')
  await pass(600)
  const lateSteps = async () => {
    void own.go.navigateTo('/pages/user/ticket/index')
    own.go.navigateBack()
    await expect(own.showModal({ title: '余额不足' })).rejects.toBe('unanswered')
    await pass(600)
  }
  await lateSteps()
  expect(open()).toEqual([home, '/pages/user/fav/index', '/pages/user/browse/index'])
  go.navigateBack(2)
  await pass(600)
  await lateSteps()
  expect(open()).toEqual([home])

  // The same for a page that was left from the front.
  void go.navigateTo('/pages/user/fav/index')
  await pass(600)
  usePage.mockReturnValue(getPages().at(-1))
  const late = useNavigation().go
  go.navigateBack()
  await pass(600)
  void late.navigateTo('/pages/user/ticket/index')
  await pass(600)
  expect(open()).toEqual([home])
})
