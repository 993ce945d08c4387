/** Reads an address from outside; nothing where it is none. Phones of a few years ago lack `URL.parse`. */
export const readUrl = (address: string, base?: string) => {
  try {
    return new URL(address, base)
  } catch {
    return undefined
  }
}
