import type { DynamicInfo } from '@contracts/dynamic'
import { bus, useEvent } from '@/runtime'
import type { Pager } from '../list'

interface Change {
  dynamicId: string
  /** What is new of it; nothing when it was deleted. */
  now?: Partial<DynamicInfo>
}

const name = 'dynamic-changed'

/** Tells every open list of posts what has become of one. */
export const tellChange = (dynamicId: string, now?: Partial<DynamicInfo>) =>
  bus.emit(name, { dynamicId, now } satisfies Change)

/** Changes what a record says, here and in every open list. */
export const change = (post: DynamicInfo, now: Partial<DynamicInfo>) => {
  Object.assign(post, now)
  tellChange(post.dynamicId, now)
}

/** For lists whose rows only name a post. */
export const useDeleted = (drop: (dynamicId: string) => void) =>
  useEvent<Change>(name, ({ dynamicId, now }) => {
    if (!now) drop(dynamicId)
  })

/** Keeps a list of posts as they are: one that was deleted on another page leaves it. Its pager needs `key: 'dynamicId'`. */
export const useChanges = (pager: Pager<DynamicInfo>) =>
  useEvent<Change>(name, ({ dynamicId, now }) => {
    if (!now) return pager.remove(dynamicId)
    const row = pager.find(dynamicId)
    if (row) Object.assign(row, now)
  })
