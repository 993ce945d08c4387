import { newId } from '@/platform/socket'
import { storage } from '@/platform/storage'

/** The keys of requests that have had no answer, by the form that sent them. */
const unanswered = new Map<string, string>()

/** The same for forms that a reload brings back. */
const name = 'openRequests'
storage.keepInWindow(name)
const lasting = () => storage.get<Record<string, string>>(name) ?? {}

/** The key of what one opening of a form sends. It stays until an answer has come, whatever that says. */
export const requestKey = (form: string, lasts = false) => {
  const key = unanswered.get(form) ?? (lasts ? lasting()[form] : undefined) ?? newId()
  // What the form sends at the same time is something else.
  unanswered.delete(form)
  if (lasts) storage.set(name, { ...lasting(), [form]: key })
  return {
    key,
    lost: () => void unanswered.set(form, key),
    answered() {
      if (!lasts) return
      const { [form]: _, ...others } = lasting()
      storage.set(name, others)
    },
  }
}
