import { bus, getPages, useEvent, usePage, type Page } from '@/runtime'
import { go } from './navigation'

/** While an answer is given: the page that asked. */
let asker: Page | undefined

/** Tells one page something under the names it may listen to. */
export const tell = (page: Page | undefined, answers: Record<string, unknown>) => {
  asker = page
  for (const [event, answer] of Object.entries(answers)) bus.emit(event, answer)
  asker = undefined
}

/**
 * For a page on which something is chosen for another one. The answer goes out under the names of all pages that
 * may have asked, reaches only the one that did, and leads back to it. Later taps do nothing, and neither
 * does an answer that comes after the page was left.
 */
export const useAnswer = () => {
  const page = usePage()
  let isGiven = false
  /** `steps` is how many pages lie between, this one included. */
  return (answers: Record<string, unknown>, steps = 1) => {
    if (isGiven || !page.view.visible) return
    const pages = getPages()
    isGiven = true
    tell(pages[pages.indexOf(page) - steps], answers)
    go.navigateBack(steps)
  }
}

/** Takes what was chosen on a page that was opened from this one. */
export const onAnswer = <T>(event: string, take: (answer: T) => void) => {
  const page = usePage()
  useEvent<T>(event, (answer) => {
    if (!asker || asker === page) take(answer)
  })
}
