/** Stands in where the browser keeps nothing for this page: the values last as long as the page does. */
export const inMemory = () => {
  const values = new Map<string, string>()
  return {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, text: string) => void values.set(key, text),
    removeItem: (key: string): void => void values.delete(key),
    keys: () => [...values.keys()],
  }
}

/** Whoever blocks all cookies has an app as well. */
export const areaOf = (name: 'localStorage' | 'sessionStorage') => {
  try {
    return globalThis[name] ?? inMemory()
  } catch {
    return inMemory()
  }
}
