/*
 * Answers the lists of communities: those to discover, one's own, those of another person and
 * those of a site. Two queries lie beneath most of them, listedCommunities for what can be found
 * and ownCommunities for what somebody belongs to. They fetch few columns; the rows are then
 * filtered by keyword, city or marks, paged, and filled up per community by communityRow or card.
 * Another person's list also has to pass that member's setting and the community's own.
 */
import dayjs from 'dayjs'
import { communityApi } from '@/api/communityApi'
import { indexApi } from '@/api/indexApi'
import type { CommunityRole, MyCommunity } from '@contracts/community'
import type { Resource } from '@contracts/common'
import type { Context, Core, Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { isSameCity } from '../map/regions'
import { withMark } from '../marks/community'
import { marked } from '../marks/site'
import { complain } from '../user/blocks'
import { lookingFor, paged, text } from '../values'
import { beginningOf, wordsOf } from '../words'
import { findCommunity, type Community, type Member } from './community'
import { communityRow } from './info'
import { isShownTo, maySeeInside } from './rights'
import { participations, summary } from './summary'
import { roleTitle } from './titles'

/** What communities are about; one belongs to those among its tags. */
export const categories = ['户外', '桌游', '音乐', '咖啡', '电影', '运动', '手作', '阅读', '展览']

/** As much as choosing among them needs. */
const columns = 'community.communityId, name, avatar, describe, regionId, feeState'
/**
 * Mirrors the columns above; a field added here must be selected there too, as the type alone
 * fetches nothing.
 */
type Listed = Pick<Community, 'communityId' | 'name' | 'avatar' | 'describe' | 'regionId' | 'feeState'>

interface Own {
  role: CommunityRole
  /** Who sees the membership. */
  shown: MyCommunity['privacy']
}

/** The parties that come next, as far as everybody may see them. */
const listedParties = ({ db, now }: Core, communityId: string) =>
  db.all<{ subject: string; resourceList: string }>(`select distinct party.partyId, subject, party.resourceList from party
    join partySession using (partyId) where communityId = ? and privacy <> 'private' and not cancelled and endTime > ?
      and not ${withMark('hidden', 'partyId')}
    order by partySession.startTime limit 5`, communityId, now())
    .map(({ subject, resourceList }) => ({ subject, resourceList: JSON.parse(resourceList) as Resource[] }))

/**
 * Refers to the table name community of the surrounding query, so it works only where that table
 * is used without an alias.
 */
export const memberNum = '(select count(*) from communityMember where communityMember.communityId = community.communityId)'

/** Those that can be found. */
export const listedCommunities = (db: Database, where = '1', order = `${memberNum} desc`, ...values: string[]) => db.all<Listed>(
  `select ${columns} from community where isDismissed = 0 and show = 'enable' and ${where} order by ${order}, communityId`, ...values)

/** Those of the city to which a region belongs. */
export const communitiesIn = (db: Database, regionId: string) =>
  listedCommunities(db).filter((community) => isSameCity(regionId, community.regionId))

/** Somebody's own, also those that can't be found. */
export const ownCommunities = (db: Database, userId: string, where = '1', order = `role <> 'quanzhu', role <> 'admin'`) => db.all<Listed & Own>(
  `select ${columns}, role, member.privacy shown from community join communityMember member using (communityId)
    where member.userId = ? and isDismissed = 0 and ${where} order by ${order}, communityId`, userId)

/** Communities to discover, and those of a person. */
export const communityLists: Family = (core) => {
  const { api, db } = core

  // Needs nothing but ids and loads each community anew, which lets queries with different columns
  // share it.
  const page = ({ body, userId }: Context, rows: { communityId: string }[]) =>
    paged(body, rows, ({ communityId }) => communityRow(core, userId, findCommunity(db, communityId)))

  const finds = (asked: unknown) => {
    const holds = lookingFor(asked)
    return ({ name, describe }: Listed) => holds(name, describe)
  }

  // Filters before paging, so that the total counts the matches only.
  const search = (context: Context<{ keyword?: string }>, rows: Listed[]) => page(context, rows.filter(finds(context.body.keyword)))

  // One row for each person and community, so choosing again only moves the time.
  db.schema(`
    create table if not exists communityChosen (userId text, communityId text, time integer, primary key (userId, communityId))
  `)

  const listed = (where?: string, order?: string, ...values: string[]) => listedCommunities(db, where, order, ...values)
  const ownOf = (userId: string, where?: string) => ownCommunities(db, userId, where)
  const inCity = (regionId: unknown) => communitiesIn(db, text(regionId))

  api.on(communityApi.getCommunityList, { open: true }, (context) => {
    const { type, regionId, categoryId } = context.body
    if (type === 'city') return search(context, inCity(regionId))
    if (type === 'lately') return search(context, listed('1', 'createTime desc'))
    // Ids count from 1: '1' is 户外, at index 0. An unknown id becomes 'none', a word outside the
    // categories, since an undefined category would fall through to the complete list.
    const category = type === 'category' && (categories[Number(categoryId) - 1] ?? 'none')
    // Commas on both sides make whole tags match: ',运动,阅读,' holds ',运动,', while a tag such as 运动会
    // does not. A type not handled above, 'recommend' for one, gets everything by number of
    // members.
    return search(context, category ? listed("',' || tag || ',' like ?", undefined, `%,${category},%`) : listed())
  })

  api.on(communityApi.getCategoryList, { open: true }, ({ body }) =>
    paged(body, categories.map((name, index) => ({ id: String(index + 1), name }))))

  // Where to publish

  api.on(communityApi.getMeList, (context) => search(context, ownOf(context.userId)))
  api.on(communityApi.getNearComunityList, (context) => {
    const times = new Map(db.all<{ communityId: string; time: number }>('select * from communityChosen where userId = ?', context.userId)
      .map(({ communityId, time }) => [communityId, time]))
    // Choices of communities since left stay in the table; going through ownOf drops them here.
    const rows = ownOf(context.userId).filter(({ communityId }) => times.has(communityId))
    // Latest choice first; the filter above guarantees a time for both sides.
    return page(context, rows.sort((one, other) => times.get(other.communityId)! - times.get(one.communityId)!))
  })
  // The default order, most members first, is what makes these hot.
  api.on(communityApi.getHotComunityList, { open: true }, (context) => page(context, listed()))
  api.on(communityApi.getlatelyComunityList, { open: true }, (context) => page(context, listed('1', 'createTime desc')))
  api.on(communityApi.getLocalComunityList, { open: true }, (context) => page(context, inCity(context.body.regionId)))

  api.on(communityApi.setCommunityRegister, ({ userId, body }) => {
    const { communityId } = findCommunity(db, text(body.id))
    db.run('insert or replace into communityChosen values (?, ?, ?)', userId, communityId, core.now())
  })

  api.on(communityApi.searComunity, { open: true }, ({ userId, body }) =>
    paged(body, listed().filter(finds(body.keyword)), ({ communityId }) => {
      const community = findCommunity(db, communityId)
      // Renamed because memberNum is already the SQL fragment of this module.
      const { memberNum: people, postNum } = summary(db, community)
      // The counts follow the spread, so they win over fields of the same name in the row.
      return { ...communityRow(core, userId, community), memberNum: people, postNum }
    }))

  // One's own, with what happened there today

  const card = (userId: string) => ({ communityId, role, shown }: Own & { communityId: string }): MyCommunity => {
    const community = findCommunity(db, communityId)
    const { name, avatar, feeState, show, describe, describeHtml } = community
    // Start of the day by the core's clock, so moving that clock moves today's numbers as well.
    const midnight = dayjs(core.now()).startOf('day').valueOf()
    // Both names are pasted into the SQL and must stay fixed text from this code.
    const today = (from: string, time: string) =>
      db.one<{ n: number }>(`select count(*) n from ${from} where communityId = ? and ${time} >= ?`, communityId, midnight)!.n
    // Who came and left again today was no member yesterday either.
    const lost = db.one<{ n: number }>(
      'select count(*) n from communityPast where communityId = ? and leaveTime >= ? and joinTime < ?', communityId, midnight, midnight)!.n
    const { partyNum, partyJoinNum, memberNum: people, postNum } = summary(db, community)
    // todayMemberNum is a balance: three who joined today less one older member who left today
    // gives 2, and it falls below 0 when more leave than come. Whoever joined and left today
    // counts on neither side. unHandleCheck includes sites' invitations, which a manager has to
    // answer too.
    return {
      communityId, name, avatar, feeState, partyNum, partyJoinNum, postNum,
      memberNum: people,
      // What a private community is called stays with its members.
      show: community.privacy === 'private' ? 'disable' : show,
      privacy: shown,
      describeHtml: beginningOf(describe || wordsOf(describeHtml)),
      title: roleTitle(core, communityId, role),
      list: maySeeInside(core, communityId, userId) ? listedParties(core, communityId) : [],
      todayPartyNum: today('party', 'createTime'),
      todayPartyJoinNum: today(participations, 'createTime'),
      todayMemberNum: today('communityMember', 'joinTime') - lost,
      todayPostNum: today('dynamic', 'createTime'),
      unHandleCheck: role === 'quanzhu' || role === 'admin'
        ? db.one<{ n: number }>('select count(*) n from communityCheck where communityId = ? and state = 0', communityId)!.n
        : 0,
    }
  }
  // Used with and without a not, so the managed list and the joined list divide one's own between
  // them.
  const managing = "role in ('quanzhu', 'admin')"
  api.on(communityApi.getMyComunityList, ({ userId, body }) => paged(body, ownOf(userId), card(userId)))
  api.on(communityApi.getMyManageComunityList, ({ userId, body }) => paged(body, ownOf(userId, managing), card(userId)))
  api.on(communityApi.getMyJoinComunityList, ({ userId, body }) => paged(body, ownOf(userId, `not ${managing}`), card(userId)))

  /** The dot that says that somebody waits to be let in. */
  api.on(communityApi.getTags, ({ userId }) => ({
    notCheckCommunity: db.one<{ n: number }>(`select count(*) n from communityCheck check_ join communityMember member
      on member.communityId = check_.communityId and member.userId = ? join community on community.communityId = check_.communityId
      where ${managing} and state = 0 and isDismissed = 0`, userId)!.n,
  }))

  api.on(communityApi.setComplain, ({ userId, body }) => {
    complain(core, userId, findCommunity(db, text(body.id)).communityId)
  })

  api.on(indexApi.getSearchCommunityList, { open: true }, (context) => {
    const siteId = text(context.body.siteId)
    // Without a site the search covers all that can be found.
    const rows = siteId ? listed('communityId in (select communityId from siteCommunity where siteId = ?)', undefined, siteId) : listed()
    // What is marked as hidden for the site is dropped before the keyword and the paging, so it
    // isn't in the total either.
    const hidden = marked(core, siteId, 'hidden', 'community')
    return search(context, rows.filter(({ communityId }) => !hidden.has(communityId)))
  })

  api.on(communityApi.getHomeList, { open: true }, (context) => {
    const { userId: viewer } = context
    // Without a userId the list is the viewer's own.
    const owner = text(context.body.userId) || viewer
    const rows = db.all<{ communityId: string; shown: Member['privacy'] }>(`select communityId, member.privacy shown
      from community join communityMember member using (communityId)
      where member.userId = ? and isDismissed = 0 order by member.role <> 'quanzhu', communityId`, owner)
    // One's own list is complete. For others both must agree, the member's privacy setting and the
    // right to look inside the community, so a public membership in a private community stays
    // hidden from outsiders.
    return page(context, rows.filter(({ communityId, shown }) => owner === viewer ||
      (isShownTo(db, viewer, { userId: owner, privacy: shown }) && maySeeInside(core, communityId, viewer))))
  })

  api.on(communityApi.setCommunityUser, ({ userId, body }) => {
    // Only these three words get into the table; anything else is refused before the update.
    const privacy = (['public', 'private', 'fans-can'] as const).find((known) => known === body.privacy) ?? refuse('请选择可见范围')
    // Bound to the caller's own row; for somebody who is no member it changes nothing.
    db.run('update communityMember set privacy = ? where communityId = ? and userId = ?', privacy, text(body.communityId), userId)
  })
}
