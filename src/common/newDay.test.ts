// @vitest-environment jsdom
import { defineComponent } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mounted } from '@/components/mounted'
import { usePage } from '@/runtime'
import type { Page } from '@/runtime/page'
import { noteTime } from './clock'
import { today } from './utils/calendar'
import { useNewDay } from './newDay'

const goTo = (time: string) => vi.setSystemTime(`${time}+08:00`)
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  goTo('2026-03-01T22:00')
  noteTime()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Something that was read today on a page; `read` may fail. */
const open = async () => {
  let readOn = today()
  let page!: Page
  const read = vi.fn(async () => void (readOn = today()))
  await mounted(defineComponent(() => {
    page = usePage()
    useNewDay(() => readOn, read)
    return today
  }))
  page.view.front = true
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  return {
    page, read,
    /** The page is shown again: the app has come back, or a page above it has closed. */
    async show() {
      page.run('show')
      noteTime()
      await settle()
    },
    async turn(event: string) {
      dispatchEvent(new Event(event))
      await settle()
    },
  }
}

it('is read again once on each day on which somebody looks at it', async () => {
  const { page, read, show } = await open()
  await show()
  goTo('2026-03-01T23:59')
  await show()
  expect(read).toHaveBeenCalledTimes(0)
  goTo('2026-03-02T00:01')
  page.view.front = false
  await show()
  expect(read).toHaveBeenCalledTimes(0)
  page.view.front = true
  await show()
  await show()
  expect(read).toHaveBeenCalledTimes(1)
  goTo('2026-03-09T08:00')
  await show()
  expect(read).toHaveBeenCalledTimes(2)
})

it('is read again at midnight, and drawn anew, while somebody looks', async () => {
  const { read, turn } = await open()
  goTo('2026-03-02T00:00')
  noteTime()
  await turn('focus')
  expect(read).toHaveBeenCalledTimes(1)
  expect(document.body.lastElementChild?.textContent).toBe('2026-03-02')
})

it('waits for the network, and tries again after a failure', async () => {
  const { read, show, turn } = await open()
  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  goTo('2026-03-02T08:00')
  await show()
  expect(read).toHaveBeenCalledTimes(0)
  online.mockReturnValue(true)
  read.mockImplementationOnce(async () => {})
  await turn('online')
  expect(read).toHaveBeenCalledTimes(1)
  await show()
  await show()
  expect(read).toHaveBeenCalledTimes(2)
})
