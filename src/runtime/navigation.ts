import { computed, shallowReactive, shallowRef, type Component } from 'vue'
import { parseAddress, resolveRoute, tidyAddress } from './address'
import { Page, type BackSource, type PageOptions } from './page'

export type ChangeKind = 'open' | 'redirect' | 'switchTab' | 'relaunch' | 'back'

export interface TabItem {
  route: string
  text: string
  icon: string
  selectedIcon: string
}

export interface AppPages {
  /** The page a launch without an address opens. */
  entry: string
  /** Where going back leads when nothing lies below. */
  home: string
  tabs: TabItem[]
  middleIcon: string
  routes: Record<string, PageOptions>
  load: (route: string) => Promise<Component>
}

interface Interceptor {
  /** Sees the route without its leading slash; `false` drops the change. */
  before?: (change: { route: string; kind: ChangeKind }) => boolean | void
  after?: (kind: ChangeKind) => void
  dropped?: (kind: ChangeKind) => void
}

/** What each entry of the browser's history remembers, so that a reload and its buttons find every page again. */
interface Remembered {
  position: number
  pages: { key: string; address: string }[]
}

let app: AppPages
const interceptors: Interceptor[] = []

/** Bottom first; the last is in front. */
const stack = shallowRef<Page[]>([])
/** Tab pages stay as they are while others are in front. */
const tabPages = shallowReactive(new Map<string, Page>())

export const openPages = computed(() => {
  const pages = new Set([...tabPages.values(), ...stack.value])
  return [...pages].filter((page) => page.view.live)
})

export const frontPage = computed(() => stack.value.at(-1))
export const getPages = (): readonly Page[] => stack.value
export const appPages = () => app

let made = 0
const newKey = () => `${Date.now().toString(36)}-${++made}`

const makePage = (address: string, key = newKey()) => {
  const { route, query } = parseAddress(address)
  if (!isTab(route)) return new Page(key, address, app.routes[route] ?? {})
  const page = tabPages.get(route) ?? new Page(key, address, app.routes[route] ?? {})
  if (address !== route) Object.assign(page, { query, address })
  tabPages.set(route, page)
  return page
}

const isTab = (route: string) => app.tabs.some((tab) => tab.route === route)

/** Puts these pages on the stack and lets the former and the new front page know. */
const arrange = (pages: Page[]) => {
  const before = frontPage.value
  stack.value = pages
  const front = pages.at(-1)
  const known = new Set([...pages, ...tabPages.values()])
  const shown = pages.findLastIndex((page) => !page.options.transparent)
  for (const page of known) {
    const index = pages.indexOf(page)
    page.view.visible = index >= 0 && index >= shown
    if (page.view.visible) page.view.live = true
  }
  if (front === before) return
  if (before) {
    before.view.front = false
    before.run('hide')
  }
  if (front) {
    front.view.front = true
    document.title = front.view.title || 'Velmora'
    front.run('show')
  }
}

// The browser's history. Its moves answer later, so they queue.

let position = 0
let queue = Promise.resolve()
let arrived: (() => void) | undefined

const inTurn = (step: () => void | Promise<void>) => {
  queue = queue.then(step)
}

const travel = (steps: number) =>
  new Promise<void>((resolve) => {
    if (!steps) return resolve()
    const done = () => {
      clearTimeout(timer)
      arrived = undefined
      resolve()
    }
    // Some browsers drop a move without a word.
    const timer = setTimeout(done, 1000)
    arrived = done
    history.go(steps)
  })

const remember = (how: 'push' | 'replace' | { back: number }) => {
  const pages = stack.value.map(({ key, address }) => ({ key, address }))
  const address = pages.at(-1)?.address ?? '/'
  inTurn(async () => {
    if (typeof how === 'object') {
      const steps = Math.min(how.back, position)
      await travel(-steps)
      position -= steps
    }
    if (how === 'push') position += 1
    const state: Remembered = { position, pages }
    if (how === 'push') history.pushState(state, '', address)
    else history.replaceState(state, '', address)
  })
}

const isRemembered = (state: unknown): state is Remembered =>
  typeof state === 'object' && state !== null && 'pages' in state && Array.isArray(state.pages) && state.pages.length > 0

const recall = (state: Remembered) =>
  state.pages.map(({ key, address }) => stack.value.find((page) => page.key === key) ?? makePage(address, key))

const onSystemMove = (event: PopStateEvent) => {
  if (arrived) return arrived()
  const state: unknown = event.state
  if (!isRemembered(state)) return remember('replace')
  const moved = state.position - position
  if (moved < 0 && frontPage.value?.refusesBack('system')) {
    inTurn(() => travel(-moved))
    return
  }
  position = state.position
  arrange(recall(state))
  completed(moved < 0 ? 'back' : 'open')
}

// Changes

const completed = (kind: ChangeKind) => interceptors.forEach(({ after }) => after?.(kind))

const allowed = (address: string, kind: ChangeKind) => {
  const route = parseAddress(address).route.slice(1)
  const goesOn = interceptors.every(({ before }) => before?.({ route, kind }) !== false)
  if (!goesOn) interceptors.forEach(({ dropped }) => dropped?.(kind))
  return goesOn
}

const absolute = (address: string) => tidyAddress(resolveRoute(address, frontPage.value?.route ?? '/'))

/** A route that the app doesn't know opens nothing. */
const known = (address: string) => {
  const { route } = parseAddress(address)
  if (route in app.routes) return true
  console.warn(`no page at ${route}`)
  return false
}

const change = (given: string, kind: ChangeKind, act: (address: string) => void) => {
  const address = absolute(given)
  if (!known(address)) {
    interceptors.forEach(({ dropped }) => dropped?.(kind))
    return false
  }
  if (!allowed(address, kind)) return false
  act(address)
  completed(kind)
  return true
}

export const navigateTo = (address: string) =>
  change(address, 'open', (to) => {
    arrange([...stack.value, makePage(to)])
    remember('push')
  })

export const redirectTo = (address: string) =>
  change(address, 'redirect', (to) => {
    arrange([...stack.value.slice(0, -1), makePage(to)])
    remember('replace')
  })

export const switchTab = (address: string) =>
  change(address, 'switchTab', (to) => {
    arrange([makePage(to)])
    remember({ back: Infinity })
  })

export const reLaunch = (address: string) =>
  change(address, 'relaunch', (to) => {
    tabPages.clear()
    arrange([makePage(to)])
    remember({ back: Infinity })
  })

/** Goes back so many pages, to the tab at the bottom at most; where none lies there, to the home tab. */
export const navigateBack = (delta = 1) => {
  const pages = stack.value
  const isOnTab = isTab(pages[0]?.route ?? '')
  if (delta >= pages.length && !isOnTab) return switchTab(app.home)
  const steps = Math.min(delta, pages.length - 1)
  if (!steps || !allowed(pages[pages.length - 1 - steps]!.address, 'back')) return false
  arrange(pages.slice(0, -steps))
  remember({ back: steps })
  completed('back')
  return true
}

/** Back as the person asks for it; the page may refuse. */
export const pressBack = (source: BackSource) => {
  if (!frontPage.value?.refusesBack(source)) navigateBack()
}

export const intercept = (interceptor: Interceptor) => {
  interceptors.push(interceptor)
}

export const setTitle = (title: string, page = frontPage.value) => {
  if (!page) return
  page.view.title = title
  if (page.view.front) document.title = title || 'Velmora'
}

/** Opens the page of the browser's address, or all that were open before a reload. */
export const openFirstPage = (pages: AppPages) => {
  app = pages
  addEventListener('popstate', onSystemMove)
  // The page in front comes back with the app.
  document.addEventListener('visibilitychange', () => {
    frontPage.value?.run(document.visibilityState === 'visible' ? 'show' : 'hide')
  })
  const state: unknown = history.state
  if (isRemembered(state) && state.pages.every(({ address }) => parseAddress(address).route in app.routes)) {
    position = state.position
    arrange(recall(state))
    return completed('open')
  }
  const address = location.pathname + location.search
  const { route } = parseAddress(address)
  const first = route in app.routes ? address : app.entry
  // A page that this person may not open leaves its place to the one that the guard opens instead.
  if (allowed(first, 'open')) arrange([makePage(first)])
  else if (!stack.value.length) arrange([makePage(app.home)])
  remember('replace')
  completed('open')
}
