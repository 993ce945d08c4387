import { showModal } from '@/runtime'

/** What people do by hand; other events only tell of something. */
const taps = ['click', 'keydown', 'submit']

/** The event stays for as long as its handler has waited for nothing but the page itself. */
export const isTapped = () => taps.includes(globalThis.event?.type ?? '')

/**
 * Does what browsers allow only while a tap is being handled: opens a picker or a window, or copies. For Safari a tap
 * ends with the first wait for anything outside the page. What comes later is asked about, and done in the tap on the
 * answer; nothing comes of a no.
 */
export const inTap = async <T>(title: string, act: () => T): Promise<Awaited<T> | undefined> => {
  if (isTapped() || (await showModal({ title }))) return await act()
  return undefined
}
