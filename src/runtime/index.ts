export { bus } from './bus'
export { decode, parseAddress, type Query } from './address'
export { navbarHeight, useKeyboardHeight } from './heights'
export { focusIn, useLayer } from './layers'
export {
  getPages,
  frontPage,
  intercept,
  navigateBack,
  navigateTo,
  openFirstPage,
  preloadPage,
  pressBack,
  reLaunch,
  redirectTo,
  renewPages,
  setTitle,
  switchTab,
  type AppPages,
  type ChangeKind,
  type TabItem,
} from './navigation'
export {
  onBackPress,
  onHide,
  onLoad,
  onPageScroll,
  onReachBottom,
  onReady,
  onShow,
  onUnload,
  useEvent,
  usePage,
  useRect,
  useTimers,
  type Page,
  type PageOptions,
} from './page'
export {
  hideLoading,
  hideToast,
  setCover,
  showActionSheet,
  showLoading,
  showModal,
  showToast,
  vSaying,
  withLoading,
  type ModalOptions,
  type ToastOptions,
} from './overlays'
export { late, missed, watchRenewal } from './renewal'
export { onMiddleButtonTap, removeTabBarBadge, setTabBarBadge } from './tabBar'
export { Motion, MotionGroup } from './parts/motion'
export { isOfKeyboard, vFits, vTakes } from './typing'
export { previewImage } from './viewer'
export { default as NavBar } from './parts/NavBar.vue'
export { default as PhoneShell } from './parts/PhoneShell.vue'
