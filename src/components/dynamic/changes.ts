import type { DynamicInfo } from '@contracts/dynamic'
import { dynamicApi } from '@/api/dynamicApi'
import { turnCounted } from '@/common/toggle'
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

const flags = {
  like: ['likeNum', (id: string) => dynamicApi.setLike({ id })],
  collected: ['collectNum', (sourceId: string) => dynamicApi.setCollect({ sourceId, sourceType: 'dynamic' })],
} as const

/** Likes or collects a post, or takes that back, here and in every open list. */
export const turnPost = async (post: Pick<DynamicInfo, 'dynamicId'> & Partial<DynamicInfo>, flag: keyof typeof flags, isWanted: boolean) => {
  const { dynamicId } = post
  const [count, flip] = flags[flag]
  // What is closed to the viewer by now is refused in words.
  const read = async () => {
    const now = (await dynamicApi.getDynamic(dynamicId)) ?? post
    return [now[flag], now[count] ?? 0] as const
  }
  const [isSet, number] = await turnCounted(isWanted, read, () => flip(dynamicId))
  const now: Partial<DynamicInfo> = { [flag]: isSet, [count]: number }
  if (post.dynamicId === dynamicId) Object.assign(post, now)
  tellChange(dynamicId, now)
  if (flag === 'collected') bus.emit('collectInfo', {})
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
