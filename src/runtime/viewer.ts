import { shallowRef, type Component } from 'vue'
import { frontPage } from './navigation'

interface Viewer {
  key: symbol
  component: Component
  pictures: string[]
  first: number
}
export const viewer = shallowRef<Viewer>()

/** Shows pictures over the whole screen, to swipe and to enlarge. */
export const previewImage = async ({ urls, current = 0 }: { urls: string[]; current?: number | string }) => {
  const first = typeof current === 'number' ? current : Math.max(0, urls.indexOf(current))
  const page = frontPage.value
  const { default: component } = await import('./parts/PictureViewer.vue')
  // Whoever has gone on to another page meanwhile is done with them.
  if (frontPage.value === page) viewer.value = { key: Symbol(), component, pictures: urls, first }
}
