/*
 * Fetches the object that a forwarding post points at, whatever its kind. The kind and id are
 * joined into one key, the remembered reader splits it again and picks the API call from a table.
 */
import type { DynamicInfo } from '@contracts/dynamic'
import type { RequestOptions } from '@/api/calls'
import { communityApi } from '@/api/communityApi'
import { dynamicApi } from '@/api/dynamicApi'
import { messageApi } from '@/api/messageApi'
import { myApi } from '@/api/myApi'
import { partyApi } from '@/api/partyApi'
import { siteApi } from '@/api/siteApi'
import { isRefusal } from '@/common/http'
import { remembered } from '@/common/reading'
import { table } from '@/runtime/table'

/**
 * Keys are the `targetType` values of posts; a type without an entry here reads as nothing.
 */
const readers = table<(id: string, options: RequestOptions) => Promise<object | null>>({
  'dynamic': dynamicApi.getDynamic,
  'article': dynamicApi.getDynamic,
  'user': myApi.getUserInfo,
  'party': partyApi.getShareparty,
  'party-session': partyApi.getSharesession,
  'talk': messageApi.getTalkInfoForward,
  'community': communityApi.getCommunityForwardInfo,
  'site': siteApi.getSiteForword,
  'pintuan': partyApi.getGroupDetail,
})

/** Popular things are forwarded by many. */
const read = remembered(async (key) => {
  const [type = '', id = ''] = key.split('/')
  try {
    // The optional call covers unknown types, and a null answer becomes undefined, so callers have
    // one form of "nothing" to check.
    return (await readers[type]?.(id, { custom: { silent: true } })) ?? undefined
  } catch (error) {
    // A refusal is an answer, while other errors go on to the caller, who can then offer another
    // try.
    if (isRefusal(error)) return undefined
    throw error
  }
})

/** What a forward points at; nothing when that is gone, or not for this viewer. */
export const readForwarded = (post: Pick<DynamicInfo, 'targetType' | 'targetId'>) =>
  read(`${post.targetType}/${post.targetId}`)
