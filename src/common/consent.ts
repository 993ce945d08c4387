import { storage } from '@/platform/storage'
import { bus } from '@/runtime'

/** Whether the person has accepted the agreement and the privacy policy; until then nothing is gathered by itself. */
export const hasAgreed = () => storage.get('agreement') === true

let settle = () => {}
const answered = new Promise<void>((resolve) => (settle = resolve))

/** For what a page asks of the phone while the popup still stands over it. Declining leaves the decision to the phone's own question. */
export const consentAnswered = () => (hasAgreed() ? Promise.resolve() : answered)

/** The popup was closed; what is stored stays as it is. */
export const passConsent = () => settle()

export const setAgreed = (isAgreed: boolean) => {
  storage.set('agreement', isAgreed)
  settle()
  if (isAgreed) bus.emit('agreed')
}

/** Runs at once, or as soon as the person accepts. */
export const onceAgreed = (work: () => unknown) => {
  if (hasAgreed()) work()
  else bus.once('agreed', work)
}
