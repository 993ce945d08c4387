/** Key-value storage that survives restarts. Texts are kept as JSON, so a value comes back as it went in. */
const prefix = 'velmora:'

export class StorageFullError extends Error {
  constructor(readonly key: string) {
    super(`no room to store "${key}"`)
  }
}

export const storage = {
  get<T = unknown>(key: string): T | undefined {
    const text = localStorage.getItem(prefix + key)
    if (text === null) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      // A record that can't be read is as good as none; keeping it would break every later start.
      localStorage.removeItem(prefix + key)
      return undefined
    }
  },

  /** Throws `StorageFullError` when there is no room; the former value stays. */
  set(key: string, value: unknown) {
    try {
      localStorage.setItem(prefix + key, JSON.stringify(value ?? ''))
    } catch {
      throw new StorageFullError(key)
    }
  },

  remove(key: string) {
    localStorage.removeItem(prefix + key)
  },
}
