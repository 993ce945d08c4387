import type { CommunityInfo, CommunityRow } from '@contracts/community'
import { param } from '../config/config'
import type { Core } from '../core'
import { regionName } from '../map/regions'
import { findMember, type Community } from './community'
import { hasLapsed, termOf } from './membership'
import { rightsIn } from './rights'
import { summary } from './summary'

/** How much stands on a community's home for whoever may see it. Filled by those who keep it there. */
export const insideCounts: Record<'noticeNum' | 'topNum', (core: Core, communityId: string, viewer: string) => number> = {
  noticeNum: () => 0,
  topNum: () => 0,
}

const applies = ({ db }: Core, communityId: string, userId: string) =>
  Number(!!db.one("select 1 from communityCheck where communityId = ? and userId = ? and checkType = 'join' and state = 0", communityId, userId))

/** A community as its row shows it to one viewer, with what joining it needs. */
export const communityRow = (core: Core, viewer: string, community: Community): CommunityRow => {
  const { communityId, name, avatar, describe, describeHtml, privacy, feeState, joinState, enableCheck, formState } = community
  const role = findMember(core.db, communityId, viewer)?.role ?? 'visitor'
  return {
    communityId, name, avatar, privacy, feeState, role, joinState, enableCheck, formState,
    describeHtml: describeHtml || describe,
    applyJoin: applies(core, communityId, viewer),
    memberState: role !== 'visitor' && hasLapsed(core, communityId, viewer) ? '-3' : 0,
    topNum: rightsIn(core, communityId, viewer).maySee ? insideCounts.topNum(core, communityId, viewer) : 0,
  }
}

const validMembers = (core: Core, communityId: string, where = "role <> 'quanzhu'") =>
  core.db.all<{ userId: string }>(`select userId from communityMember where communityId = ? and ${where}`, communityId)
    .filter(({ userId }) => !hasLapsed(core, communityId, userId)).length

/** Members of every role, without the owner, whose membership runs: while there are any, nobody can dismiss it. */
export const validMemberNum = (core: Core, communityId: string) => validMembers(core, communityId)

export const communityInfo = (core: Core, communityId: string, viewer: string, origin: string): CommunityInfo => {
  const { community, maySee, mayInvite, mayOpen } = rightsIn(core, communityId, viewer)
  const { tag, regionId, websiteSuffix, createTime, show, shareState } = community
  return {
    ...summary(core.db, community),
    ...communityRow(core, viewer, community),
    ...termOf(core, communityId, viewer),
    tag, createTime, show, shareState,
    regionName: regionName(regionId),
    website: websiteSuffix && `${origin}${param('h5.website')}${websiteSuffix}`,
    inviteState: Number(mayInvite),
    dynamicPrivacyEditable: Number(mayOpen),
    noticeNum: maySee ? insideCounts.noticeNum(core, communityId, viewer) : 0,
    normalMemberNum: validMembers(core, communityId, "role = 'member'"),
    validMemberNum: validMembers(core, communityId),
  }
}
