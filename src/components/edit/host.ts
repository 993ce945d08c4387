import { onScopeDispose, watch, type WatchSource } from 'vue'
import { callhandler, registerhandler } from '@/common/appbridge'

/** Takes what a native host sends its editor, and hands it every change of the draft. */
export const useHost = (take: (message: unknown) => void, draft: WatchSource) => {
  let isClosed = false
  onScopeDispose(() => (isClosed = true))
  // A bridge knows no way to stop listening.
  registerhandler('appBridgeGetTextImg', (message) => {
    if (!isClosed) take(message)
  })
  callhandler('appBridgeInit', 'true')
  watch(draft, (written) => callhandler('appBridgeSaveDraft', written))
}
