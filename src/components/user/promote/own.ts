import { shallowRef } from 'vue'
import { getUserId } from '@/common/session'

/** A record of the signed-in person. Whoever comes after them never sees it, nor an answer that comes late. */
export const useOwn = <T extends object>(read: () => Promise<T>) => {
  const record = shallowRef<Partial<T>>({})
  let owner = ''

  const load = async () => {
    const asker = getUserId()
    if (asker !== owner) record.value = {}
    owner = asker
    // The person has been told of a failure.
    const answer = asker ? await read().catch(() => undefined) : undefined
    if (answer && asker === owner) record.value = answer
  }
  return { record, load }
}
