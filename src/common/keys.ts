import { newId } from '@/platform/socket'
import { storage } from '@/platform/storage'

/** The keys of what hasn't been granted yet, by the form that sent it. */
const open = new Map<string, string>()

/** The same for forms that a reload brings back. */
const name = 'openRequests'
storage.keepInWindow(name)
const lasting = () => storage.get<Record<string, string>>(name) ?? {}

/**
 * The key of what one opening of a form sends. It stays until that is granted: a refusal says nothing of an earlier
 * sending whose answer got lost.
 */
export const requestKey = (form: string, lasts = false) => {
  const key = open.get(form) ?? (lasts ? lasting()[form] : undefined) ?? newId()
  // What the form sends at the same time is something else.
  open.delete(form)
  if (lasts) storage.set(name, { ...lasting(), [form]: key })
  return {
    key,
    failed: () => void open.set(form, key),
    granted() {
      if (!lasts) return
      const { [form]: _, ...others } = lasting()
      storage.set(name, others)
    },
  }
}
