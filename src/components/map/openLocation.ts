import { createApp } from 'vue'
import { frontPage, showToast } from '@/runtime'
import { pageKey } from '@/runtime/page'

export interface Destination {
  latitude: number
  longitude: number
  name: string
}

let isOpen = false

/** Shows a place on the map, above the page in front; from there the way leads on to the map app. */
export const openLocation = async (place: Destination) => {
  const page = frontPage.value
  const host = page?.host
  // The first tap may still be fetching the map.
  if (!page || !host || isOpen) return
  // What has no position is stored as nothing or as zeros.
  if (!place.latitude || !place.longitude) return showToast('这个地点没有位置信息')
  isOpen = true
  const { default: PlaceScreen } = await import('./PlaceScreen.vue').catch((error: unknown) => {
    isOpen = false
    throw error
  })
  const layer = document.createElement('div')
  const app = createApp(PlaceScreen, {
    place,
    onClosed: () => {
      isOpen = false
      app.unmount()
      layer.remove()
    },
  })
  app.provide(pageKey, page)
  host.append(layer)
  app.mount(layer)
}
