// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mounted } from '@/components/mounted'
import { useRowSending, useSending } from './sending'

vi.mock('@/runtime', async () => ({ ...(await import('@/runtime/page')), ...(await import('@/runtime/renewal')) }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const onPage = async () => {
  let sending!: ReturnType<typeof useSending>
  const { page } = await mounted({ setup: () => ((sending = useSending()), () => null) })
  return { page, ...sending }
}

it('sends once, takes the open field first, and stays busy until the page has gone', async () => {
  const { isSending, send, leave } = await onPage()
  const field = document.body.appendChild(document.createElement('input'))
  let typed = ''
  field.addEventListener('blur', () => (typed = field.value))
  field.focus()
  field.value = '山野'
  const sent: string[] = []
  const close = vi.fn()
  const tap = () =>
    send(async () => {
      sent.push(typed)
      await leave(close)
    })
  void tap()
  void tap()
  await vi.advanceTimersByTimeAsync(600)
  void tap()
  expect([sent, close.mock.calls.length, isSending.value]).toEqual([['山野'], 1, true])
  await vi.advanceTimersByTimeAsync(1000)
  expect(isSending.value).toBe(false)
  await send(() => Promise.reject({ statusCode: 200, data: {} }))
  expect(isSending.value).toBe(false)
})

it('closes a page that another one has covered meanwhile once it is seen again', async () => {
  const { page, leave } = await onPage()
  let closed = 0
  page.view.visible = false
  void leave(() => (closed += Number(page.view.visible)))
  await vi.advanceTimersByTimeAsync(2000)
  expect(closed).toBe(0)
  page.view.visible = true
  page.run('show')
  page.run('show')
  expect(closed).toBe(1)
})

it('gives each row a turn of its own', async () => {
  const { isSending, send } = useRowSending()
  const sent: string[] = []
  const tap = (id: string) => send(id, async () => {
    sent.push(id)
    await new Promise((resolve) => setTimeout(resolve, 100))
  })
  for (const id of ['a', 'b', 'a']) void tap(id)
  expect([sent, isSending('a'), isSending('c')]).toEqual([['a', 'b'], true, false])
  await vi.advanceTimersByTimeAsync(100)
  void tap('a')
  expect(sent).toEqual(['a', 'b', 'a'])
})
