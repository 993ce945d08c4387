/** Copies of pictures and films that the app keeps to be quicker. What a browser keeps by itself, it neither counts nor gives up. */
const stores = async () => ('caches' in globalThis ? Promise.all((await caches.keys()).map((name) => caches.open(name))) : [])

/** In bytes. */
export const cacheSize = async () => {
  let size = 0
  for (const store of await stores()) {
    for (const request of await store.keys()) size += (await (await store.match(request))?.blob())?.size ?? 0
  }
  return size
}

export const clearCache = async () => {
  if ('caches' in globalThis) await Promise.all((await caches.keys()).map((name) => caches.delete(name)))
}
