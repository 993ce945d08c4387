import { communityApi } from '@/api/communityApi'
import type { CommunityRow } from '@contracts/community'
import type { Context, Core, Family } from '../core'
import { refuse } from '../refusal'
import { paged, text } from '../values'
import { findMember, type Community } from './community'
import { hasLapsed } from './membership'

/** A community as its row shows it to one viewer, with what joining it needs. */
export const communityRow = (core: Core, viewer: string, community: Community): CommunityRow => {
  const { communityId, name, avatar, describe, privacy, feeState } = community
  const role = findMember(core.db, communityId, viewer)?.role ?? 'visitor'
  return {
    communityId, name, avatar, privacy, feeState, role,
    describeHtml: describe,
    joinState: Number(privacy === 'public'),
    applyJoin: 0,
    enableCheck: 0,
    formState: 0,
    memberState: role !== 'visitor' && hasLapsed(core, communityId, viewer) ? '-3' : 0,
    topNum: 0,
  }
}

const memberNum = '(select count(*) from communityMember where communityMember.communityId = community.communityId)'

/** Whose membership is seen: by everybody, by whoever follows the member, or by the member alone. */
const shown = `member.userId = ?1 and (?1 = ?2 or coalesce(member.privacy, 'public') = 'public' or (member.privacy = 'fans-can'
  and exists (select 1 from follow where follow.userId = ?2 and targetId = ?1)))`

/** Communities to discover, and those of a person. */
export const communityLists: Family = (core) => {
  const { api, db } = core

  const page = ({ body, userId }: Context, rows: Community[]) =>
    paged(body, rows, (community) => communityRow(core, userId, community))

  api.on(communityApi.getCommunityList, { open: true }, (context) => {
    const type = text(context.body.type)
    const inCity = type === 'city' ? 'where regionId = ?' : ''
    const order = type === 'lately' ? 'communityId desc' : `${memberNum} desc, communityId`
    const values = inCity ? [text(context.body.regionId) || 'nowhere'] : []
    return page(context, db.all<Community>(`select * from community ${inCity} order by ${order}`, ...values))
  })

  api.on(communityApi.getHomeList, { open: true }, (context) => {
    const owner = text(context.body.userId) || context.userId
    return page(context, db.all<Community>(`select community.* from community join communityMember member using (communityId)
      where ${shown} order by member.role <> 'quanzhu', communityId`, owner, context.userId))
  })

  api.on(communityApi.setCommunityUser, ({ userId, body }) => {
    const privacy = (['public', 'private', 'fans-can'] as const).find((known) => known === body.privacy) ?? refuse('请选择可见范围')
    db.run('update communityMember set privacy = ? where communityId = ? and userId = ?', privacy, text(body.communityId), userId)
  })
}
