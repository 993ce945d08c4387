import { storage } from '@/platform/storage'
import { table } from '@/runtime/table'

/** The checks whose answers nobody has seen, by what was scanned. */
const key = 'unseenTicketChecks'
storage.keepInWindow(key)
const read = () => table(storage.get<Record<string, string>>(key))

/** Names a check; scanned again after a lost answer, it is the same one, and the ticket doesn't count as used by it. */
export const attemptOf = (scanned: string) => {
  const attempts = read()
  attempts[scanned] ??= `${Date.now()}-${Math.random()}`
  storage.set(key, attempts)
  return attempts[scanned]
}

export const endAttempt = (scanned: string) => {
  const attempts = read()
  delete attempts[scanned]
  storage.set(key, attempts)
}
