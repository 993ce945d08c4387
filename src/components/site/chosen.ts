import type { Id } from '@contracts/common'
import { getUserId } from '@/common/session'
import { storage } from '@/platform/storage'

// The site whose home a person sees first.

const key = () => `userSiteId${getUserId()}`

export const chosenSite = () => String(storage.get<Id>(key()) ?? '')
export const chooseSite = (siteId: Id) => storage.set(key(), siteId)
