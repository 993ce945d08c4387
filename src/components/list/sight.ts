import { inject, onBeforeUnmount, onMounted, ref, type InjectionKey } from 'vue'
import { usePage } from '@/runtime'

/** What scrolls the rows of a list. */
export const scrollerKey: InjectionKey<() => HTMLElement | undefined> = Symbol('scroller')

interface Watch {
  observer: IntersectionObserver
  tell: WeakMap<Element, () => void>
}

/** One observer for all the rows that scroll together. */
const watches = new WeakMap<Element, Watch>()

const watchOf = (scroller: Element) => {
  const known = watches.get(scroller)
  if (known) return known
  const tell: Watch['tell'] = new WeakMap()
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) if (isIntersecting) tell.get(target)?.()
    },
    { root: scroller, rootMargin: '50% 0px' },
  )
  const watch = { observer, tell }
  watches.set(scroller, watch)
  return watch
}

/** Whether a row has come near the part of the list that is on screen: only then it asks for what it shows beside its record. */
export const useSight = (element: () => Element | null | undefined) => {
  const page = usePage()
  const getScroller = inject(scrollerKey, () => page.scroller)
  const isSeen = ref(false)
  let stop = () => {}
  onMounted(() => {
    const [row, scroller] = [element(), getScroller()]
    if (!row || !scroller) return void (isSeen.value = true)
    const { observer, tell } = watchOf(scroller)
    stop = () => observer.unobserve(row)
    tell.set(row, () => {
      stop()
      isSeen.value = true
    })
    observer.observe(row)
  })
  onBeforeUnmount(() => stop())
  return isSeen
}
