import { storage } from '@/platform/storage'
import { table } from '@/runtime/table'

/** The keys of drafts that were published and got no answer, by their names. */
const name = 'sentDrafts'
const read = () => table(storage.get<Record<string, string>>(name))

export const keyOfDraft = (draft: string) => read()[draft] ?? ''

/** Without a key, what was sent under this name is another party's. */
export const keepKey = (draft: string, key: string) => storage.set(name, { ...read(), [draft]: key })

/** The answer has come: the next party from the same draft is another one. */
export const dropKey = (key: string) =>
  storage.set(name, Object.fromEntries(Object.entries(read()).filter(([, other]) => other && other !== key)))
