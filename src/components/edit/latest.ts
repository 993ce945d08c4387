import { onScopeDispose } from 'vue'
import { useEvent } from '@/runtime'

const open = new Map<string, object[]>()

/**
 * Of several open editors only the one opened last takes what arrives; when it closes, the one before it.
 */
export const useLatestEvent = <T>(name: string, handler: (payload: T) => void) => {
  const own = {}
  const editors = open.get(name) ?? []
  open.set(name, editors)
  editors.push(own)
  onScopeDispose(() => editors.splice(editors.indexOf(own), 1))
  useEvent<T>(name, (payload) => {
    if (editors.at(-1) === own) handler(payload)
  })
}
