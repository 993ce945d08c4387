import { communityApi } from '@/api/communityApi'
import { table } from '@/runtime/table'
import type { RoleScope } from '@contracts/community'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { isFollowing } from '../user/user'
import { findCommunity, findMember, isCommunityMember, type Community, type Member } from './community'
import { hasLapsed } from './membership'

const DAY = 24 * 3_600_000

const scopes = table<string[]>({
  'all': ['quanzhu', 'admin', 'special', 'member'],
  'admin-or-special': ['quanzhu', 'admin', 'special'],
  'only-admin': ['quanzhu', 'admin'],
})

/** What somebody may do in a community, for every family that publishes there. */
export const rightsIn = (core: Core, communityId: string, userId: string) => {
  const community = findCommunity(core.db, communityId)
  const member = findMember(core.db, communityId, userId)
  const isLapsed = !!member && hasLapsed(core, communityId, userId)
  const isActive = !!member && !member.forbiddenState && !isLapsed
  const isAmong = (scope: RoleScope) => isActive && scopes[scope || 'all'].includes(member.role)
  const isManager = isAmong('only-admin')
  return {
    community,
    isManager,
    isOwner: member?.role === 'quanzhu',
    role: member?.role ?? 'visitor' as const,
    isMember: !!member,
    isLapsed,
    isNew: !!community.oneDayPublishState && !isManager && core.now() - (member?.joinTime ?? core.now()) < DAY,
    mayPublish: isAmong(community.publish),
    mayComment: isAmong(community.comment),
    /** What is closed to members stays open to managers. */
    mayForward: !!community.shareState || isManager,
    /** What a private community holds is for its members, while their membership runs. */
    maySee: community.privacy === 'public' || (!!member && !isLapsed),
    mayInvite: !!community.openMemberState && isAmong(community.invite),
    /** Whether a post may be shown to others than the members. */
    mayOpen: community.privacy === 'public' || isAmong(community.dynamicPrivacyRoleCode),
  }
}

/**
 * Whether what only members may see is for this person. A private community closes to those who have not renewed,
 * a dismissed one to everybody.
 */
export const isInside = (db: Database, communityId: string, userId: string) => {
  if (!isCommunityMember(db, communityId, userId)) return false
  const community = db.one<Pick<Community, 'privacy'>>('select privacy from community where communityId = ? and isDismissed = 0', communityId)
  return !!community && (community.privacy === 'public' || !hasLapsed({ db, now: db.now }, communityId, userId))
}

/** Whether what a community holds is for this viewer; nothing is where it was dismissed. */
export const maySeeInside = (core: Core, communityId: string, userId: string) =>
  !!core.db.one('select 1 from community where communityId = ? and isDismissed = 0', communityId) &&
  rightsIn(core, communityId, userId).maySee

/** Whether the membership itself lets a viewer know of it. */
export const isShownTo = (db: Database, viewer: string, { userId, privacy }: Pick<Member, 'userId' | 'privacy'>) =>
  viewer === userId || privacy === 'public' || (privacy === 'fans-can' && isFollowing(db, viewer, userId))

/**
 * Whether a viewer may learn that somebody belongs to a community, wherever that would tell: members know each other,
 * others know of whoever shows it in a public one.
 */
export const knowsMember = (core: Core, communityId: string, viewer: string, userId: string) => {
  const member = findMember(core.db, communityId, userId)
  if (!member) return false
  return isInside(core.db, communityId, viewer) ||
    (maySeeInside(core, communityId, viewer) && isShownTo(core.db, viewer, member))
}

/** Who stands above whom. */
const ranks = table<number>({ quanzhu: 3, admin: 2, special: 1, member: 1 })

/** Nobody decides about themselves, nor about those of their own rank or above. */
export const outranks = (db: Database, communityId: string, userId: string, other: string) => {
  const [own, theirs] = [userId, other].map((id) => ranks[findMember(db, communityId, id)?.role ?? ''] ?? 0)
  return userId !== other && own > theirs
}

/** For what only the owner and the deputies may do or read. A muted one, or one who has not renewed, may not. */
export const managed = (core: Core, communityId: string, userId: string) => {
  const found = rightsIn(core, communityId, userId)
  if (found.isLapsed) refuse('请先续费')
  return found.isManager ? found : refuse('非管理权限!', { code: 403 })
}

export const owned = (core: Core, communityId: string, userId: string) => {
  const found = rightsIn(core, communityId, userId)
  return found.isOwner ? found : refuse('仅圈主可操作', { code: 403 })
}

export const rights: Family = (core) => {
  const { api } = core

  api.on(communityApi.getShareAuth, ({ userId, params }) => {
    const { isMember, mayForward } = rightsIn(core, params.id, userId)
    return { member: Number(isMember), state: Number(mayForward) }
  })

  api.on(communityApi.getCommentAuth, ({ userId, params }) => {
    const { isMember, mayComment } = rightsIn(core, params.id, userId)
    return { member: Number(isMember), state: Number(mayComment) }
  })

  api.on(communityApi.getPublishAuth, ({ userId, params }) => {
    const { isMember, mayPublish, isNew, community } = rightsIn(core, params.id, userId)
    // Visitors are asked before they join: what counts for them is what a new member may do.
    const isOpen = isMember ? mayPublish : (community.publish || 'all') === 'all'
    if (!isOpen) return 0
    return isNew ? 2 : 1
  })
}

/** Refuses what is for a community's members only, and says for whose. */
export const refuseOutsider = (db: Database, communityId: string): never => {
  const found = db.one<{ name: string }>('select name from community where communityId = ?', communityId)
  return refuse(found ? `仅社群「${found.name}」的成员可见` : '仅社群成员可见', { code: 403 })
}
