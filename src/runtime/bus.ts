type Handler<T = unknown> = (payload: T) => void

const handlers = new Map<string, Set<Handler>>()
/** What waits for the first who listens. */
const left = new Map<string, unknown>()

/** App-wide events. Pages listen through `useEvent`, which ends with the page. */
export const bus = {
  on<T = unknown>(name: string, handler: Handler<T>) {
    const list = handlers.get(name) ?? new Set()
    handlers.set(name, list.add(handler as Handler))
    if (left.has(name)) {
      const payload = left.get(name) as T
      left.delete(name)
      handler(payload)
    }
    return () => bus.off(name, handler)
  },

  once<T = unknown>(name: string, handler: Handler<T>) {
    const off = bus.on<T>(name, (payload) => {
      off()
      handler(payload)
    })
    return off
  },

  off<T = unknown>(name: string, handler: Handler<T>) {
    handlers.get(name)?.delete(handler as Handler)
  },

  /** For a page that may not be drawn yet: it hears of it then. */
  leave(name: string, payload: unknown) {
    if (bus.has(name)) bus.emit(name, payload)
    else left.set(name, payload)
  },

  /** Whether anybody listens. */
  has(name: string) {
    return Boolean(handlers.get(name)?.size)
  },

  /** Ends every listening to this event, whoever began it. */
  clear(name: string) {
    handlers.delete(name)
  },

  emit(name: string, payload?: unknown) {
    for (const handler of [...(handlers.get(name) ?? [])]) {
      try {
        handler(payload)
      } catch (error) {
        // One listener's fault must not keep the event from the others.
        reportError(error)
      }
    }
  },
}
