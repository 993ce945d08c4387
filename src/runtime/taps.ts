const controls = 'button, a, label, input, textarea, [tabindex="0"], [role]:not([aria-modal])'
const control = (target: EventTarget | null) => (target instanceof Element ? (target.closest(controls) ?? target) : undefined)

/** The longest that people take from one tap of a double tap to the next, in ms, and how far apart they fall, in px. */
const PAUSE = 350
/** Systems take slower clicks of a mouse for a double click, too. */
const MOUSE_PAUSE = 500
const REACH = 24

/** The first tap of the latest row. */
let first: { control?: Element; isMouse: boolean; x: number; y: number; at: number } | undefined

/** Whether the latest tap belongs to this part of a page, and not to a row that opened it. */
export const isTapOf = (part: Element | null) => !first?.control || !!part?.contains(first.control)

/**
 * Many tap twice. What the first tap has opened then lies under the second, which would close it or answer it at
 * once: a tap counts only where the first of its row fell.
 */
export const followTaps = () => {
  const press = ({ target, pointerType, clientX: x, clientY: y, timeStamp: at }: PointerEvent) => {
    const isMouse = pointerType === 'mouse'
    const goesOn = first && at - first.at < (isMouse ? MOUSE_PAUSE : PAUSE) && Math.hypot(x - first.x, y - first.y) < REACH
    if (!goesOn) first = { control: control(target), isMouse, x, y, at }
  }

  /** A wheel moves its next entry under the finger by itself. So does a row of tabs, but there nobody wants the neighbour. */
  const isNext = (target: Element, before: Element | undefined, { clientX: x, clientY: y }: MouseEvent) => {
    if (!before?.isConnected || before.parentElement !== target.parentElement || target.matches('[role="tab"]')) return false
    const { left, right, top, bottom } = before.getBoundingClientRect()
    return x < left || x > right || y < top || y > bottom
  }

  const check = (event: MouseEvent) => {
    const target = control(event.target)
    // Keys and scripts click too, and a mouse tells which of its clicks belong together.
    if (!first || !target || !event.isTrusted || event.detail < (first.isMouse ? 2 : 1)) return
    if (first.control?.contains(target) || isNext(target, first.control, event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  addEventListener('pointerdown', press, { capture: true })
  // A finger that scrolled has tapped nothing.
  addEventListener('pointercancel', () => (first = undefined), { capture: true })
  addEventListener('click', check, { capture: true })
  // Safari shows that a button is pressed only on pages that listen for touches.
  document.addEventListener('touchstart', () => {}, { passive: true })
}
