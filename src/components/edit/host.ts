import { onScopeDispose, watch, type WatchSource } from 'vue'
import { callhandler, registerhandler } from '@/common/appbridge'

/** Talks with the native host of an editor page for as long as the page is open. */
export const useBridge = () => {
  const end = new AbortController()
  onScopeDispose(() => end.abort())
  return {
    tell: (name: string, data: unknown) => callhandler(name, data, end.signal),
    listen: (name: string, handler: (message: unknown) => void) => registerhandler(name, handler, end.signal),
  }
}

/** Takes what a native host sends its editor, and hands it every change of the draft. */
export const useHost = (take: (message: unknown) => void, draft: WatchSource) => {
  const { tell, listen } = useBridge()
  listen('appBridgeGetTextImg', take)
  tell('appBridgeInit', 'true')
  watch(draft, (written) => tell('appBridgeSaveDraft', written))
}
