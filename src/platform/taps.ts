import { showModal } from '@/runtime'

/** What people do by hand; other events only tell of something. */
const taps = ['click', 'keydown', 'submit']

/**
 * Does what browsers allow only while a tap is being handled: opens a picker or a window, or copies. For Safari a tap
 * ends with the first wait for anything outside the page. What comes later is asked about, and done in the tap on the
 * answer; nothing comes of a no.
 */
export const inTap = async <T>(title: string, act: () => T): Promise<Awaited<T> | undefined> => {
  // The event stays for as long as its handler has waited for nothing but the page itself.
  const isTapped = taps.includes(globalThis.event?.type ?? '')
  if (isTapped || (await showModal({ title }))) return await act()
  return undefined
}
