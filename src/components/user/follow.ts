import type { Relationship } from '@contracts/user'

const labels: Partial<Record<Relationship, string>> = { mutual: '互相关注', follow: '已关注' }

export const followLabel = (relationship: Relationship) => labels[relationship] ?? '关注'
export const isFollowed = (relationship: Relationship) => relationship in labels

/**
 * How a person stands to somebody after a tap on the follow button. "exact" lists know of mutual follows; in "plain"
 * ones a fan followed back reads as any other until the list is read again, and nothing ends a mutual follow.
 */
const after: Record<'plain' | 'exact', Record<Relationship, Relationship>> = {
  plain: { stranger: 'follow', fans: 'follow', follow: 'stranger', mutual: 'mutual' },
  exact: { stranger: 'follow', fans: 'mutual', follow: 'stranger', mutual: 'fans' },
}

export const afterTap = (kind: 'plain' | 'exact', relationship: Relationship) => after[kind][relationship]
