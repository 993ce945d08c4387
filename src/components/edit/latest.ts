import { onScopeDispose } from 'vue'

const open: object[] = []

/** Of several open editors only the one opened last takes what arrives; when it closes, the one before it. */
export const useLatest = () => {
  const own = {}
  open.push(own)
  onScopeDispose(() => open.splice(open.indexOf(own), 1))
  return () => open.at(-1) === own
}
