import { shallowRef } from 'vue'
import { storage } from '@/platform/storage'

/** By how much the clocks in China are ahead of UTC. */
export const AHEAD = 8 * 3_600_000

/** How late this phone's clock is by the backend's: at least, and at most. Answers tell it in whole seconds. */
let least = -Infinity
let most = Infinity
/** What is taken of it; at a start, until an answer has come, what the last run knew. */
let late = storage.get<number>('clockLate') || 0

/** Learns the time from a request that is being sent. */
export const hearTime = async (request: Promise<Response>) => {
  const asked = Date.now()
  const response = await request
  const time = Date.parse(response.headers.get('date') ?? '')
  if (!time) return response
  const heard = [time - Date.now(), time + 1000 - asked] as const
  least = Math.max(least, heard[0])
  most = Math.min(most, heard[1])
  // One of the clocks has been set since.
  if (least > most) [least, most] = heard
  const known = least > 0 || most < 0 ? Math.round((least + most) / 2) : 0
  if (known !== late) storage.set('clockLate', (late = known))
  noteTime()
  return response
}

const read = () => Date.now() + late
const count = (length: number) => Math.floor((read() + AHEAD) / length)
const readDay = () => count(86_400_000)
const readMinute = () => count(60_000)

/** Both counted from 1970. */
const day = shallowRef(readDay())
const minute = shallowRef(readMinute())

/** Called each minute, and whenever the phone may have slept. */
export const noteTime = () => {
  day.value = readDay()
  minute.value = readMinute()
}

/**
 * The backend's time in ms: parties, deadlines and lists go by it, however wrong this phone's clock is.
 * What a page draws with it is drawn anew on the next day.
 */
export const now = () => {
  void day.value
  return read()
}

/** The same for how long ago something was, or how long it lasts: that is drawn anew each minute. */
export const nowByMinute = () => {
  void minute.value
  return read()
}
