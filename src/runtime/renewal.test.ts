// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { modals } from './overlays'
import { fetchAhead, late, missed, watchRenewal } from './renewal'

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

test('for a newer version the person is asked', async () => {
  for (const isWanted of [false, true]) {
    const begun = missed()
    await vi.waitFor(() => expect(modals).toHaveLength(1))
    expect(reload).not.toHaveBeenCalled()
    modals[0]!.answer(isWanted)
    await begun
  }
  expect(reload).toHaveBeenCalledOnce()
})

test('what is fetched ahead asks nothing; a part that is needed does, each time that it is to show something', async () => {
  watchRenewal()
  const load = () => {
    const payload = new Error('gone')
    dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
    return Promise.reject(payload)
  }
  await fetchAhead(load)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(modals).toHaveLength(0)

  const Part = late(load)
  const sale = ref(1)
  const app = createApp(() => h(Part, { sale: sale.value }))
  app.config.errorHandler = () => {}
  app.mount(document.createElement('div'))
  for (let tap = 1; tap <= 3; tap += 1) {
    sale.value = tap
    await vi.waitFor(() => expect(modals).toHaveLength(1))
    modals[0]!.answer(false)
    await new Promise((resolve) => setTimeout(resolve, 50))
    expect(modals).toHaveLength(0)
  }
  app.unmount()
})
