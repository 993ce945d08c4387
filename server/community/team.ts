/*
 * Answers who runs a community and how it is doing. The lists of owner, admins and guests are open
 * to everybody and share `inRole`, with guests filtered further by what the viewer may know. The
 * numbers go only to those who pass `managed`; they join the totals of `summary` with counts over
 * spans of time.
 */
import dayjs, { type Dayjs } from 'dayjs'
import { communityApi } from '@/api/communityApi'
import type { CommunityRole } from '@contracts/community'
import type { Family } from '../core'
import { brief, type User } from '../user/user'
import { paged, text } from '../values'
import { findCommunity } from './community'
import { knowsMember, managed } from './rights'
import { participations, summary } from './summary'

/** Who runs a community, as everybody sees it. */
export const communityTeam: Family = (core) => {
  const { api, db, now } = core

  // Roles are queried one after another in the order given, so with 'quanzhu', 'admin' the owner
  // comes before all admins whatever their weights; weight, join time and id only decide within a
  // role.
  const inRole = (communityId: string, ...roles: CommunityRole[]) => {
    findCommunity(db, communityId)
    return roles.flatMap((role) => db.all<User>(`select user.* from communityMember member join user using (userId)
      where communityId = ? and role = ? order by weight, joinTime, userId`, communityId, role))
      .map((user) => brief(user, now()))
  }

  api.on(communityApi.getQuanZhu, { open: true }, ({ params }) => inRole(params.id, 'quanzhu')[0])
  api.on(communityApi.getCommunityAdminList, { open: true }, ({ params }) => inRole(params.id, 'admin'))
  // Whoever wants to join turns to those who run it; its guests are people as its members are.
  api.on(communityApi.getSpecialList, { open: true }, ({ userId: viewer, params }) =>
    inRole(params.id, 'special').filter(({ userId }) => knowsMember(core, params.id, viewer, userId)))
  api.on(communityApi.getCountInfo, ({ userId, params: { id: communityId } }) => {
    const { community } = managed(core, communityId, userId)
    const today = dayjs(now()).startOf('day')
    // Weeks begin on Monday, while `day()` counts from Sunday as 0. Sunday gives (0 + 6) % 7 = 6
    // days back, Monday 0, Wednesday 2.
    const monday = today.subtract((today.day() + 6) % 7, 'day')
    // Both ends are included, and without an `end` the span runs up to now. `from` and `time` are
    // put into the SQL as they are, so they must come from code.
    const count = (from: string, time: string, start: Dayjs, end = dayjs(now())) =>
      db.one<{ n: number }>(`select count(*) n from ${from} where communityId = ? and ${time} >= ? and ${time} <= ?`,
        communityId, start.valueOf(), end.valueOf())!.n
    // Ends a millisecond before Monday, because the end is included: whoever joined at Monday's
    // midnight belongs to this week alone.
    const lastWeek = [monday.subtract(7, 'day'), monday.subtract(1, 'millisecond')] as const
    const parties = (months: number) => {
      const start = dayjs(now()).subtract(months, 'month')
      // The `createTime` here is that of the application, not of the party, so an older party
      // still adds those who signed up lately.
      return [count('party', 'createTime', start), count(participations, 'createTime', start)] as const
    }
    // These spans reach back from this very moment, not from the first of a month.
    const [[month3PartyNum, month3PartyJoinNum], [month6PartyNum, month6PartyJoinNum]] = [parties(3), parties(6)]
    const { memberNum, postNum, partyNum, partyJoinNum } = summary(db, community)
    return {
      memberNum, postNum, partyNum, partyJoinNum,
      month3PartyNum, month3PartyJoinNum, month6PartyNum, month6PartyJoinNum,
      todayMemberNum: count('communityMember', 'joinTime', today),
      todayPostNum: count('dynamic', 'createTime', today),
      lastWeekMemberNum: count('communityMember', 'joinTime', ...lastWeek),
      lastWeekPostNum: count('dynamic', 'createTime', ...lastWeek),
    }
  })

  api.on(communityApi.getAdminLists, { open: true }, ({ body }) =>
    paged(body, inRole(text(body.communityId), 'quanzhu', 'admin')))
}
