import { computed, shallowReactive, shallowRef, type Component } from 'vue'
import { areaOf } from './areas'
import { parseAddress, resolveRoute, tidyAddress } from './address'
import { closeOverlay, hideLoading } from './overlays'
import { Page, type BackSource, type PageOptions } from './page'
import { fetchAhead } from './renewal'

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
  before?: (change: { route: string; kind: ChangeKind; isOpen: boolean }) => boolean | void
  after?: (kind: ChangeKind) => void
  dropped?: (kind: ChangeKind) => void
}

/** What each entry of the browser's history remembers, so that a reload and its buttons find every page again. */
interface Remembered {
  position: number
  pages: { key: string; address: string }[]
  /** A reload had emptied it. The browser may then have kept it as it was, right below, without counting that one. */
  isRefilled?: boolean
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
  const known = new Set([...stack.value, ...pages, ...tabPages.values()])
  stack.value = pages
  const front = pages.at(-1)
  const shown = pages.findLastIndex((page) => !page.options.transparent)
  for (const page of known) {
    const index = pages.indexOf(page)
    page.view.visible = index >= 0 && index >= shown
    if (page.view.visible) page.view.live = true
  }
  setTimeout(drawBelow, 1000)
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

/** After a reload only what is seen is drawn. The two pages below follow, since the one in front may answer to them. */
const drawBelow = () => {
  for (const below of stack.value.slice(-3, -1)) below.view.live = true
}

/** Forgets what the pages out of sight hold; each begins anew when it is seen again. */
export const renewPages = () => {
  for (const page of openPages.value) if (!page.view.visible) page.view.live = false
}

// The browser's history. Its moves answer later, so they queue.

let hasFirstPage = false
/** The entry that the stack stands for. */
let position = 0
let queue = Promise.resolve()
let onArrival: (() => void) | undefined

const inTurn = (step: () => void | Promise<void>) => {
  queue = queue.then(step).catch((error) => reportError(error))
}

const isRemembered = (state: unknown): state is Remembered =>
  typeof state === 'object' && state !== null && 'pages' in state && Array.isArray(state.pages) && state.pages.length > 0

/** The entry that the browser is at. */
const current = () => {
  const state: unknown = history.state
  return isRemembered(state) ? state.position : position
}

const isRefilled = () => isRemembered(history.state) && Boolean(history.state.isRefilled)

/** How many entries the browser has before this one; older browsers don't tell. */
const entriesBefore = () => window.navigation?.currentEntry?.index

/** The oldest entry that the browser still has: it forgets others, and drops a move there without a word. */
const oldest = () => current() - (entriesBefore() ?? current())

/** Moves to that entry, however long the browser takes, also when the person presses a button of it meanwhile. */
const travel = (wanted: number) =>
  new Promise<void>((resolve) => {
    const to = Math.max(wanted, oldest())
    const done = () => {
      clearTimeout(timer)
      onArrival = undefined
      resolve()
    }
    // Older browsers don't tell what they have forgotten.
    const timer = window.navigation ? undefined : setTimeout(done, 10_000)
    const move = () => {
      if (current() === to) done()
      else history.go(to - current())
    }
    onArrival = move
    move()
  })

/** Where the browser's history is being led, or has just come to. A reload on the way goes on from here. */
interface Way extends Remembered {
  /** The entry that will stand for these pages. */
  target: number
  isOver: boolean
  oldest?: number
  time?: number
}
const onTheWay = 'velmora:on-the-way'
const session = areaOf('sessionStorage')
let way: Way
/** Steps that still wait for the browser, and the entry at which the last of them ends. */
let steps = 0
let target = 0
const keepWay = (changed: Way) => {
  way = { ...changed, isRefilled: isRefilled(), oldest: oldest(), time: performance.timeOrigin + performance.now() }
  try {
    session.setItem(onTheWay, JSON.stringify(way))
  } catch {
    // Without room for it only a reload in the middle is worse off.
    session.removeItem(onTheWay)
  }
}
/** What the document before this one left, unless the person has come by an address. */
const keptWay = () => {
  const [loading] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  const text = (loading?.type === 'reload' || loading?.type === 'back_forward') && session.getItem(onTheWay)
  return text ? (JSON.parse(text) as Way) : undefined
}
/**
 * A browser that is reloaded while a page opens, or on its way back, also forgets what the entry holds.
 * One that begins to move just after the reload loads the entry it moves to, wherever the pages have got to meanwhile.
 */
const interruptedWay = (kept: Way) => {
  if (isRemembered(history.state)) {
    // Where nothing was on its way, the person can have pressed Back before the app was there.
    return kept.isOver ? undefined : { ...kept, position: history.state.position }
  }
  // The reload had begun by then, however long it took; what came to rest before has nothing to do with it.
  if (kept.isOver && kept.time! < performance.timeOrigin - 1000) return undefined
  const before = entriesBefore()
  return { ...kept, position: before === undefined ? kept.position : (kept.oldest ?? 0) + before }
}

/** Whether a Back has led from a refilled entry to the same page in the one that it was taken for. */
const isTwinOf = (kept: Way) =>
  kept.isOver && kept.isRefilled && isRemembered(history.state) && !isRefilled() &&
  history.state.pages.at(-1)!.key === kept.pages.at(-1)!.key

/** Those of pages that opened while the reload was under way: without its pages, an entry would swallow a Back. */
const makeEntries = ({ pages, target }: Way) => {
  for (; position < target; position += 1) {
    const below = pages.slice(0, position - target)
    if (!isRemembered(history.state) && below.length) history.replaceState({ position, pages: below, isRefilled: true }, '')
    history.pushState(null, '')
  }
}

/** Servers refuse longer addresses at a reload. Each entry remembers its pages anyway. */
const LONGEST = 2000

type Step = 'push' | 'replace' | { back: number }

const remember = (how: Step) => {
  if (!hasFirstPage) return
  const pages = stack.value.map(({ key, address }) => ({ key, address }))
  const front = frontPage.value
  const isLeftOut = front && (front.options.hidesQuery || front.address.length > LONGEST)
  const address = (isLeftOut ? front.route : front?.address) ?? '/'
  const isBack = typeof how === 'object'
  if (!steps) target = position
  target = isBack ? Math.max(0, target - how.back) : how === 'push' ? target + 1 : target
  steps += 1
  keepWay({ position, pages, target, isOver: false })
  inTurn(async () => {
    if (isBack) {
      await travel(Math.max(0, position - how.back))
      position = current()
    }
    if (how === 'push') position += 1
    const state: Remembered = { position, pages, isRefilled: how !== 'push' && isRefilled() }
    if (how === 'push') history.pushState(state, '', address)
    else history.replaceState(state, '', address)
    steps -= 1
    keepWay({ ...way, position, isOver: !steps })
  })
}

const recall = (state: Remembered) =>
  state.pages.map(({ key, address }) => stack.value.find((page) => page.key === key) ?? makePage(address, key))

/** The system's back first takes away what lies above the page. */
export const refusesBack = (source: BackSource) =>
  (source === 'system' && closeOverlay()) || frontPage.value?.refusesBack(source)

const onSystemMove = (event: PopStateEvent) => {
  if (onArrival) return onArrival()
  const state: unknown = event.state
  if (!isRemembered(state)) {
    // A link within the page has made an entry of its own.
    position += 1
    return remember('replace')
  }
  const moved = state.position - position
  // The browser has shown the way already where a finger swiped.
  const isSwipe = event.hasUAVisualTransition
  let isRefused = moved < 0 && ((isSwipe && frontPage.value?.options.noSwipeBack) || refusesBack('system'))
  // Comes before what the guard may open in place of the page.
  inTurn(() => (isRefused ? travel(position) : undefined))
  if (moved > 0) isRefused = !allowed(state.pages.at(-1)!.address, 'open')
  if (isRefused) return
  position = state.position
  if (!steps) keepWay({ ...state, target: position, isOver: true })
  arrange(recall(state))
  // What the page was waiting for may take long, and covers everything.
  if (moved < 0) hideLoading()
  completed(moved < 0 ? 'back' : 'open')
}

// Changes

const completed = (kind: ChangeKind) => interceptors.forEach(({ after }) => after?.(kind))

const allowed = (address: string, kind: ChangeKind) => {
  const { route } = parseAddress(address)
  const change = { route: route.slice(1), kind, isOpen: Boolean(app.routes[route]?.isOpen) }
  const goesOn = interceptors.every(({ before }) => before?.(change) !== false)
  if (!goesOn) interceptors.forEach(({ dropped }) => dropped?.(kind))
  return goesOn
}

const absolute = (address: string) => tidyAddress(resolveRoute(address, frontPage.value?.route ?? '/'))

const isKnown = (address: string) => parseAddress(address).route in app.routes

const change = (given: string, kind: ChangeKind, act: (address: string) => void) => {
  const address = absolute(given)
  if (!isKnown(address)) {
    console.warn(`no page at ${parseAddress(address).route}`)
    interceptors.forEach(({ dropped }) => dropped?.(kind))
    return false
  }
  if (!allowed(address, kind)) return false
  act(address)
  completed(kind)
  return true
}

/** Covered, a question could never be answered, and a step back would close only that: each step takes it along. */
const questions = () => (frontPage.value?.options.isQuestion ? 1 : 0)

const openAbove = (address: string, count: number) => {
  arrange([...stack.value.slice(0, stack.value.length - count), makePage(address)])
  if (count) remember(count > 1 ? { back: count - 1 } : 'replace')
  else remember('push')
}

export const navigateTo = (address: string) => change(address, 'open', (to) => openAbove(to, questions()))

/** The new page takes the place of so many. */
export const redirectTo = (address: string, count = 1) =>
  change(address, 'redirect', (to) => openAbove(to, count + questions()))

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

/** Goes back so many pages, to the tab at the bottom at most; where none lies there, to the home tab. 0 closes a question. */
export const navigateBack = (delta = 1) => {
  const pages = stack.value
  const isOnTab = isTab(pages[0]?.route ?? '')
  const wanted = delta + questions()
  if (wanted >= pages.length && !isOnTab) return switchTab(app.home)
  const steps = Math.min(wanted, pages.length - 1)
  if (!steps || !allowed(pages[pages.length - 1 - steps]!.address, 'back')) return false
  arrange(pages.slice(0, -steps))
  remember({ back: steps })
  completed('back')
  return true
}

const loaded = new Map<string, Component>()

/** A page's code where it has come before. Waiting for it again would cost a frame. */
export const loadedPage = (route: string) => loaded.get(route)

export const loadPage = async (route: string) => {
  const component = await app.load(route)
  loaded.set(route, component)
  return component
}

/** Fetches a page's code before it is asked for. What fails now is tried again when the page opens. */
export const preloadPage = (route: string) => void fetchAhead(() => loadPage(route))

/** Back as the person asks for it; the page may refuse. */
export const pressBack = (source: BackSource) => {
  if (!refusesBack(source)) navigateBack()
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
  const kept = keptWay()
  const way = kept && interruptedWay(kept)
  const isTwin = kept && isTwinOf(kept)
  const state: unknown = way ?? history.state
  const address = location.pathname + location.search
  const isReload = isRemembered(state) && state.pages.every((page) => isKnown(page.address))
  if (isReload) position = state.position
  const below = isReload ? recall(state) : [makePage(isKnown(address) ? address : app.entry)]
  const front = below.pop()!
  stack.value = below
  for (const page of below) if (page.options.hearsAnswers) page.view.live = true
  // A page that this person may not open leaves its place to the one that the guard opens instead.
  if (allowed(front.address, 'open')) arrange([...below, front])
  else if (stack.value === below) arrange([makePage(app.home)])
  hasFirstPage = true
  if (way) makeEntries(way)
  const behind = way ? position - way.target : 0
  remember(behind ? { back: behind } : 'replace')
  if (isTwin) inTurn(() => history.back())
  completed('open')
}
