import { watch } from 'vue'
import { getPages, onUnload, usePage, type Page } from '@/runtime'
import { newId } from '@/platform/socket'
import { storage } from '@/platform/storage'

// What one page leaves for the next lies under its own key: a push opens its page above anything, so that two forms can
// be open at once, or two things on their way to somebody. It ends with its page and with the window.

const nameOf = ({ key }: Page, name: string) => `page ${key} ${name}`

/** Also what pages have left that were closed out of sight. */
const sweep = () => {
  const open = new Set(getPages().map(({ key }) => key))
  for (const name of storage.keys()) {
    const [kind, key = ''] = name.split(' ')
    if (kind === 'page' && !open.has(key)) storage.remove(name)
  }
}

export const leftBy = (page: Page) => ({
  get: <Value>(name: string) => storage.get<Value>(nameOf(page, name)),
  set: (name: string, value: unknown) => storage.set(nameOf(page, name), value),
  remove: (name: string) => storage.remove(nameOf(page, name)),
})

/** What a page leaves for those that it opens, and for its own reload. */
export const useLeft = (page = usePage()) => {
  onUnload(sweep)
  return leftBy(page)
}

/** What the page below has left for this one. */
export const useLeftBelow = <Value>(name: string) => {
  const below = getPages()[getPages().indexOf(usePage()) - 1]
  return below && leftBy(below).get<Value>(name)
}

/** A reload finds what this page holds. */
export const useKept = (name: string, value: () => unknown) => {
  const left = useLeft()
  watch(value, (held) => (held ? left.set(name, held) : left.remove(name)), { deep: true })
}

/** Sends what a form makes under a key of its own: whoever gets no answer and tries again, also after a reload, makes one thing. */
export const useMaking = () => {
  const left = useLeft()
  const key = left.get<string>('making') ?? newId()
  return async <Answer>(send: (requestKey: string) => Promise<Answer>) => {
    left.set('making', key)
    const answer = await send(key)
    left.remove('making')
    return answer
  }
}
