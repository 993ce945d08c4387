/*
 * Answers requests about sites, from cards and info pages to lists, and switches follows on and
 * off. Follows live in siteFollow, one row per site and person, and follower figures are counted
 * from it at each request. The searchable lists come from one factory, which fixes order and
 * condition at registration and takes the viewer and keyword from the request. Community and party
 * figures read siteCommunity, a view created in relations.ts, so they cover joined communities
 * that aren't dismissed.
 */
import { siteApi } from '@/api/siteApi'
import { categories } from '../community/lists'
import type { Context, Family } from '../core'
import { missing } from '../refusal'
import { findUser } from '../user/user'
import { lookingFor, paged, text, whole } from '../values'
import { shownNotices, shownPins } from './content'
import { joinSites, seedSites } from './seed'
import type { Site } from './site'

/** How many the grid shows at once. */
const BATCH = 9

/** As much of the sites as forwards and the lists of sites show. */
export const siteDirectory: Family = (core) => {
  const { api, db, now, seed } = core
  db.schema(`
    create table if not exists site (
      siteId text primary key, userId text, name text, avatar text, website text, createTime integer
    );
    create table if not exists siteFollow (
      siteId text, userId text, createTime integer, primary key (siteId, userId)
    );
  `)
  seed(() => seedSites(db, now()), 'site')
  seed(() => joinSites(db, now()), 'siteRelation')

  const find = (siteId: string) => db.one<Site>('select * from site where siteId = ?', siteId)
  // The sql text goes into the statement as it stands, so ids belong in the bound values. A count
  // without grouping gives one row even when nothing matches, which is why the ! holds.
  const count = (sql: string, ...values: string[]) => db.one<{ n: number }>(`select count(*) n from ${sql}`, ...values)!.n
  // Gives 0 or 1, since the primary key allows one row per site and person.
  const isFollowing = (userId: string, siteId: string) =>
    count('siteFollow where siteId = ? and userId = ?', siteId, userId)

  const summary = ({ siteId, name, avatar }: Site) => ({
    siteId, name, avatar,
    communityNum: count('siteCommunity where siteId = ?', siteId),
    partyNum: count("party join siteCommunity using (communityId) where siteId = ? and privacy = 'public'", siteId),
  })

  // An unknown id gives null here, whereas getSiteInfo refuses it.
  api.on(siteApi.getSiteForword, { open: true }, ({ params }) => {
    const found = find(params.id)
    return found ? summary(found) : null
  })

  api.on(siteApi.getSiteInfo, { open: true }, ({ userId: viewer, params }) => {
    const found = find(params.id) ?? missing('站点')
    return {
      ...summary(found),
      userId: found.userId,
      nickname: findUser(db, found.userId)?.nickname ?? '',
      website: found.website,
      follow: isFollowing(viewer, found.siteId),
      fansNum: count('siteFollow where siteId = ?', found.siteId),
      noticeNum: shownNotices(core, found.siteId).length,
      topNum: shownPins(core, found.siteId, viewer).length,
    }
  })

  const row = (viewer: string) => ({ siteId, name, avatar, userId }: Site) =>
    ({ siteId, name, avatar, userId, siteType: isFollowing(viewer, siteId) })

  // The id is a page number from 1, and lower values count as 1: page 3 skips (3 - 1) * 9 = 18
  // sites. The fixed order keeps pages from overlapping.
  api.on(siteApi.getListStation, { open: true }, ({ userId, params }) =>
    db.all<Site>('select * from site order by siteId limit ? offset ?', BATCH, (Math.max(whole(params.id), 1) - 1) * BATCH)
      .map(row(userId)))

  /** By what their communities are about. */
  api.on(siteApi.getTabList, { open: true }, ({ body }) =>
    paged(body, categories.map((name, index) => ({ id: String(index + 1), name }))))

  // Order and where become part of the SQL, so they must be constants from this code. A given
  // value of 'viewer' stands for the user of the request, who isn't known yet at registration. The
  // keyword is matched on names after the query and before paging, and siteId settles ties.
  const directory = (order: string, where = '1', ...given: string[]) => ({ userId, body }: Context<{ keyword: string; categoryId: string }>) => {
    const holds = lookingFor(body.keyword)
    const values = given.map((value) => (value === 'viewer' ? userId : value))
    const rows = db.all<Site>(`select * from site where ${where} order by ${order}, siteId`, ...values)
    return paged(body, rows.filter(({ name }) => holds(name)), row(userId))
  }
  const fans = '(select count(*) from siteFollow where siteFollow.siteId = site.siteId) desc'
  api.on(siteApi.getRecommendList, directory(fans))
  api.on(siteApi.getNewList, directory('createTime desc'))
  api.on(siteApi.getMyList, directory(fans, '(userId = ? or siteId in (select siteId from siteFollow where userId = ?))', 'viewer', 'viewer'))
  api.on(siteApi.getSetList, (context) => {
    // Tab ids start at 1, so id 1 is categories[0]; an id outside the list falls back to 'none'.
    const category = categories[whole(context.body.categoryId) - 1] ?? 'none'
    // The commas around both sides make whole tags match: a tag of 'a,bc' becomes ',a,bc,', which
    // holds ',bc,' but not ',b,'.
    const about = `siteId in (select siteId from siteCommunity join community using (communityId) where ',' || tag || ',' like ?)`
    return directory(fans, about, `%,${category},%`)(context)
  })

  api.on(siteApi.getRandomStation, { open: true }, () =>
    db.one<Site>('select siteId from site order by random()')?.siteId ?? null)

  api.on(siteApi.setFollow, ({ userId, body }) => {
    const { siteId } = find(text(body.id)) ?? missing('站点')
    // A delete that hit a row means the person was following, so the call ends as an unfollow.
    // Otherwise nothing was deleted and the follow is added.
    if (db.run('delete from siteFollow where siteId = ? and userId = ?', siteId, userId)) return
    db.insert('siteFollow', { siteId, userId, createTime: now() })
  })

  api.on(siteApi.getFollowList, ({ userId, body }) =>
    paged(body, db.all<Site>(`select site.* from site join siteFollow on siteFollow.siteId = site.siteId
      and siteFollow.userId = ? order by siteFollow.createTime desc, site.siteId`, userId),
    ({ siteId, name, avatar }) => ({ siteId, name, avatar })))
}
