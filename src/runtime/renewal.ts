import { defineAsyncComponent, defineComponent, onUpdated, type Component } from 'vue'
import { showModal, showToast } from './overlays'

/*
 * Once a newer version has been put in place, the server no longer has what this one loads late. The app then starts
 * anew where it is: the browser's history keeps the pages, the one just asked for included.
 */

const read = async (address: string, kind: string, cache?: RequestCache) => {
  const answer = await fetch(address, { cache, signal: AbortSignal.timeout(20_000) })
  // Some servers answer every address with the app's page.
  if (!answer.ok || !answer.headers.get('content-type')?.includes(kind)) throw new Error(`${address} isn't there`)
  return answer.text()
}

const entryOf = (page: Document) => page.querySelector('script[type=module][src]')?.getAttribute('src')

/** Whether starting anew helps. Nobody does so on a dead line, nor while a new version is only half in place. */
const helps = async (script?: string) => {
  const entry = entryOf(new DOMParser().parseFromString(await read('/', 'html', 'no-store'), 'text/html'))
  if (!entry) return false
  if (entry !== entryOf(document)) return Boolean(await read(entry, 'javascript'))
  if (!script || !(await read(script, 'javascript'))) return false
  // Some browsers never ask again for a script that once failed to come.
  return import(/* @vite-ignore */ script).then(() => false, () => true)
}

/** Nothing tells what all pages hold, nor what is on its way: the person knows. */
const startAnew = async () => {
  const question = { title: '需要重新加载', content: '没有保存的内容会丢失', cancelText: '以后再说', confirmText: '重新加载' }
  if (!(await showModal(question))) return
  addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), { capture: true })
  location.reload()
}

let looking: Promise<boolean> | undefined

/** For whatever is loaded late and didn't come. Answers whether only starting anew can bring it. */
export const missed = (script?: string) => {
  looking ??= helps(script)
    .catch(() => false)
    .then(async (isNeeded) => {
      if (isNeeded) await startAnew()
      return isNeeded
    })
    .finally(() => (looking = undefined))
  return looking
}

/** Stands for a part that only the newer version has: once it is to show something, as after a second tap, the question comes again. */
const Missing = defineComponent({
  inheritAttrs: false,
  setup() {
    onUpdated(() => void missed())
    return () => null
  },
})

/** A part of a page whose code comes when it is first needed; over a broken line, as soon as it can. */
export const late = <Part extends Component>(load: () => Promise<Part | { default: Part }>) =>
  defineAsyncComponent<Part>({
    loader: load as () => Promise<Part>,
    errorComponent: Missing,
    async onError(_, retry, fail, attempts) {
      if (await looking) return fail()
      if (attempts === 1) void showToast('网络连接失败')
      setTimeout(retry, Math.min(attempts * 2000, 20_000))
    },
  })

let ahead = 0

/** Nobody waits for what is fetched ahead: whether it can come is found out once it is asked for. */
export const fetchAhead = async (load: () => Promise<unknown>) => {
  ahead += 1
  await load().catch(() => {})
  ahead -= 1
}

/** The build lets each `import()` tell of its failure. */
export const watchRenewal = () =>
  addEventListener('vite:preloadError', ({ payload }) => {
    if (!ahead) void missed(/http\S+\.js$/.exec(payload.message)?.[0])
  })
