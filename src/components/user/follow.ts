import type { Relationship } from '@contracts/user'

const labels: Partial<Record<Relationship, string>> = { mutual: '互相关注', follow: '已关注' }

export const followLabel = (relationship: Relationship) => labels[relationship] ?? '关注'
export const isFollowed = (relationship: Relationship) => relationship in labels

/**
 * How a person stands to somebody after a tap on the follow button. In "plain" lists a fan followed back reads as any
 * other until the list is read again; the others know of mutual follows, which only "exact" ones can end.
 */
const after = {
  plain: { stranger: 'follow', fans: 'follow', follow: 'stranger', mutual: 'mutual' },
  lasting: { stranger: 'follow', fans: 'mutual', follow: 'stranger', mutual: 'mutual' },
  exact: { stranger: 'follow', fans: 'mutual', follow: 'stranger', mutual: 'fans' },
} satisfies Record<string, Record<Relationship, Relationship>>

export type FollowKind = keyof typeof after

export const afterTap = (kind: FollowKind, relationship: Relationship): Relationship => after[kind][relationship]
