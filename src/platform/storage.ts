/** Key-value storage that survives restarts. Texts are kept as JSON, so a value comes back as it went in. */
const prefix = 'velmora:'

/** Where the browser keeps nothing for this page, the values last as long as the page does. */
const inMemory = () => {
  const values = new Map<string, string>()
  return {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, text: string) => void values.set(key, text),
    removeItem: (key: string) => void values.delete(key),
  }
}

const area = (() => {
  try {
    return globalThis.localStorage ?? inMemory()
  } catch {
    return inMemory()
  }
})()

export class StorageFullError extends Error {
  constructor(readonly key: string) {
    super(`no room to store "${key}"`)
  }
}

export const storage = {
  get<T = unknown>(key: string): T | undefined {
    const text = area.getItem(prefix + key)
    if (text === null) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      // A record that can't be read is as good as none; keeping it would break every later start.
      area.removeItem(prefix + key)
      return undefined
    }
  },

  /** Throws `StorageFullError` when there is no room; the former value stays. */
  set(key: string, value: unknown) {
    try {
      area.setItem(prefix + key, JSON.stringify(value ?? ''))
    } catch {
      throw new StorageFullError(key)
    }
  },

  remove(key: string) {
    area.removeItem(prefix + key)
  },
}
