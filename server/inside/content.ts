/*
 * Answers the tabs of a community's home: posts, parties to come, parties past, wishes and
 * notices. The handlers ask `maySeeInside` first and give an empty result instead of a refusal to
 * those who may not look. What managers have hidden is left out in SQL, while filters that need a
 * computed state, a city or a budget run on the rows afterwards and before paging. Notices are
 * found by one function that serves both their list and the count shown on the community's home,
 * so the two agree.
 */
import { communityApi } from '@/api/communityApi'
import type { WishFilter } from '@/api/filters'
import { table } from '@/runtime/table'
import type { Context, Core, Family, Given, Terminal } from '../core'
import type { Condition } from '../database'
import { dynamicRow, isVisible, type Dynamic } from '../dynamic/dynamic'
import { listDynamics } from '../dynamic/feed'
import { addressOf, nearest } from '../map/places'
import { isSameCity, regionOf } from '../map/regions'
import { byTime, listedParties, partyRows, type Entry } from '../party/feed'
import { ENDED, OPEN, STARTED } from '../party/party'
import { listedTalks, talkRow, type Talk } from '../talk/talk'
import { cents, paged, text, yuan } from '../values'
import { insideCounts } from '../community/info'
import { marksOf, markSchema, withMark } from '../marks/community'
import { maySeeInside } from '../community/rights'

/** A wish with its budget. Its chat room has its own id. */
export const wishRow = (core: Core, talk: Talk) => {
  const { targetId: _, ...row } = talkRow(core.db, talk)
  // An absent amount becomes blank, not zero, and a round one loses its cents: 50.00 reads 50,
  // while 50.50 stays as it is.
  const money = (value: number | null) => (value === null ? '' : yuan(value).replace('.00', ''))
  return { ...row, enableCost: 1, costMin: money(talk.costMin), costMax: money(talk.costMax) }
}

/**
 * Compares with undefined because a coordinate of 0 is a real one. Without a full position the
 * city is blank; otherwise it is the region of the nearest known place.
 */
const cityOf = ({ latitude, longitude }: Terminal) =>
  latitude === undefined || longitude === undefined ? '' : regionOf(addressOf(nearest({ latitude, longitude })[0].place))

/** The posts that the community's home announces to this viewer. */
const noticesFor = (core: Core, communityId: string, viewer: string) =>
  marksOf(core, communityId, 'notice').flatMap(({ targetId, isShown }) => {
    // A notice drops out when it is switched off, when its post is gone or hidden, or when this
    // viewer may not read the post. The others keep the order of the marks.
    const found = core.db.one<Dynamic>(`select * from dynamic where dynamicId = ? and not ${withMark('hidden', 'dynamicId')}`, targetId)
    return isShown && found && isVisible(core.db, viewer, found) ? [found] : []
  })

/** What the tabs and the notices of a community's home hold. Who may not look inside finds them empty. */
export const communityContent: Family = (core) => {
  const { api, db, now } = core
  db.schema(markSchema)
  const { entries, row } = partyRows(core)

  api.on(communityApi.getDynamicList, { open: true }, (context) => {
    const { body, userId } = context
    const [communityId, type] = [text(body.communityId), text(body.type)]
    if (!maySeeInside(core, communityId, userId)) return paged(body, [])
    // The phone's clock has cut the moment to its second.
    const until = (Date.parse(text(body.createTimeLe).replace(' ', 'T')) || now()) + 999
    // A `createTimeLe` ending in 12:00:05 reaches to 12:00:05.999, so a post made at 12:00:05.400
    // is still found. A moment that is missing or can't be parsed falls back to the present.
    const where: Condition[] = [['communityId = ?', communityId], ['createTime <= ?', until], [`not ${withMark('hidden', 'dynamicId')}`]]
    if (type === 'article') where.push(["categoryName = 'article'"])
    if (type === 'recommend') where.push([withMark('recommend', 'dynamicId')])
    return listDynamics(core, context, { where, order: type })
  })

  // The outer function runs once per request and the inner one per party, so the nearest place is
  // looked up a single time. A type without an entry here lets every party through.
  const kinds = table<(terminal: Terminal) => (entry: Entry) => boolean>({
    distance: (terminal) => {
      const city = cityOf(terminal)
      return ({ party }) => party.addressType === 'offline' && isSameCity(city, regionOf(party.address))
    },
    online: () => ({ party }) => party.addressType === 'online',
  })

  const parties = ({ body, userId, terminal }: Context<{ communityId: string; type: string }>, states: number[]) => {
    const [communityId, type] = [text(body.communityId), text(body.type)]
    if (!maySeeInside(core, communityId, userId)) return paged(body, [])
    const chosen = type === 'recommend' ? withMark('recommend', 'partyId') : 'true'
    // `chosen` is one of two fixed conditions, and the text of the request never enters the
    // statement. The plain `true` keeps the `and` valid when nothing is chosen.
    const found = listedParties(db, `communityId = ? and not ${withMark('hidden', 'partyId')} and ${chosen}`, communityId)
    const fits = kinds[type]?.(terminal) ?? (() => true)
    const shown = entries(userId, found).filter((entry) => states.includes(entry.state) && fits(entry)).sort(byTime)
    // Without a state it opens as a party, which offers all its sessions.
    return paged(body, shown, (entry) => ({ ...row(entry), state: '' }))
  }
  api.on(communityApi.getPartyList, { open: true }, (context) => parties(context, [OPEN, STARTED]))
  api.on(communityApi.getPartyHistoryList, { open: true }, (context) => parties(context, [ENDED]))

  api.on(communityApi.getPartyWishList, { open: true }, ({ body, userId }) => {
    const asked: Given<WishFilter & { communityId: string; sort: string }> = body
    const communityId = text(asked.communityId)
    if (!maySeeInside(core, communityId, userId)) return paged(body, [])
    // A blank limit becomes undefined and not 0, which leaves that side open.
    const [from, to] = [asked.costMin, asked.costMax].map((value) => (text(value) ? cents(value) : undefined))
    const isNear = ({ address }: Talk) => text(asked.type) !== 'city' || isSameCity(text(asked.regionId), regionOf(address))
    const least = ({ costMin, costMax }: Talk) => costMin ?? costMax
    // The two ranges have to overlap. A wish of 100 to 300 fits a search from 200 to 500, as 300
    // is at least 200 and 100 at most 500; a search from 400 drops it. A wish with one amount uses
    // it for both ends, and one with none fits only a search without limits.
    const isAffordable = (talk: Talk) => {
      const [low, high] = [least(talk), talk.costMax ?? talk.costMin]
      if (from === undefined && to === undefined) return true
      return low !== null && high !== null && high >= (from ?? 0) && low <= (to ?? Infinity)
    }
    const found = listedTalks(db, userId, `talk.communityId = ? and not ${withMark('hidden', 'talkId')}`, communityId)
      .filter((talk) => isNear(talk) && isAffordable(talk))
    const sign = table({ asc: 1, desc: -1 })[text(asked.sort)]
    // A wish without a budget counts as infinite. Two of them give Infinity minus Infinity, which
    // is NaN, and `|| 0` makes that a tie. Any sort but asc and desc leaves the order as found.
    if (sign) found.sort((one, other) => ((least(one) ?? Infinity) - (least(other) ?? Infinity) || 0) * sign)
    return paged(body, found, (talk) => wishRow(core, talk))
  })

  insideCounts.noticeNum = (_core, communityId, viewer) => noticesFor(_core, communityId, viewer).length
  api.on(communityApi.getCommunityNoticeList, { open: true }, (context) => {
    const { userId, params: { id } } = context
    const found = maySeeInside(core, id, userId) ? noticesFor(core, id, userId) : []
    return { list: found.map((dynamic) => dynamicRow(core, context, dynamic)) }
  })
}
