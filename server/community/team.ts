import { communityApi } from '@/api/communityApi'
import type { CommunityRole } from '@contracts/community'
import type { Family } from '../core'
import { brief, type User } from '../user/user'
import { paged, text } from '../values'
import { findCommunity } from './community'

/** Who runs a community, as everybody sees it. */
export const communityTeam: Family = (core) => {
  const { api, db, now } = core

  const inRole = (communityId: string, ...roles: CommunityRole[]) => {
    findCommunity(db, communityId)
    return roles.flatMap((role) => db.all<User>(`select user.* from communityMember member join user using (userId)
      where communityId = ? and role = ? order by weight, joinTime, userId`, communityId, role))
      .map((user) => brief(user, now()))
  }

  api.on(communityApi.getQuanZhu, { open: true }, ({ params }) => inRole(params.id, 'quanzhu')[0])
  api.on(communityApi.getCommunityAdminList, { open: true }, ({ params }) => inRole(params.id, 'admin'))
  api.on(communityApi.getSpecialList, { open: true }, ({ params }) => inRole(params.id, 'special'))
  api.on(communityApi.getAdminLists, { open: true }, ({ body }) =>
    paged(body, inRole(text(body.communityId), 'quanzhu', 'admin')))
}
