import { shallowRef, type ShallowRef } from 'vue'
import type { Pager } from './pager'

type List = { pager: Pick<Pager<unknown>, 'refresh' | 'reset'> }

/**
 * The place of several lists on a page, of which a tab or an order chooses one. What was shown stays, drawn as it
 * was, until the other one's first page has come or failed; of several choices only the last one counts.
 */
export const useReplaced = <Lists extends List>(first: Lists) => {
  const shown = shallowRef(first) as ShallowRef<Lists>
  let latest = first
  const replace = async (next: Lists) => {
    latest = next
    if (next === shown.value) return next.pager.refresh()
    await next.pager.reset()
    if (latest === next) shown.value = next
  }
  return { shown, replace }
}
