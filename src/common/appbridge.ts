// Talks to a native app that shows pages of ours in its own web view.

type Reply = (answer: unknown) => void

interface Bridge {
  callHandler: (name: string, data: unknown, reply: Reply) => void
  registerHandler: (name: string, handler: (data: unknown, reply: Reply) => void) => void
}

interface HostWindow {
  WebViewJavascriptBridge?: Bridge
  WVJBCallbacks?: ((bridge: Bridge) => void)[]
}

/** The editor pages of this app are shown by the app itself. */
export const isBridge = false

const isIOS = () => /iPhone|iPad|iPod/.test(navigator.userAgent)

/** Calls wait until the host is there, or until nobody wants them any more. */
const withBridge = (use: (bridge: Bridge) => void, signal?: AbortSignal) => {
  const host = window as HostWindow
  if (host.WebViewJavascriptBridge) return use(host.WebViewJavascriptBridge)
  if (!isIOS()) {
    const ready = () => {
      if (host.WebViewJavascriptBridge) use(host.WebViewJavascriptBridge)
    }
    return document.addEventListener('WebViewJavascriptBridgeReady', ready, { once: true, signal })
  }
  if (signal?.aborted) return
  signal?.addEventListener('abort', () => {
    host.WVJBCallbacks = host.WVJBCallbacks?.filter((waiting) => waiting !== use)
  })
  if (host.WVJBCallbacks) return void host.WVJBCallbacks.push(use)
  host.WVJBCallbacks = [use]
  // The host sees the address and puts its bridge into the page.
  const frame = document.createElement('iframe')
  frame.hidden = true
  frame.src = 'wvjbscheme://__BRIDGE_LOADED__'
  document.documentElement.append(frame)
  frame.remove()
}

/** Whether a native app shows this page. */
export const hasHost = () => Boolean((window as HostWindow).WebViewJavascriptBridge)

/** iOS hands records over as they are, Android as JSON text. */
const read = (data: unknown): unknown => (isIOS() ? data || {} : JSON.parse(String(data || '{}')))

const call = (name: string, data: { extras?: unknown }, callback?: Reply) =>
  withBridge((bridge) =>
    bridge.callHandler(name, data, (answer) => callback?.({ ...(read(answer) as object), extras: data.extras })),
  )

export const saveTextImg = (data: { extras?: unknown; [field: string]: unknown }, callback?: Reply) =>
  call('appBridgeSaveTextImg', data, callback)

export const close = (callback?: Reply) => call('appBridgeClose', {}, callback)

/** What the host may call by name; without a handler its data goes straight back. */
export const registerHandler = (name: string, handler?: (data: unknown, reply: Reply) => void) =>
  withBridge((bridge) =>
    bridge.registerHandler(name, (data, reply) => {
      if (handler) handler(read(data), reply)
      else reply(data)
    }),
  )

/** The editor pages' own calls: any data, and no answer that matters. */
export const callhandler = (name: string, data: unknown, signal?: AbortSignal) =>
  withBridge((bridge) => bridge.callHandler(name, data, () => {}), signal)

const readJson = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** What the host sends an editor page; a text that is no JSON, such as HTML, arrives as it is. */
export const registerhandler = (name: string, handler: (data: unknown) => void, signal?: AbortSignal) =>
  withBridge(
    (bridge) =>
      bridge.registerHandler(name, (data) => {
        // A bridge knows no way to stop listening.
        if (signal?.aborted) return
        const value = typeof data === 'string' ? readJson(data) : data
        handler(typeof value === 'object' ? value : data)
      }),
    signal,
  )
