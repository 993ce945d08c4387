// @vitest-environment jsdom
import { beforeAll, expect, it, vi } from 'vitest'
import { getPages, navigateBack, navigateTo, openFirstPage, redirectTo, renewPages } from './navigation'
import { loading, showLoading } from './overlays'
import { previewImage, viewer } from './viewer'

vi.mock('./parts/PictureViewer.vue', () => ({ default: {} }))

const routes = { '/home': {}, '/list': {}, '/form': { noSwipeBack: true }, '/picker': {}, '/secret': { hidesQuery: true } }
const live = () => getPages().filter((page) => page.view.live).map((page) => page.route)
const front = () => getPages().at(-1)!.route

beforeAll(() => {
  vi.useFakeTimers()
  const pages = ['/home', '/list', '/form', '/picker'].map((address) => ({ key: address, address }))
  history.replaceState({ position: 3, pages }, '', '/picker')
  openFirstPage({
    entry: '/home',
    home: '/home',
    tabs: [{ route: '/home', text: '', icon: '', selectedIcon: '' }],
    middleIcon: '',
    routes,
    load: () => Promise.reject(new Error('not drawn')),
  })
})

it('after a reload draws the page in front first, then the two below, which wait for its answer', () => {
  expect(live()).toEqual(['/picker'])
  vi.advanceTimersByTime(1000)
  expect(live()).toEqual(['/list', '/form', '/picker'])
  navigateBack()
  vi.advanceTimersByTime(1000)
  expect(live()).toEqual(['/home', '/list', '/form'])
})

it('lets a finger swipe back only where the page allows it', async () => {
  const back = async (hasUAVisualTransition: boolean) => {
    // The browser's own moves come to rest.
    await vi.advanceTimersByTimeAsync(11_000)
    const state = { position: 0, pages: [{ key: '/home', address: '/home' }] }
    dispatchEvent(Object.assign(new PopStateEvent('popstate', { state }), { hasUAVisualTransition }))
  }
  await back(true)
  expect(front()).toBe('/form')
  // Nor does a slow answer hold the person who has left.
  showLoading()
  await back(false)
  expect([front(), loading.value]).toEqual(['/home', undefined])
})

it('begins anew the pages below for another person', () => {
  navigateTo('/list')
  navigateTo('/picker')
  expect(live()).toEqual(['/home', '/list', '/picker'])
  renewPages()
  expect(live()).toEqual(['/picker'])
  navigateBack()
  expect(live()).toEqual(['/list'])
})

it.each([
  ['a secret', '/secret?name=anna'],
  ['more than a server takes at a reload', `/list?ids=${'1234567890,'.repeat(900)}`],
])('keeps %s out of the address, but not out of a reload', async (_, address) => {
  navigateTo(address)
  await vi.advanceTimersByTimeAsync(11_000)
  expect(location.pathname + location.search).toBe(address.split('?')[0])
  expect(history.state.pages.at(-1).address).toBe(address)
})

it('puts one page in the place of two', async () => {
  const below = getPages().map(({ route }) => route)
  navigateTo('/form')
  navigateTo('/list')
  redirectTo('/form?draft=1', 2)
  await vi.advanceTimersByTimeAsync(11_000)
  expect(getPages().map(({ address }) => address).slice(below.length)).toEqual(['/form?draft=1'])
  expect(history.state.pages).toHaveLength(below.length + 1)
})

it('shows pictures above the page they were tapped on, and above no other', async () => {
  const leaving = previewImage({ urls: ['/1.jpg'] })
  navigateBack()
  await leaving
  expect(viewer.value).toBeUndefined()
  await previewImage({ urls: ['/1.jpg', '/2.jpg'], current: '/2.jpg' })
  expect(viewer.value).toMatchObject({ first: 1 })
})
