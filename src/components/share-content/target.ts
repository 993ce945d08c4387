import type { DynamicInfo, ForwardType } from '@contracts/dynamic'
import { table } from '@/runtime/table'

/** What the share sheet left to be forwarded: a record of any kind. */
export type Forwarded = Partial<DynamicInfo> & Record<string, unknown>

export interface Target {
  targetType: ForwardType
  targetId: string
}

/** The kinds of record, by the code with which they are forwarded. */
const kinds = table<{ type: ForwardType; id: string }>({
  1: { type: 'party', id: 'partyId' },
  2: { type: 'user', id: 'userId' },
  5: { type: 'party-session', id: 'sessionId' },
  12: { type: 'zorvi-card', id: 'cardId' },
  21: { type: 'talk', id: 'talkId' },
  31: { type: 'community', id: 'communityId' },
  41: { type: 'site', id: 'siteId' },
  51: { type: 'pintuan', id: 'groupId' },
})
const post = '3'

export const isForwardCode = (code: string) => code === post || code in kinds

/** Whether a post passes on something else, at which its own forwards point too. A group-buy is passed on with its post. */
export const passesOn = ({ dynamicId, targetType }: Forwarded) =>
  Boolean(dynamicId && targetType) && targetType !== 'pintuan'

/** The forwarded record itself. */
export const itself = (code: string, record: Forwarded): Target | undefined => {
  const { type, id } = kinds[code] ?? { type: record.categoryName ?? 'dynamic', id: 'dynamicId' }
  return record[id] ? { targetType: type, targetId: String(record[id]) } : undefined
}

/** What a new post points at that forwards this record. */
export const targetOf = (code: string, record: Forwarded): Target | undefined =>
  code === post && passesOn(record) && record.targetId
    ? { targetType: record.targetType as ForwardType, targetId: record.targetId }
    : itself(code, record)
