// @vitest-environment jsdom
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { bus, getPages, openFirstPage, pressBack, reLaunch } from '@/runtime'
import { storage } from '@/platform/storage'
import { routes, tabs } from '@/routes'
import { askEither, dialogClosed, go, installGuard, showModal, useNavigation } from './navigation'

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

describe('dialogs', () => {
  const shownTitle = () => decodeURIComponent(getPages().at(-1)!.query.title ?? '')
  const close = async (answer?: 'confirm' | 'cancel') => {
    go.navigateBack()
    await pass(20)
    dialogClosed(answer)
    await pass(20)
  }

  it('come one after the other, each with its own answer', async () => {
    const answers: string[] = []
    const ask = (title: string) =>
      void showModal({ title }).then(
        () => answers.push(`${title} yes`),
        () => answers.push(`${title} no`),
      )
    ask('a & b = 100%')
    ask('second')
    ask('third')
    // Tapped twice.
    ask('third')
    await pass(20)
    expect(shownTitle()).toBe('a & b = 100%')
    await close('confirm')
    expect(shownTitle()).toBe('second')
    await close('cancel')
    expect(shownTitle()).toBe('third')
    await close('confirm')
    expect(answers).toEqual(['third no', 'a & b = 100% yes', 'second no', 'third yes'])
    expect(open()).toEqual([home])
  })

  it('tell the left button from no answer, as of a second tap or a dialog that was closed', async () => {
    for (const [closed, chosen] of [['confirm', 'right'], ['cancel', 'left'], [undefined, undefined]] as const) {
      const [first, second] = [askEither({ title: '保存吗' }), askEither({ title: '保存吗' })]
      await expect(second).resolves.toBeUndefined()
      await pass(20)
      await close(closed)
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
    await close('cancel')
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
