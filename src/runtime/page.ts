import {
  getCurrentInstance,
  inject,
  nextTick,
  onBeforeMount,
  onBeforeUnmount,
  onMounted,
  onScopeDispose,
  shallowReactive,
  shallowRef,
  type InjectionKey,
} from 'vue'
import { bus } from './bus'
import { parseAddress, type Query } from './address'

export interface PageOptions {
  /** Title in the bar; none where the page sets its own or shows none. */
  title?: string
  /** Can be seen without signing in. */
  isOpen?: boolean
  /** The page draws its own navigation bar. */
  ownBar?: boolean
  /** The back gesture does nothing here. */
  noSwipeBack?: boolean
  /** What lies over the page below, which stays visible. */
  transparent?: string
  animation?: 'fade' | 'up'
  /** Asks something above a page: what the page below opens or closes takes its place. */
  isQuestion?: boolean
  /** What it is opened with is personal: it stays out of the browser's address bar. */
  hidesQuery?: boolean
  /** Waits for answers of the pages above it, so that a reload draws it at once, however far below. */
  hearsAnswers?: boolean
  /** Distance from the end of the page, in px, at which `onReachBottom` runs. */
  reachBottom?: number
}

/** Who asks the page to close: the arrow in its bar, or the system's key, gesture or button. */
export type BackSource = 'bar' | 'system'

interface PageHooks {
  show: () => void
  hide: () => void
  scroll: (top: number) => void
  reachBottom: () => void
  back: (source: BackSource) => boolean | void
}

type HookLists = { [name in keyof PageHooks]: Set<PageHooks[name]> }

/** A page's fault must not keep pages from changing. */
const attempt = <T>(hook: () => T) => {
  try {
    return hook()
  } catch (error) {
    reportError(error)
    return undefined
  }
}

/** One open page. The same route can be open several times; each opening is a page of its own. */
export class Page {
  readonly route: string
  readonly hooks: HookLists = {
    show: new Set(),
    hide: new Set(),
    scroll: new Set(),
    reachBottom: new Set(),
    back: new Set(),
  }
  /** What the runtime draws of it. */
  readonly view = shallowReactive({ title: '', live: false, front: false, visible: false })
  query: Query
  private readonly place = shallowRef<HTMLElement>()

  constructor(
    readonly key: string,
    public address: string,
    readonly options: PageOptions,
  ) {
    const { route, query } = parseAddress(address)
    this.route = route
    this.query = query
    this.view.title = options.title ?? ''
  }

  run<Name extends 'show' | 'hide' | 'reachBottom'>(name: Name) {
    for (const hook of [...this.hooks[name]]) attempt(hook)
  }

  /** Whether something on the page refuses to close it. What came last lies uppermost: it is asked first. */
  refusesBack(source: BackSource) {
    return [...this.hooks.back].reverse().some((hook) => attempt(() => hook(source)) === true)
  }

  /** The element on which it is drawn, for as long as it is. */
  placeOn(scroller: HTMLElement | undefined) {
    this.place.value = scroller
  }

  /** The element that scrolls, once the page is on screen. */
  get scroller() {
    return this.place.value
  }

  /** Where what lies above the page is put: inside, it could lie below headings. On a tab's page it covers the tab bar too. */
  get host(): HTMLElement | null | undefined {
    return this.scroller?.closest<HTMLElement>('.tabs') ?? this.scroller?.parentElement
  }

  scrollTo(top: number, smooth = true) {
    this.scroller?.scrollTo({ top, behavior: smooth ? 'smooth' : 'instant' })
  }
}

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page on which the calling component stands. */
export const usePage = () => {
  const page = inject(pageKey)
  if (!page) throw new Error('not on a page')
  return page
}

const useHook = <Name extends keyof PageHooks>(name: Name, hook: PageHooks[Name]) => {
  const list = usePage().hooks[name]
  list.add(hook)
  onScopeDispose(() => list.delete(hook))
}

/** Runs once, with the page's query, before anything is drawn. */
export const onLoad = (hook: (query: Query) => void) => {
  const page = usePage()
  onBeforeMount(() => hook(page.query))
}

/** Runs whenever the page comes to the front, the first time included. */
export const onShow = (hook: () => void) => {
  const page = usePage()
  onMounted(() => {
    if (page.view.front) hook()
  })
  useHook('show', hook)
}

export const onHide = (hook: () => void) => useHook('hide', hook)
export const onReady = (hook: () => void) => onMounted(() => void nextTick(hook))
export const onUnload = (hook: () => void) => onBeforeUnmount(hook)
export const onPageScroll = (hook: (top: number) => void) => useHook('scroll', hook)
export const onReachBottom = (hook: () => void) => useHook('reachBottom', hook)

/** Asked when the arrow or the system wants to close the page; `true` keeps it open. */
export const onBackPress = (hook: (source: BackSource) => boolean | void) => useHook('back', hook)

/** An app-wide event, heard until the page or component ends. */
export const useEvent = <T = unknown>(name: string, handler: (payload: T) => void) => {
  onScopeDispose(bus.on(name, handler))
}

/** Timers that end with the page or component; what asks for one later, as after a slow answer, gets none. */
export const useTimers = () => {
  let isOver = false
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const clear = (timer?: ReturnType<typeof setTimeout>) => {
    if (timer === undefined) return
    clearTimeout(timer)
    timers.delete(timer)
  }
  onScopeDispose(() => {
    isOver = true
    timers.forEach(clear)
  })
  return {
    after(milliseconds: number, run: () => void) {
      if (isOver) return
      const timer = setTimeout(() => {
        timers.delete(timer)
        run()
      }, milliseconds)
      timers.add(timer)
      return timer
    },
    every(milliseconds: number, run: () => void) {
      if (isOver) return
      const timer = setInterval(run, milliseconds)
      timers.add(timer)
      return timer
    },
    clear,
  }
}

/** Rectangles of the elements that match inside this page or component. Nothing matches: nothing answers. */
export const useRect = () => {
  const instance = getCurrentInstance()
  const page = usePage()
  const root = () => {
    const element: unknown = instance?.proxy?.$el
    // A component of several roots has no element of its own; its page's is the nearest.
    return element instanceof HTMLElement ? element : page.scroller
  }
  const find = (selector: string) => {
    const element = root()
    if (!element) return []
    const inside = [...element.querySelectorAll(selector)]
    return (element.matches(selector) ? [element, ...inside] : inside).map((match) => match.getBoundingClientRect())
  }
  function getRect(selector: string): Promise<DOMRect>
  function getRect(selector: string, all: true): Promise<DOMRect[]>
  async function getRect(selector: string, all?: true) {
    await nextTick()
    const rects = find(selector)
    if (!rects.length) return new Promise<never>(() => {})
    return all ? rects : rects[0]
  }
  return getRect
}
