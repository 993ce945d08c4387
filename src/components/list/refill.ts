import type { Pager } from './pager'

type List = Pick<Pager<unknown>, 'refresh' | 'clear' | 'error'>

const latest = new WeakMap<object, object>()

/** After another choice: the former rows stay until the new ones have come, but not if they never do. */
export const refill = async (pager: List) => {
  const own = {}
  latest.set(pager, own)
  await pager.refresh()
  if (pager.error && latest.get(pager) === own) pager.clear()
}
