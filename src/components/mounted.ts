import { createApp, h, nextTick, shallowReactive, type Component } from 'vue'
import { Page, pageKey } from '@/runtime/page'

/** For tests: a component on a page of its own, with properties to change and the events it emitted, in order. */
export const mounted = async (component: Component, given: Record<string, unknown> = {}, listen: string[] = []) => {
  const props = shallowReactive(given)
  const events: [name: string, payload: unknown][] = []
  const listeners = Object.fromEntries(
    listen.map((name) => [`on${name[0]?.toUpperCase()}${name.slice(1)}`, (payload: unknown) => events.push([name, payload])]),
  )
  const page = new Page('test', '/pages/test/index', {})
  page.view.visible = true
  const host = document.body.appendChild(document.createElement('div'))
  createApp({ render: () => h(component, { ...props, ...listeners }) }).provide(pageKey, page).mount(host)
  await nextTick()
  const find = <E extends HTMLElement>(selector: string, text = '') =>
    [...host.querySelectorAll<E>(selector)].find((element) => element.textContent?.includes(text))
  return {
    host,
    page,
    props,
    events,
    find,
    async tap(selector: string, text = '') {
      const element = find(selector, text)
      if (!element) throw new Error(`nothing to tap: ${selector} ${text}`)
      element.click()
      await nextTick()
    },
  }
}
