/*
 * Derives both the text for a relationship and whether it counts as followed from one table, so a
 * relationship added there changes both.
 */
import type { Relationship } from '@contracts/user'

const labels: Partial<Record<Relationship, string>> = { mutual: '互相关注', follow: '已关注' }

export const followLabel = (relationship: Relationship) => labels[relationship] ?? '关注'
export const isFollowed = (relationship: Relationship) => relationship in labels
