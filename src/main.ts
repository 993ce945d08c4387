import { createApp, type Component } from 'vue'
import './styles/theme.css'
import App from './App.vue'
import ConfirmModal from './components/modal/confirmModal/index.vue'
import { env, isLocal } from './common/config'
// All calls go through it, whichever page comes first.
import './common/http'
import { rong } from './common/im'
import { findAddress } from './common/map'
import { go, installGuard } from './common/navigation'
import { SQLite } from './common/sqlite'
import { appShown, launch, onError } from './launch'
import Home from './pages/index/index.vue'
import { closeSplash } from './platform/device'
import { setCrashUrl } from './platform/crash'
import { setGeocoder } from './platform/location'
import { openFirstPage } from './runtime'
import { followPictures } from './runtime/pictures'
import { followTaps } from './runtime/taps'
import { followTyping } from './runtime/typing'
import { entry, home, middleIcon, routes, tabs } from './routes'

setCrashUrl(env.crashUrl)
setGeocoder(findAddress)

const pages = import.meta.glob<{ default: Component }>(
  ['./pages/**/*.vue', './components/{scan,tabBarPopUp,images,shareContent}/**/*.vue', '!./**/parts/**', '!./pages/gallery/**', '!./pages/index/index.vue'],
)
// Most people start here, and a chunk of its own would come later.
pages['./pages/index/index.vue'] = async () => ({ default: Home })
// A question must come up without a connection too.
pages['./components/modal/confirmModal/index.vue'] = async () => ({ default: ConfirmModal })
if (isLocal) {
  routes['/pages/gallery/index'] = { title: '组件', isOpen: true }
  pages['./pages/gallery/index.vue'] = () => import('./pages/gallery/index.vue')
}

installGuard()
openFirstPage({
  entry,
  home,
  tabs,
  middleIcon,
  routes,
  load: async (route) => (await pages[`.${route}.vue`]!()).default,
})

const app = createApp(App)
app.config.errorHandler = (error, instance, where) => {
  console.error('抛出全局异常', instance?.$options.__name ?? '', where, error)
}
addEventListener('error', ({ error, message }) => onError(error ?? message))
addEventListener('unhandledrejection', (event) => {
  // Refused and lost calls and declined dialogs are told where they happen; only faults are reported.
  if (event.reason instanceof Error) onError(event.reason)
  else event.preventDefault()
})
document.addEventListener('visibilitychange', () => {
  if (document.visibilityState === 'visible') appShown()
})

followPictures()
followTaps()
followTyping()
app.mount('#app')
setTimeout(closeSplash, 10)
launch()
appShown()

// For journeys that act as somebody without going through the pages.
if (isLocal) Object.assign(window, { velmora: { go, rong, SQLite } })
