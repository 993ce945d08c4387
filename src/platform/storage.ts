import { showToast } from '@/runtime/overlays'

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

/** What found no room. It lasts as long as the page does, so that the app goes on and nothing entered is lost. */
const overflow = inMemory()

export const storage = {
  get<T = unknown>(key: string): T | undefined {
    const text = overflow.getItem(key) ?? area.getItem(prefix + key)
    if (text === null) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      // A record that can't be read is as good as none; keeping it would break every later start.
      area.removeItem(prefix + key)
      return undefined
    }
  },

  set(key: string, value: unknown) {
    const text = JSON.stringify(value ?? '')
    try {
      area.setItem(prefix + key, text)
      overflow.removeItem(key)
    } catch {
      if (overflow.getItem(key) === null) void showToast({ title: '存储空间已满,新内容关闭后不会保留', duration: 3000 })
      overflow.setItem(key, text)
    }
  },

  remove(key: string) {
    area.removeItem(prefix + key)
    overflow.removeItem(key)
  },
}
