import type { CommunityInfo } from '@contracts/community'
import { storage } from '@/platform/storage'

/** In characters: the rest of the app keeps its things in the same place. */
const ROOM = 300_000

/** What a stranger has looked at is the home feed's strip of communities; the oldest make room for the latest. */
export const keepSeen = (record: CommunityInfo) => {
  const rows = [...(storage.get<CommunityInfo[]>('communityLists') || []), record]
  while (rows.length > 1 && JSON.stringify(rows).length > ROOM) rows.shift()
  storage.set('communityLists', rows)
}
