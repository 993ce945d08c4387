import { shallowRef, type ShallowRef } from 'vue'
import type { Pager } from './pager'

/**
 * One list whose tabs or orders bring other rows. What was shown stays, as it was drawn, until the new first page
 * has come or failed; of several choices only the last one counts. `make` begins a list for what is chosen now.
 */
export const useReplaced = <List extends { pager: Pick<Pager<unknown>, 'refresh'> }>(make: () => List) => {
  const shown = shallowRef(make()) as ShallowRef<List>
  let latest = shown.value
  const replace = async () => {
    const next = make()
    latest = next
    await next.pager.refresh()
    if (latest === next) shown.value = next
  }
  return { shown, replace }
}
