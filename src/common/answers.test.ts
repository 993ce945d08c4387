// @vitest-environment jsdom
import { effectScope, createApp } from 'vue'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { bus, getPages, navigateBack, navigateTo, openFirstPage, reLaunch } from '@/runtime'
import { pageKey } from '@/runtime/page'
import { tabs } from '@/routes'
import { onAnswer, useAnswer } from './answers'

/**
 * Bare paths are enough, as the tests look only at the page stack and the answers.
 */
const [form, picker, detail] = ['/form', '/picker', '/detail']

/** Runs what a page's setup would, on the page in front. */
const onFront = <T>(setup: () => T): T =>
  effectScope().run(() => {
    // The app is never mounted; it only carries the provided page, which `runWithContext` makes
    // injectable for the setup.
    const app = createApp({})
    // Looked up at call time, so `onFront` must come after the navigation to the page it stands
    // for.
    app.provide(pageKey, getPages().at(-1)!)
    return app.runWithContext(setup)
  })!

const opened = (take: (answer: unknown) => void) => {
  navigateTo(form)
  onFront(() => onAnswer('place', take))
}
const open = () => getPages().map(({ route }) => route)

beforeAll(() => {
  const routes = Object.fromEntries(['/', form, picker, detail].map((route) => [route, {}]))
  openFirstPage({ entry: '/', home: '/', tabs, middleIcon: '', routes, load: () => Promise.reject(new Error('not drawn')) })
})
beforeEach(() => {
  vi.useFakeTimers()
  reLaunch('/')
})

test('of two open forms only the one that asked gets the answer, once, and is in front again', () => {
  const [lower, upper, elsewhere] = [vi.fn(), vi.fn(), vi.fn()]
  opened(lower)
  opened(upper)
  // Listens on the bus directly, without the check for the asking page that `onAnswer` makes.
  bus.once('city', elsewhere)
  navigateTo(picker)
  const answer = onFront(useAnswer)
  // The stack is '/', form, form, picker: the picker is at 3, and one step back gives 2, the upper
  // form.
  answer({ place: 'A', city: 'B' })
  answer({ place: 'C' })
  vi.runAllTimers()
  expect(upper.mock.calls).toEqual([['A']])
  expect(lower).not.toHaveBeenCalled()
  expect(elsewhere).toHaveBeenCalledWith('B')
  expect(open()).toEqual(['/', form, form])
})

test('a choice that leads through several pages answers past them all', () => {
  const take = vi.fn()
  opened(take)
  navigateTo(picker)
  navigateTo(detail)
  // The detail page is at 3, so two steps lead to 1, the form, past the picker.
  onFront(useAnswer)({ place: 'A' }, 2)
  vi.runAllTimers()
  expect(take).toHaveBeenCalledOnce()
  expect(open()).toEqual(['/', form])
})

test('after the picker was left an answer does nothing', () => {
  const take = vi.fn()
  opened(take)
  navigateTo(picker)
  const answer = onFront(useAnswer)
  navigateBack()
  // The picker is no longer visible, so the answer is dropped before anything is told or a second
  // step back is taken.
  answer({ place: 'A' })
  vi.runAllTimers()
  expect(take).not.toHaveBeenCalled()
  expect(open()).toEqual(['/', form])
})
