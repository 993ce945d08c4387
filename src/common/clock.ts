import { shallowRef } from 'vue'

/** By how much the clocks in China are ahead of UTC. */
export const AHEAD = 8 * 3_600_000

/** By how much the backend's clock is ahead of this phone's: at least, and at most. Answers tell it in whole seconds. */
let least = -Infinity
let most = Infinity

/** An answer's `Date` header, and when it was asked for. */
export const hearTime = (date: string | null, asked: number) => {
  const time = Date.parse(date ?? '')
  if (!time) return
  const heard = [time - Date.now(), time + 1000 - asked] as const
  least = Math.max(least, heard[0])
  most = Math.min(most, heard[1])
  // One of the clocks has been set since.
  if (least > most) [least, most] = heard
  noteDay()
}

const read = () => Date.now() + Math.min(Math.max(0, least), most)
const readDay = () => Math.floor((read() + AHEAD) / 86_400_000)

/** Counted from 1970. */
const day = shallowRef(readDay())

/** Called whenever another day may have begun in China. */
export const noteDay = () => {
  day.value = readDay()
}

/**
 * The backend's time in ms: parties, deadlines and lists go by it, however wrong this phone's clock is.
 * What a page draws with it is drawn anew on the next day.
 */
export const now = () => {
  void day.value
  return read()
}
