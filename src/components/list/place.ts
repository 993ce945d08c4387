const isPinned = (element: Element, scroller: Element): boolean =>
  /sticky|fixed/.test(getComputedStyle(element).position) ||
  (!!element.parentElement && element.parentElement !== scroller && isPinned(element.parentElement, scroller))

/** The elements that alone say their words. */
const sayings = (scroller: Element) => {
  const found = new Map<string, Element | undefined>()
  for (const element of scroller.querySelectorAll('*')) {
    const words = element.childElementCount ? '' : element.textContent?.trim()
    if (words) found.set(words, found.has(words) ? undefined : element)
  }
  return found
}

/**
 * Remembers what somebody is reading. What it answers brings that back to where it was, after rows above it have come
 * or gone: Safari wouldn't, and no browser finds a row again that is drawn anew, as in the other one of two columns.
 */
export const holdPlace = (scroller: HTMLElement | undefined) => {
  if (!scroller?.scrollTop) return () => {}
  const { top, bottom, height } = scroller.getBoundingClientRect()
  const places = [...sayings(scroller)].flatMap(([words, element]) => {
    const place = element?.getBoundingClientRect().top ?? -Infinity
    return place >= top ? [{ words, place }] : []
  })
  return () => {
    const now = sayings(scroller)
    const moved = places.flatMap(({ words, place }) => {
      const element = now.get(words)
      return element ? [{ element, isSeen: place < bottom, by: element.getBoundingClientRect().top - place }] : []
    })
    // What has gone elsewhere than most stands in another order now, such as a party that is over: nobody follows it.
    const most = moved.map(({ by }) => by).sort((one, other) => one - other)[moved.length >> 1] ?? 0
    const held = moved.find(({ element, isSeen, by }) => isSeen && Math.abs(by - most) < height && !isPinned(element, scroller))
    scroller.scrollTop += held?.by ?? most
  }
}
