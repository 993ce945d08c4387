// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { callhandler, close, registerHandler, saveTextImg } from './appbridge'

type Reply = (answer: unknown) => void
/**
 * The two globals through which a host is reached: the bridge itself, and the queue of callbacks
 * waiting for one.
 */
const host = window as { WebViewJavascriptBridge?: unknown; WVJBCallbacks?: ((bridge: unknown) => void)[] }

const makeBridge = (answer: unknown) => {
  const handlers: Record<string, (data: unknown, reply: Reply) => void> = {}
  return {
    handlers,
    callHandler: vi.fn((_name: string, _data: unknown, reply: Reply) => reply(answer)),
    registerHandler: (name: string, handler: (data: unknown, reply: Reply) => void) => (handlers[name] = handler),
  }
}

const on = (device: 'iPhone' | 'Android') => vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device)

// Both globals go, so that each test starts without a host.
beforeEach(() => {
  delete host.WebViewJavascriptBridge
  delete host.WVJBCallbacks
})

describe('the bridge to a native host', () => {
  it('waits on Android until the host is ready, and reads its JSON text', () => {
    on('Android')
    const answered = vi.fn()
    saveTextImg({ html: 'a', extras: 7 }, answered)
    expect(answered).not.toHaveBeenCalled()
    host.WebViewJavascriptBridge = makeBridge('{"ok":true}')
    document.dispatchEvent(new Event('WebViewJavascriptBridgeReady'))
    // The host's text is parsed and the caller's own `extras` is added to it: {"ok":true} and 7
    // become one record.
    expect(answered).toHaveBeenCalledWith({ ok: true, extras: 7 })
  })

  it.each(['Android', 'iPhone'] as const)('takes an empty answer on %s as an empty record', (device) => {
    on(device)
    host.WebViewJavascriptBridge = makeBridge('')
    const answered = vi.fn()
    close(answered)
    // An empty string is not valid JSON, so it needs handling of its own. This matcher treats an
    // undefined key like a missing one.
    expect(answered).toHaveBeenCalledWith({ extras: undefined })
  })

  it('queues the calls on iOS until the host takes them', () => {
    on('iPhone')
    close()
    close()
    const bridge = makeBridge({})
    // Plays the host's part: each queued callback is given the bridge.
    host.WVJBCallbacks?.forEach((use) => use(bridge))
    expect(bridge.callHandler.mock.calls.map(([name]) => name)).toEqual(['appBridgeClose', 'appBridgeClose'])
    // No iframe may be left behind in the document once the calls are through.
    expect(document.querySelector('iframe')).toBeNull()
  })

  it.each(['Android', 'iPhone'] as const)('forgets on %s what a closed page had to say', (device) => {
    on(device)
    const page = new AbortController()
    // One call is made before the page closes and one after, as both must be dropped.
    callhandler('appBridgeInit', 'true', page.signal)
    page.abort()
    callhandler('appBridgeClose', 'true', page.signal)
    const bridge = makeBridge({})
    // The host arrives both ways, through the queue and through the ready event, so one test body
    // covers both devices.
    host.WVJBCallbacks?.forEach((use) => use(bridge))
    host.WebViewJavascriptBridge = bridge
    document.dispatchEvent(new Event('WebViewJavascriptBridgeReady'))
    expect(bridge.callHandler).not.toHaveBeenCalled()
  })

  it('sends data back as it came where no handler takes it', () => {
    on('Android')
    const bridge = makeBridge('')
    host.WebViewJavascriptBridge = bridge
    const handler = vi.fn()
    registerHandler('with', handler)
    registerHandler('without')
    const reply = vi.fn()
    bridge.handlers.with!('{"html":"a"}', reply)
    expect(handler).toHaveBeenCalledWith({ html: 'a' }, reply)
    // Without a handler the reply gets the original text, not the parsed record that the other
    // handler received.
    bridge.handlers.without!('{"html":"a"}', reply)
    expect(reply).toHaveBeenCalledWith('{"html":"a"}')
  })
})
