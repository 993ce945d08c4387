import { siteApi } from '@/api/siteApi'
import { table } from '@/runtime/table'
import type { UserRow } from '@contracts/user'
import type { Context, Core, Family, Terminal } from '../core'
import type { Community } from '../community/community'
import { communityRow } from '../community/info'
import { itemOf } from '../inside/pins'
import { knowsMember } from '../community/rights'
import { listDynamics } from '../dynamic/feed'
import { distance } from '../map/places'
import { isSameCity, regionOf } from '../map/regions'
import { byTime, listedParties, partyRows, type Entry } from '../party/feed'
import { ENDED, OPEN, STARTED } from '../party/party'
import { listedTalks, talkRow } from '../talk/talk'
import { byFans, everybody, fits, nearFirst, nearRow, type Found } from '../user/found'
import { brief, relationship } from '../user/user'
import { lookingFor, paged, text } from '../values'
import { marked, siteMarks, sitePosts, type SiteKind } from '../marks/site'
import { findSite } from './site'

/** The communities through which something comes into a site. */
const ofSite = 'communityId in (select communityId from siteCommunity where siteId = ?)'

/** The pins that visitors see: gone, hidden and private ones are left out. */
export const shownPins = (core: Core, siteId: string, viewer: string) => {
  const hidden = new Set(siteMarks(core, siteId, 'hidden').map(({ targetId }) => targetId))
  return siteMarks(core, siteId, 'top').filter(({ targetId }) => !hidden.has(targetId)).flatMap((mark) => itemOf(core, viewer, mark) ?? [])
}

export const shownNotices = ({ db }: Core, siteId: string) =>
  db.all<{ id: string; content: string; displayState: number }>(
    'select id, content, displayState from siteNotice where siteId = ? and displayState = 1 order by id desc', siteId)

/** Parties of a site's communities that everybody may see, as its cards open them. */
export const sitePartyRow = (core: Core) => {
  const { entries, row, choice } = partyRows(core)
  return {
    entries,
    choice,
    row: (entry: Entry) => {
      // Opened by a session, a party with several of them or with ticket kinds could not be bought.
      const hasKinds = !!core.db.one('select 1 from ticketKind where sessionId = ?', entry.session.sessionId)
      const isWhole = entry.total > 1 || hasKinds
      return { ...row(entry), ...(isWhole && { sessionId: '' }), sessionNum: entry.session.sessionNum }
    },
  }
}

/** What a site holds: the public part of what stands in its communities, without what its owner hides. */
export const siteContent: Family = (core) => {
  const { api, db, now } = core
  const { entries, row, choice } = sitePartyRow(core)

  const isKept = (siteId: string, kind: SiteKind, recommended: boolean) => {
    const hidden = marked(core, siteId, 'hidden', kind)
    const chosen = recommended && marked(core, siteId, 'recommend', kind)
    return (id: string) => !hidden.has(id) && (!chosen || chosen.has(id))
  }

  api.on(siteApi.getNoticeList, { open: true }, ({ params }) => ({ list: shownNotices(core, findSite(core, params.id).siteId) }))
  api.on(siteApi.getTopList, { open: true }, ({ params, userId }) => shownPins(core, findSite(core, params.id).siteId, userId))

  api.on(siteApi.getDynamicList, { open: true }, (context) => {
    const [siteId, type] = [text(context.body.siteId), text(context.body.type)]
    const where = sitePosts(core, siteId, type === 'recommend')
    if (type === 'article') where.push(["categoryName = 'article'"])
    return listDynamics(core, context, { where, order: type })
  })

  const orders = table<(terminal: Terminal) => (one: Entry, other: Entry) => number>({
    distance: (terminal) => {
      const metres = ({ party }: Entry) => distance(terminal, party) ?? Number.MAX_SAFE_INTEGER
      return (one, other) => metres(one) - metres(other) || byTime(one, other)
    },
  })
  const parties = ({ body, userId, terminal }: Context<{ siteId: string; type: string }>, states: number[]) => {
    const [siteId, type] = [text(body.siteId), text(body.type)]
    const keeps = isKept(siteId, 'party', type === 'recommend')
    const found = listedParties(db, `${ofSite} and privacy = 'public'`, siteId)
      .filter(({ partyId, addressType }) => keeps(partyId) && (type !== 'online' || addressType === 'online'))
    const order = orders[type]?.(terminal) ?? byTime
    return paged(body, entries(userId, found).filter(({ state }) => states.includes(state)).sort(order), row)
  }
  api.on(siteApi.getPartyList, { open: true }, (context) => parties(context, [OPEN, STARTED]))
  api.on(siteApi.getPartyHistoryList, { open: true }, (context) => parties(context, [ENDED]))

  api.on(siteApi.getTalkList, { open: true }, ({ body, userId }) => {
    const siteId = text(body.siteId)
    const keeps = isKept(siteId, 'talk', false)
    const asked = text(body.regionId)
    const rows = listedTalks(db, userId, `talk.${ofSite} and publicShowState = 1 and privacy = 'public'`, siteId)
      .filter(({ talkId, address }) => keeps(talkId) && (!asked || isSameCity(asked, regionOf(address))))
    return paged(body, rows, (talk) => talkRow(db, talk))
  })

  /** The members of a site's communities, as far as the viewer may know of them. */
  const people = (siteId: string, viewer: string): Found[] => {
    const rows = db.all<{ communityId: string; userId: string }>(`select communityId, userId from communityMember where ${ofSite}`, siteId)
    const members = new Set(rows.filter((row) => knowsMember(core, row.communityId, viewer, row.userId)).map(({ userId }) => userId))
    return everybody(db).filter(({ userId }) => members.has(userId))
  }
  const person = (viewer: string) => (user: Found): UserRow => ({
    ...brief(user, now()), tag: user.tag, relationship: relationship(db, viewer, user.userId),
  } as UserRow)

  const DAY = 86_400_000
  api.on(siteApi.getDarenList, { open: true }, ({ body, userId }) => {
    const [siteId, type] = [text(body.siteId), text(body.type)]
    const since = table({ week: 7 * DAY, month: 30 * DAY })[type]
    const hosted = new Map(db.all<{ userId: string; n: number }>(
      `select userId, count(*) n from party where ${ofSite} and createTime >= ? group by userId`, siteId, since ? now() - since : 0)
      .map(({ userId: host, n }) => [host, n]))
    const rows = people(siteId, userId).sort((one, other) => (hosted.get(other.userId) ?? 0) - (hosted.get(one.userId) ?? 0) || byFans(one, other))
    return paged(body, rows, person(userId))
  })

  api.on(siteApi.getNearList, (context) => {
    const { body, terminal, userId } = context
    const rows = people(text(body.siteId), userId).filter((user) => user.userId !== userId && fits(body, now())(user))
    return paged(body, nearFirst(rows, terminal), nearRow(now()))
  })

  // Search inside a site

  api.on(siteApi.getSearchPartyList, ({ body, userId }) => {
    const [siteId, holds] = [text(body.siteId), lookingFor(body.keyword)]
    const keeps = isKept(siteId, 'party', false)
    const found = listedParties(db, `${ofSite} and privacy = 'public'`, siteId)
      .filter(({ partyId, subject, brightPoints, tag }) => keeps(partyId) && holds(subject, brightPoints, tag))
    return paged(body, entries(userId, found).sort(byTime), choice)
  })
  api.on(siteApi.getSearchFriend, ({ body, userId }) => {
    const holds = lookingFor(body.keyword)
    return paged(body, people(text(body.siteId), userId).filter(({ nickname }) => holds(nickname)).sort(byFans), person(userId))
  })
  api.on(siteApi.getSearchFriendRecommend, ({ body, userId }) =>
    paged(body, people(text(body.siteId), userId).filter((user) => user.userId !== userId).sort(byFans), person(userId)))
  api.on(siteApi.getSearchCommunityList, ({ body, userId }) => {
    const [siteId, holds] = [text(body.siteId), lookingFor(body.keyword)]
    const keeps = isKept(siteId, 'community', false)
    const rows = db.all<Community & { userId: string }>(`
      select community.*, owner.userId from community
      join communityMember owner on owner.communityId = community.communityId and owner.role = 'quanzhu'
      where isDismissed = 0 and show = 'enable' and community.${ofSite} order by community.communityId`, siteId)
      .filter(({ communityId, name, describe }) => keeps(communityId) && holds(name, describe))
    return paged(body, rows, (community) => ({ ...communityRow(core, userId, community), userId: community.userId }))
  })
}
