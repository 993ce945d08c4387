import {
  bus,
  decode,
  frontPage,
  getPages,
  intercept,
  navigateBack,
  navigateTo,
  reLaunch,
  redirectTo,
  showActionSheet,
  showModal as showSystemModal,
  switchTab,
  usePage,
  type Page,
} from '@/runtime'
import { getToken, getUserId } from './session'

/** Pages that show a publish menu of their own, and hide it on these events. */
const publishMenus = [
  'messagePageRemind_Info',
  'indexPage_Info',
  'discoverPage_Info',
  'myPage_Info',
  'station-PageInfo',
]

/** The route that is opening, as it was asked for; a second tap on it does nothing. */
let repeatClick = ''
const freeRepeat = () => {
  repeatClick = ''
}
const freeRepeatSoon = () => void setTimeout(freeRepeat, 500)

const isSigningIn = () => getPages().findLast(({ route }) => route !== dialogRoute)?.route.startsWith('/pages/login/')

/** Installed once, before the first page opens. */
export const installGuard = () => {
  intercept({
    before({ route, kind, isOpen }) {
      if (kind === 'back' || kind === 'relaunch') return
      // Whoever asks for a login, one page is enough.
      if (route === 'pages/login/index' && isSigningIn()) return false
      if (route === 'pages/publish/index') {
        if (getToken()) publishMenus.forEach((name) => bus.emit(name, { init: 'publish', data: false }))
        else navigateTo('/pages/login/index')
        return false
      }
      if (getToken() || getUserId() || isOpen) return
      navigateTo('/pages/login/index')
      return false
    },
    // What was left by any way back can be opened again at once.
    after(kind) {
      if (kind === 'back') freeRepeat()
      else freeRepeatSoon()
      endQuestion()
    },
    dropped: freeRepeatSoon,
  })
}

const guarded =
  <More extends unknown[]>(open: (address: string, ...more: More) => unknown) =>
  (route: string, query?: string, ...more: More) => {
    if (repeatClick === route) return Promise.resolve()
    repeatClick = route
    setTimeout(() => open(`${route}?${query ?? ''}`, ...more), 10)
    return Promise.resolve()
  }

/**
 * How pages open each other: a moment after the tap, so that what its handler sets is in place, and
 * only once for a route that is already opening.
 */
export const go = {
  navigateTo: guarded(navigateTo),
  redirectTo: guarded(redirectTo),
  switchTab: guarded(switchTab),
  reLaunch(route: string, query?: string) {
    setTimeout(() => reLaunch(`${route}?${query ?? ''}`), 10)
  },
  navigateBack(delta = 1) {
    freeRepeat()
    setTimeout(() => navigateBack(delta), 10)
  },
}

export interface DialogOptions {
  title?: string
  content?: string
  cancelText?: string
  confirmText?: string
  showCancel?: boolean
  input?: boolean
  inputContent?: string
  align?: string
}

const dialogRoute = '/components/modal/confirmModal/index'
const dialogDefaults: Required<DialogOptions> = {
  title: '',
  content: '',
  cancelText: '取消',
  confirmText: '确定',
  showCancel: true,
  input: false,
  inputContent: '',
  align: 'center',
}

interface Question {
  query: string
  confirm: (typed: string) => void
  cancel: (reason?: 'unanswered') => void
  /** On which it is asked, once that is open. */
  page?: Page
  /** What the tapped button does. */
  answer?: () => void
}

/** The first one is asked, the others wait. */
const questions: Question[] = []

const askNext = () => {
  const [next] = questions
  navigateTo(`${dialogRoute}?${next!.query}`)
  next!.page = frontPage.value
}

/** However its page came to close, and whether it was ever drawn. */
const endQuestion = () => {
  const [first] = questions
  if (!first?.page || getPages().includes(first.page)) return
  questions.shift()
  if (first.answer) first.answer()
  else first.cancel('unanswered')
  // Above the page that the answer opens, or that page would take its place.
  if (questions.length) setTimeout(askNext, 50)
}

/**
 * Asks on a page of its own above the current one. Resolves with what was typed when the right button is tapped,
 * rejects when the left one is, and with "unanswered" when the page closes otherwise, as when another one opens.
 * Questions asked together come in turn.
 * What it resolves with can't be tested for truth: a page that wants a yes or no takes `askWhether` or `askEither`.
 */
export const showModal = (options: DialogOptions): Promise<string> =>
  new Promise((confirm, cancel: Question['cancel']) => {
    const merged = { ...dialogDefaults, ...options }
    // Some callers encode their content already; either way it arrives whole.
    const query = Object.entries(merged)
      .map(([name, value]) => `${name}=${encodeURIComponent(name === 'content' ? decode(String(value)) : value)}`)
      .join('&')
    // A second tap on the same button asks nothing new.
    if (questions.some((question) => question.query === query)) return cancel('unanswered')
    questions.push({ query, confirm, cancel })
    if (questions.length === 1) setTimeout(askNext, 10)
  })

/** What is asked on this page; nothing where a reload or the browser's buttons have brought it back. */
export const questionOn = (page: Page) => questions.find((question) => question.page === page)

/** For questions whose left button does something as well: which one was tapped, if any. */
export const askEither = (options: DialogOptions) =>
  showModal(options).then(
    () => 'right' as const,
    (reason) => (reason === 'unanswered' ? undefined : ('left' as const)),
  )

/** For questions whose left button changes nothing: whether the right one was tapped. */
export const askWhether = (options: DialogOptions) =>
  showModal(options).then(
    () => true,
    () => false,
  )

/**
 * The same for whatever stands on a page. Answers can come late: once the person has left the page, or
 * opened another above it, its next steps open, close and ask nothing any more.
 */
export const useNavigation = () => {
  const { view } = usePage()
  const ifHere =
    <Given extends unknown[], Answer>(act: (...given: Given) => Answer, otherwise: () => Answer) =>
    (...given: Given) =>
      view.visible ? act(...given) : otherwise()
  const nothing = () => {}
  const nowhere = () => Promise.resolve()
  return {
    go: {
      navigateTo: ifHere(go.navigateTo, nowhere),
      redirectTo: ifHere(go.redirectTo, nowhere),
      switchTab: ifHere(go.switchTab, nowhere),
      reLaunch: ifHere(go.reLaunch, nothing),
      navigateBack: ifHere(go.navigateBack, nothing),
    },
    showModal: ifHere(showModal, () => Promise.reject<string>('unanswered')),
    askEither: ifHere(askEither, () => Promise.resolve(undefined)),
    askWhether: ifHere(askWhether, () => Promise.resolve(false)),
    /** The system's own dialog, for what it says by itself. */
    showSystemModal: ifHere(showSystemModal, () => Promise.resolve(false)),
    /** Dismissed, it never answers. */
    showActionSheet: ifHere(showActionSheet, () => new Promise<never>(() => {})),
  }
}
