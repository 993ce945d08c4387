import { areaOf, inMemory } from '@/runtime/areas'
import { showToast } from '@/runtime/overlays'

/** Key-value storage that survives restarts. Texts are kept as JSON, so a value comes back as it went in. */
const prefix = 'velmora:'

type Area = Storage | ReturnType<typeof inMemory>
const namesIn = (area: Area) => ('keys' in area ? (area as ReturnType<typeof inMemory>).keys() : Object.keys(area))

/** Browsers take half a second over a large value that only one window keeps: they get it when the window is put aside. */
const writtenLater = (area: Area) => {
  const waiting = inMemory()
  const write = () => {
    for (const key of waiting.keys()) {
      try {
        area.setItem(key, waiting.getItem(key)!)
        waiting.removeItem(key)
      } catch {
        // What finds no room lasts as long as the page does.
      }
    }
  }
  globalThis.addEventListener?.('pagehide', write)
  globalThis.document?.addEventListener('visibilitychange', () => document.hidden && write())
  return {
    getItem: (key: string) => waiting.getItem(key) ?? area.getItem(key),
    setItem: waiting.setItem,
    removeItem(key: string) {
      waiting.removeItem(key)
      area.removeItem(key)
    },
    keys: () => [...new Set([...waiting.keys(), ...namesIn(area)])],
  }
}

const shared = areaOf('localStorage')
const ownArea = writtenLater(areaOf('sessionStorage'))

/** What windows don't share, and what ends with them. */
const own = new Set<string>()
const areaFor = (key: string) => (own.has(key) || key.startsWith('page ') ? ownArea : shared)

/** What found no room. It lasts as long as the page does, so that the app goes on and nothing entered is lost. */
const overflow = inMemory()

/** What this window holds on to, as it last read or wrote it, whatever other windows write. */
const held = new Map<string, string | null>()

const readShared = (key: string) => overflow.getItem(key) ?? areaFor(key).getItem(prefix + key)

export const storage = {
  get<T = unknown>(key: string): T | undefined {
    const text = held.has(key) ? held.get(key)! : readShared(key)
    if (text === null) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      // A record that can't be read is as good as none; keeping it would break every later start.
      storage.remove(key)
      return undefined
    }
  },

  set(key: string, value: unknown) {
    const text = JSON.stringify(value ?? '')
    if (held.has(key)) held.set(key, text)
    try {
      areaFor(key).setItem(prefix + key, text)
      overflow.removeItem(key)
    } catch {
      if (overflow.getItem(key) === null) void showToast({ title: '存储空间已满,新内容关闭后不会保留', duration: 3000 })
      overflow.setItem(key, text)
    }
  },

  remove(key: string) {
    if (held.has(key)) held.set(key, null)
    areaFor(key).removeItem(prefix + key)
    overflow.removeItem(key)
  },

  keys() {
    const stored = [...namesIn(shared), ...namesIn(ownArea)].filter((name) => name.startsWith(prefix)).map((name) => name.slice(prefix.length))
    return [...stored, ...overflow.keys()]
  },

  /** Forgets everything but these. */
  keepOnly(keys: string[]) {
    for (const key of storage.keys()) if (!keys.includes(key)) storage.remove(key)
  },

  /** These are kept for this window alone, as long as it is open. */
  keepInWindow(...keys: string[]) {
    for (const key of keys) own.add(key)
  },

  /** From now on these change in this window only by its own hand. */
  hold(...keys: string[]) {
    for (const key of keys) held.set(key, readShared(key))
  },

  /** What every window finds, a held value included. */
  getShared<T = unknown>(key: string): T | undefined {
    try {
      return JSON.parse(readShared(key) ?? '') as T
    } catch {
      return undefined
    }
  },
}
