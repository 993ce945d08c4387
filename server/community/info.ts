/*
 * Puts together what rows, home pages, cards and publish pages show of a community, fitted to one
 * viewer. `communityRow` gives the short form and `communityInfo` builds on it with the viewer's
 * term, rights and the member counts. What stands on the home is counted by functions in
 * `insideCounts`, which other modules replace, so this one needn't import them.
 */
import { communityApi } from '@/api/communityApi'
import type { CommunityInfo, CommunityRow } from '@contracts/community'
import { param } from '../config/config'
import type { Core, Family } from '../core'
import { regionName } from '../map/regions'
import { findMember, type Community } from './community'
import { hasLapsed, termOf } from './membership'
import { rightsIn } from './rights'
import { summary } from './summary'
import { beginningOf, wordsOf } from '../words'

/** How much stands on a community's home for whoever may see it. Filled by those who keep it there. */
export const insideCounts: Record<'noticeNum' | 'topNum', (core: Core, communityId: string, viewer: string) => number> = {
  // Zero holds until a counter is put in its place. Callers look the function up on the object at
  // each call, so a later replacement takes effect; a copy taken early would keep the zero.
  noticeNum: () => 0,
  topNum: () => 0,
}

/**
 * Only a join request still in state 0 counts, not one of another checkType or state.
 */
const applies = ({ db }: Core, communityId: string, userId: string) =>
  Number(!!db.one("select 1 from communityCheck where communityId = ? and userId = ? and checkType = 'join' and state = 0", communityId, userId))

/** A community as its row shows it to one viewer, with what joining it needs. */
export const communityRow = (core: Core, viewer: string, community: Community): CommunityRow => {
  const { communityId, name, avatar, describe, describeHtml, privacy, feeState, joinState, enableCheck, formState } = community
  // No membership row means visitor, for whom the lapse check below is skipped.
  const role = findMember(core.db, communityId, viewer)?.role ?? 'visitor'
  return {
    communityId, name, avatar, privacy, feeState, role, joinState, enableCheck, formState,
    // Its cards have room for a line.
    describeHtml: beginningOf(describe || wordsOf(describeHtml)),
    applyJoin: applies(core, communityId, viewer),
    memberState: role !== 'visitor' && hasLapsed(core, communityId, viewer) ? '-3' : 0,
    topNum: rightsIn(core, communityId, viewer).maySee ? insideCounts.topNum(core, communityId, viewer) : 0,
  }
}

/**
 * `where` goes into the SQL as it stands, so it must stay a literal from this code and never carry
 * input. Lapsed members are taken out afterwards, one check each: with an owner, a running admin
 * and three members, one of them lapsed, the default counts 3 and "role = 'member'" counts 2.
 */
const validMembers = (core: Core, communityId: string, where = "role <> 'quanzhu'") =>
  core.db.all<{ userId: string }>(`select userId from communityMember where communityId = ? and ${where}`, communityId)
    .filter(({ userId }) => !hasLapsed(core, communityId, userId)).length

/** Members of every role, without the owner, whose membership runs: while there are any, nobody can dismiss it. */
export const validMemberNum = (core: Core, communityId: string) => validMembers(core, communityId)

export const communityInfo = (core: Core, communityId: string, viewer: string, origin: string): CommunityInfo => {
  const { community, maySee, mayInvite, mayOpen } = rightsIn(core, communityId, viewer)
  const { tag, describe, describeHtml, regionId, websiteSuffix, createTime, show, shareState } = community
  // Order matters: later keys win. communityRow brings describeHtml cut to a line, and the full
  // text further down has to replace it.
  return {
    ...summary(core.db, community),
    ...communityRow(core, viewer, community),
    ...termOf(core, communityId, viewer),
    tag, createTime, show, shareState,
    describeHtml: describeHtml || describe,
    regionName: regionName(regionId),
    website: websiteSuffix && `${origin}${param('h5.website')}${websiteSuffix}`,
    inviteState: Number(mayInvite),
    dynamicPrivacyEditable: Number(mayOpen),
    noticeNum: maySee ? insideCounts.noticeNum(core, communityId, viewer) : 0,
    normalMemberNum: validMembers(core, communityId, "role = 'member'"),
    validMemberNum: validMembers(core, communityId),
  }
}

/** What cards, chips and the publish pages show of a community. */
export const summaries: Family = (core) => {
  const { api, db, http } = core

  api.on(communityApi.getCommunityForwardInfo, { open: true }, ({ params }) => {
    // A community that is gone gives null here and no refusal, so a card pointing to it can still
    // be drawn.
    const community = db.one<Community>('select * from community where communityId = ? and isDismissed = 0', params.id)
    return community ? summary(db, community) : null
  })

  api.on(communityApi.getCommunityInfo, { open: true }, ({ userId, params, origin }) =>
    communityInfo(core, params.id, userId, origin))

  http.get<{ Params: { suffix: string } }>(`${param('h5.website')}:suffix`, (request, reply) => {
    // Communities without an address store an empty suffix, and the extra condition keeps an empty
    // one from matching them. An unknown suffix leads to the start page.
    const found = db.one<Community>("select * from community where websiteSuffix = ? and websiteSuffix <> '' and isDismissed = 0", request.params.suffix)
    return reply.redirect(found ? `/pages/community/index?communityId=${found.communityId}` : '/')
  })

  api.on(communityApi.getDraftId, ({ userId, params }) => {
    const { community, mayPublish, isNew } = rightsIn(core, params.id, userId)
    // Null stands for "can't publish here", whether for lack of the right or because the member is
    // still too new.
    return mayPublish && !isNew ? { communityId: params.id, shareState: community.shareState } : null
  })
}
