import { communityApi } from '@/api/communityApi'
import type { Context, Family } from '../core'
import { byTime, listedParties, partyRows } from '../party/feed'
import { brief, relationship, type User } from '../user/user'
import { lookingFor, paged, text } from '../values'
import { withMark } from '../marks/community'
import { knowsMember, maySeeInside } from '../community/rights'

/** Finds people and parties inside a community. */
export const communitySearch: Family = (core) => {
  const { api, db, now } = core
  const { entries, choice } = partyRows(core)
  type Asked = Context<{ communityId: string; keyword: string }>

  api.on(communityApi.getSearchPartyList, { open: true }, (context) => {
    const [communityId, holds] = [text(context.body.communityId), lookingFor(context.body.keyword)]
    if (!text(context.body.keyword).trim() || !maySeeInside(core, communityId, context.userId)) return paged(context.body, [])
    const found = listedParties(db, `communityId = ? and not ${withMark('hidden', 'partyId')}`, communityId)
      .filter(({ subject, brightPoints, tag }) => holds(subject, brightPoints, tag))
    return paged(context.body, entries(context.userId, found).sort(byTime), choice)
  })

  const people = (context: Asked, isWanted: (user: User & { alias: string }) => boolean) => {
    const { userId: viewer, body } = context
    const communityId = text(body.communityId)
    const members = db.all<User & { alias: string }>(`select user.*, communityMember.nickname alias from communityMember
      join user using (userId) where communityId = ?
      order by (select count(*) from follow where targetId = user.userId) desc, user.userId`, communityId)
      .filter(({ userId }) => knowsMember(core, communityId, viewer, userId))
    return paged(body, members.filter(isWanted), (user) => ({
      ...brief(user, now()), communityId, tag: user.tag, relationship: relationship(db, viewer, user.userId),
    }))
  }
  api.on(communityApi.getSearchFriend, { open: true }, (context) => {
    const holds = lookingFor(context.body.keyword)
    return people(context, ({ nickname, alias }) => holds(nickname, alias))
  })
  // Members whom the viewer doesn't know yet.
  api.on(communityApi.getSearchFriendRecommend, { open: true }, (context) => {
    const { userId } = context
    return people(context, (user) => user.userId !== userId && ['stranger', 'fans'].includes(relationship(db, userId, user.userId)))
  })
}
