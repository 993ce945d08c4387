/*
 * Turns touches on a scrolling element into a distance and a phase that a page can draw. A touch
 * that starts at the very top is followed; its first move decides whether it is a pull, and
 * letting go either refreshes or lets the content return. The phase goes from idle to pulling,
 * then to refreshing if the pull went far enough, and back to idle. No new pull starts before
 * that.
 */
import { onBeforeUnmount, onMounted, ref, shallowRef } from 'vue'
import { listOptions } from './options'

const { offset } = listOptions.down
/** Beyond the trigger distance the content follows the finger only this much. */
const resistance = 0.3
/**
 * Px kept open while the refresh runs; less than the trigger distance, so `isOut` is false by
 * then.
 */
const restAt = 56

/** What lies above the page, or scrolls by itself, keeps its own gestures. */
const isApart = (target: EventTarget | null, scroller: HTMLElement) => {
  for (let element = target as HTMLElement | null; element && element !== scroller; element = element.parentElement) {
    const { position, overflowY } = getComputedStyle(element)
    if (position === 'fixed') return true
    if (/auto|scroll/.test(overflowY) && element.scrollHeight > element.clientHeight) return true
  }
  return false
}

/** The gesture that pulls a list down from its top to load it anew. */
export const usePull = (
  getScroller: () => HTMLElement | undefined,
  isOffered: () => boolean,
  refresh: () => Promise<unknown>,
) => {
  const distance = ref(0)
  const phase = shallowRef<'idle' | 'pulling' | 'refreshing'>('idle')
  let scroller: HTMLElement | undefined
  let start: Touch | undefined

  const begin = (event: TouchEvent) => {
    if (phase.value !== 'idle' || event.touches.length > 1 || !scroller) return
    if (scroller.scrollTop > 0 || !isOffered() || isApart(event.target, scroller)) return
    start = event.touches[0]
    // Heard only now: a listener that may refuse to scroll slows every other scroll.
    scroller.addEventListener('touchmove', move, { passive: false })
  }

  const move = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (!start || !touch) return
    const down = touch.clientY - start.clientY
    if (phase.value === 'idle') {
      // Upwards, or more sideways than down, is no pull: the browser keeps the gesture, and this
      // touch isn't looked at again.
      if (down <= 0 || Math.abs(touch.clientX - start.clientX) > down) return end()
      phase.value = 'pulling'
    }
    if (event.cancelable) event.preventDefault()
    // With a trigger distance of 80, a finger 60 px down gives 60, and one 180 px down gives 80 +
    // 100 * 0.3 = 110.
    distance.value = Math.max(0, Math.min(down, offset) + Math.max(0, down - offset) * resistance)
  }

  const end = () => {
    start = undefined
    scroller?.removeEventListener('touchmove', move)
    if (phase.value !== 'pulling') return
    if (distance.value >= offset) void run()
    else settle()
  }

  const settle = () => {
    distance.value = 0
    phase.value = 'idle'
  }

  const run = async () => {
    phase.value = 'refreshing'
    distance.value = restAt
    try {
      await refresh()
    } finally {
      // Also after a refresh that rejects; otherwise the phase would stay, and `begin` would
      // refuse every later pull.
      settle()
    }
  }

  onMounted(() => {
    scroller = getScroller()
    scroller?.addEventListener('touchstart', begin, { passive: true })
    scroller?.addEventListener('touchend', end)
    scroller?.addEventListener('touchcancel', end)
  })
  onBeforeUnmount(() => {
    end()
    scroller?.removeEventListener('touchstart', begin)
    scroller?.removeEventListener('touchend', end)
    scroller?.removeEventListener('touchcancel', end)
  })

  return { distance, phase, isOut: () => distance.value >= offset }
}
