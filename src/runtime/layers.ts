import { computed, inject, nextTick, onScopeDispose, shallowReactive, watch, type Ref } from 'vue'
import { frontPage, getPages, pressBack, refusesBack } from './navigation'
import { closeOverlay } from './overlays'
import { onBackPress, pageKey, type Page } from './page'

/** What lies above a page, or above all of them where it belongs to none. */
interface Layer {
  root: HTMLElement
  page?: Page
  /** Lies in the page, which can still be used around it. */
  isMenu: boolean
}

/** The one opened last lies uppermost. */
const layers = shallowReactive<Layer[]>([])

const upperLayer = computed(
  () => layers.findLast(({ page }) => !page) ?? layers.findLast(({ page }) => page === frontPage.value),
)
/** What the person has in front of them: keyboard and screen readers find nothing else. */
const uppermost = computed(() => upperLayer.value ?? frontPage.value)

/**
 * Gives the keyboard to an element for as long as it is there: a popup, a dialog, a screen over the page. The escape key
 * does there what the system's back does. A menu within the page says how that closes it.
 */
export const useLayer = (root: Readonly<Ref<HTMLElement | null | undefined>>, close?: () => void) => {
  const page = inject(pageKey, undefined)
  let layer: Layer | undefined
  const place = (element?: HTMLElement | null) => {
    if (layer) layers.splice(layers.indexOf(layer), 1)
    layer = element ? { root: element, page, isMenu: Boolean(close) } : undefined
    if (layer) layers.push(layer)
  }
  watch(root, place, { immediate: true, flush: 'sync' })
  onScopeDispose(place)
  if (close) {
    onBackPress(() => {
      if (!layer) return false
      close()
      return true
    })
  }
}

type Top = Layer | Page
/** A tab's page has the tab bar too. */
const areaOf = (top?: Top) => (top && 'root' in top ? top.root : top?.host)

/** What the screen is made of; whichever doesn't hold the uppermost lies behind it. */
const parts = '.phone > .tabs > *, .phone > .page:not([inert]) > *, .phone > .dim'

// Where the focus was

const pressed = 'button, a[href], input, textarea, select, [tabindex="0"], [contenteditable="true"]'
/** On each layer and page: what was used last, and all that lies around it, for when it is gone. */
const used = new WeakMap<Top, HTMLElement[]>()
let isFinger = true

/** Safari gives no focus to a button that is tapped, so taps count as well. */
const note = ({ target }: Event) => {
  const top = uppermost.value
  const area = areaOf(top)
  // A tap on a sign falls on a part of its drawing.
  const tapped = target instanceof Element ? target.closest<HTMLElement>(':not(svg, svg *)') : null
  if (!top || !area?.contains(tapped) || tapped === area) return
  const around: HTMLElement[] = []
  for (let element = tapped; element && element !== area; element = element.parentElement) around.push(element)
  const first = around.findIndex((element) => element.matches(pressed))
  used.set(top, around.slice(Math.max(0, first)))
}

/** Also what takes no focus by nature, as the list of a row that is gone. */
const focus = (element: HTMLElement) => {
  if (!element.matches(pressed)) {
    element.tabIndex = -1
    element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true })
  }
  // After a finger, browsers draw a ring only because something was typed before.
  element.focus({ preventScroll: true, focusVisible: isFinger ? false : undefined })
  return document.activeElement === element
}

const fields = 'input, textarea, [contenteditable="true"]'
/** For somebody who taps, a field would bring up the phone's keyboard. */
const isFree = (element: HTMLElement) => !isFinger || !element.matches(fields)

/** Leads the keyboard to what can be used in this part of a page. */
export const focusIn = (part: HTMLElement) => {
  const control = part.querySelector<HTMLElement>(pressed)
  focus(control && isFree(control) ? control : part)
}

/** A list of actions is entered at once. */
const entryOf = (area: HTMLElement) =>
  area.querySelector<HTMLElement>('[role="menu"] [aria-checked="true"]') ??
  area.querySelector<HTMLElement>('[role="menu"] button:enabled')

const settle = async (top: Top | undefined, before: Top | undefined) => {
  await nextTick()
  const area = areaOf(top)
  if (!top || !area || top !== uppermost.value) return
  const alone = ('root' in top && top.isMenu && top.page?.host) || area
  for (const part of document.querySelectorAll<HTMLElement>(parts)) part.inert = !part.contains(alone) && !alone.contains(part)

  const { activeElement } = document
  const left = areaOf(before)
  const isInLeft = left !== area && area.contains(left ?? null) && left?.contains(activeElement)
  if (area.contains(activeElement) && !isInLeft) return
  const places = (used.get(top) ?? []).filter((place) => place.isConnected && isFree(place))
  if (places.some(focus)) return
  focus('root' in top ? (entryOf(area) ?? area) : top.scroller!.parentElement!)
}

// Keys

const lists = '[role="menu"], [role="radiogroup"], [role="tablist"]'
const entries = '[role^="menuitem"]:enabled, [role="radio"]:enabled, [role="tab"]:enabled'
const steps = new Map([['ArrowUp', -1], ['ArrowLeft', -1], ['ArrowDown', 1], ['ArrowRight', 1]])

const isStop = (element: HTMLElement) =>
  element.tabIndex >= 0 && !element.matches(':disabled') && element.getClientRects().length > 0 && !element.closest('[inert]')

/** Round and round. */
const turn = (stops: HTMLElement[], from: Element, step: number) => {
  const place = stops.indexOf(from as HTMLElement)
  stops.at(place < 0 && step < 0 ? -1 : (place + step) % stops.length)?.focus()
}

const press = (event: KeyboardEvent) => {
  const { key, target, shiftKey } = event
  if (event.defaultPrevented || event.isComposing || !(target instanceof HTMLElement)) return
  // A phone's keyboard sends keys as well, but only to fields.
  if (key === 'Tab' || !target.matches(fields)) isFinger = false
  const layer = upperLayer.value?.root
  const list = target.closest(lists)
  const listed = [...(list?.querySelectorAll<HTMLElement>(entries) ?? [])]

  if (key === 'Escape') {
    if (layer) {
      // Or the browser would ask the same layer once more.
      event.preventDefault()
      pressBack('system')
    } else closeOverlay()
  } else if (key === 'Tab') {
    // A list is one stop: its entries are for the arrows.
    const from = (listed.includes(target) && listed.at(shiftKey ? 0 : -1)) || target
    const stops = layer ? [...layer.querySelectorAll<HTMLElement>('*')].filter(isStop) : []
    const isLeaving = !layer?.contains(from) || from === layer || from === stops.at(shiftKey ? 0 : -1)
    if (layer && isLeaving) {
      event.preventDefault()
      turn(stops, from, shiftKey ? -1 : 1)
    } else if (from !== target) from.focus({ preventScroll: true })
  } else if ((key === 'Enter' || key === ' ') && target.matches('[tabindex]:is([role="link"], [role="button"]):not(button, a)')) {
    event.preventDefault()
    target.click()
  } else if (steps.has(key) && listed.includes(target)) {
    event.preventDefault()
    turn(listed, target, steps.get(key)!)
  }
}

// The phone's back

declare class CloseWatcher {
  onclose: () => void
  destroy(): void
}

/**
 * The browser's history has nothing of the app below its first page: a phone's back would leave it, whatever lies above
 * that page. Newer browsers first ask what is open to close.
 */
const hearBack = (layer: Layer | undefined, _: unknown, onCleanup: (end: () => void) => void) => {
  if (!layer || !('CloseWatcher' in window)) return
  let watcher: CloseWatcher
  const hear = () => {
    watcher = new CloseWatcher()
    // It hears only one. What stays open, as a question, waits for the next.
    watcher.onclose = () => {
      if (refusesBack('system')) hear()
    }
  }
  hear()
  onCleanup(() => watcher.destroy())
}

/** Keeps the keyboard where the person is looking. */
export const watchFocus = () => {
  watch(uppermost, settle)
  watch(() => (getPages().length === 1 ? upperLayer.value : undefined), hearBack)
  const listeners = { focusin: note, click: note, pointerdown: () => (isFinger = true) }
  for (const [name, listener] of Object.entries(listeners)) document.addEventListener(name, listener, { capture: true })
  document.addEventListener('keydown', press)
}
