// @vitest-environment jsdom
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { hideLoading, modals, showLoading } from './overlays'
import { missed, undisturbed, useHold } from './renewal'

const reload = vi.fn()
const page = (entry: string) => `<script src="/wall.js"></script><script type="module" src="/assets/${entry}.js"></script>`
const script = 'text/javascript'
const html = 'text/html'
/** What the server has, by address. */
let files: Record<string, [type: string, text: string]>

document.documentElement.innerHTML = page('index-1')
vi.stubGlobal('location', { ...location, reload })
vi.stubGlobal('fetch', async (address: string) => {
  const [type, text] = files[address] ?? []
  if (address === '/' && !text) throw new TypeError('no line')
  return new Response(text ?? '', { status: text ? 200 : 404, headers: { 'content-type': type ?? 'text/plain' } })
})

beforeEach(() => {
  reload.mockClear()
  files = { '/': [html, page('index-2')], '/assets/index-2.js': [script, 'new'] }
})

test.each<[string, Partial<typeof files>]>([
  ['there is no line', { '/': [html, ''] }],
  ['somebody else answers, as a hotel does', { '/': [html, '<p>Welcome</p>'] }],
  ['the version is the same', { '/': [html, page('index-1')] }],
  ['the new version is only half in place', { '/assets/index-2.js': [script, ''] }],
  ['every unknown address leads to the first page', { '/assets/index-2.js': [html, page('index-2')] }],
])('the app goes on as it is where %s', async (_, given) => {
  Object.assign(files, given)
  expect(await missed()).toBe(false)
  expect(reload).not.toHaveBeenCalled()
})

test('it starts anew for a newer version, once what is being sent has an answer and no mask waits for an upload', async () => {
  const pause = () => new Promise((resolve) => setTimeout(resolve, 400))
  let answer = () => {}
  const sent = undisturbed(() => new Promise<void>((resolve) => (answer = resolve)))
  showLoading()
  const begun = missed()
  await pause()
  expect(reload).not.toHaveBeenCalled()
  answer()
  await sent
  await pause()
  expect(reload).not.toHaveBeenCalled()
  hideLoading()
  await begun
  expect(reload).toHaveBeenCalledOnce()
})

test('who would lose something is asked', async () => {
  const scope = effectScope()
  scope.run(() => useHold(() => true))
  for (const isWanted of [false, true]) {
    const begun = missed()
    await vi.waitFor(() => expect(modals).toHaveLength(1))
    expect(reload).not.toHaveBeenCalled()
    modals[0]!.answer(isWanted)
    await begun
  }
  expect(reload).toHaveBeenCalledOnce()
  scope.stop()
  await missed()
  expect(reload).toHaveBeenCalledTimes(2)
})
