import { restartAt } from '@/platform/installer'
import { storage } from '@/platform/storage'

/*
 * All windows of a browser share one person. Where another window has signed out or signed in as somebody
 * else, this one starts again, and sends nothing in the name of whom it still shows.
 */

type Read = typeof storage.get

const personOf = (read: Read) => JSON.stringify([read('token') || '', read<{ userId?: string }>('userInfo')?.userId ?? ''])

export const isSomebodyElse = () => personOf(storage.getShared) !== personOf(storage.get)

let timer: ReturnType<typeof setTimeout> | undefined

/** A sign-in writes its values one after the other; starting waits until all are there. */
const startAgain = () => {
  clearTimeout(timer)
  timer = setTimeout(() => restartAt('/pages/index/index'), 500)
}

/** For a request that may not be sent any more: never answers. */
export const leaveToOther = () => {
  if (!timer) startAgain()
  return new Promise<never>(() => {})
}

/** Looks whenever another window writes, and when the browser brings back a page that it had put aside. */
export const watchWindows = () => {
  const look = () => {
    if (isSomebodyElse()) startAgain()
  }
  addEventListener('storage', look)
  addEventListener('pageshow', look)
}
