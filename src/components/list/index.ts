export { default as ListView } from './ListView.vue'
export { default as NoNetwork } from './NoNetwork.vue'
export { listOptions } from './options'
export { usePager, type PageAnswer, type Pager } from './pager'
