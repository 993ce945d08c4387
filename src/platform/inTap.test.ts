// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { showModal } from '@/runtime'
import { pickImages } from './images'
import type * as permissions from './permissions'

vi.mock('@/runtime', () => ({ showModal: vi.fn(), showToast: vi.fn() }))
URL.createObjectURL = () => 'blob:picture'
// Nothing loads pictures here.
vi.spyOn(HTMLImageElement.prototype, 'src', 'set').mockImplementation(function (this: HTMLImageElement) {
  setTimeout(() => this.dispatchEvent(new Event('load')))
})

const opened = vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
  // An own property hides the prototype's `files`, whose setter takes no plain array.
  Object.defineProperty(this, 'files', { value: [new File(['a'], 'a.png')] })
  this.dispatchEvent(new Event('change'))
})

/** As browsers do: the event stays while its handler and what that left waiting for the page alone are at work. */
const tap = <T>(handler: () => T) => {
  vi.stubGlobal('event', new Event('click'))
  // Promise callbacks run before this zero timer, so a handler that awaits only settled promises
  // still finds the event. The timer is set ahead of `handler()` because timers of equal delay
  // fire in order: the one of 'a moment' comes second, when the event is gone.
  setTimeout(() => vi.stubGlobal('event', undefined))
  return handler()
}

let request: typeof permissions.request
beforeEach(async () => {
  const query = () => new Promise((resolve) => setTimeout(resolve, 5, { state: 'prompt' }))
  vi.stubGlobal('navigator', { permissions: { query } })
  // `permissions` queries once, as it loads, so each test needs a fresh copy that sees the stubbed
  // navigator.
  vi.resetModules()
  ;({ request } = await import('./permissions'))
  // Twice the 5 ms an answer takes, so that `request` finds settled promises during the tap.
  await new Promise((resolve) => setTimeout(resolve, 10))
})
// Forgets the calls but keeps the implementations, which the prototype spies are given just once.
afterEach(() => void vi.clearAllMocks())

it.each<[string, boolean, () => unknown]>([
  ['nothing', true, () => {}],
  ['the page itself', true, () => nextTick()],
  ['the permissions', true, async () => (await request('albumRead')) + (await request('camera'))],
  ['a moment', false, () => new Promise((resolve) => setTimeout(resolve))],
])('a picker that waited for %s opens in the tap: %s', async (_, isInTime, wait) => {
  let answer = (_wants: boolean) => {}
  // Stays open until the second tap, so the counts below are taken before anybody answers.
  vi.mocked(showModal).mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const picked = tap(async () => {
    await wait()
    return pickImages()
  })
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(opened).toHaveBeenCalledTimes(Number(isInTime))
  expect(showModal).toHaveBeenCalledTimes(Number(!isInTime))
  // Late, it opens in the tap on the question.
  tap(() => answer(true))
  expect(await picked).toMatchObject([{ name: 'a.png' }])
})

// No tap is under way here, so the question comes first.
it('opens nothing for whoever declines', async () => {
  vi.mocked(showModal).mockResolvedValue(false)
  expect(await pickImages()).toEqual([])
  expect(opened).not.toHaveBeenCalled()
})
