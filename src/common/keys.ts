import { newId } from '@/platform/socket'

/** The keys of what hasn't been granted yet, by what sent it. */
const open = new Map<string, string>()

/**
 * The key of one text. It stays until that is granted: a refusal says nothing of an earlier sending whose answer got lost.
 */
export const requestKey = (origin: string) => {
  const key = open.get(origin) ?? newId()
  // What goes out from there at the same time is something else.
  open.delete(origin)
  return { key, failed: () => void open.set(origin, key) }
}
