import { createRequire } from 'node:module'

type Sharp = (svg: Buffer) => { jpeg: (options: object) => { toBuffer: () => Promise<Buffer> } }

let loaded: Sharp | null | undefined

/** Takes a moment to load, so it waits for the first picture. Some machines have no build of it. */
const load = () => {
  try {
    return createRequire(import.meta.url)('sharp') as Sharp
  } catch (error) {
    console.warn('Pictures stay vectors, which scroll less smoothly:', (error as Error).message.split('\n')[0])
    return null
  }
}

/** A browser draws a vector while the person scrolls, but decodes a bitmap aside. */
export const toBitmap = async (svg: string) => {
  if (loaded === undefined) loaded = load()
  return loaded?.(Buffer.from(svg)).jpeg({ quality: 85, chromaSubsampling: '4:4:4' }).toBuffer()
}
