/*
 * Keeps what is pinned at the top of a community: setting, ordering, listing and opening it. A pin
 * is a `top` mark that holds a kind and an id, and `itemOf` turns it into what one viewer may see,
 * so changes to the content show at once and pins to lost content vanish from the lists. Visitors
 * get the pins without the hidden ones, managers get those as well. Reordering rewrites the
 * weights of the whole row of pins. Links have no home elsewhere, so their table and their page
 * live here too.
 */
import { communityApi } from '@/api/communityApi'
import type { TopItem, TopType } from '@contracts/community'
import { longest } from '@contracts/lengths'
import type { Core, Family } from '../core'
import { isVisible as isPostVisible, type Dynamic } from '../dynamic/dynamic'
import { partyRows } from '../party/feed'
import type { Party } from '../party/party'
import { missing, refuse } from '../refusal'
import { seeTalk } from '../talk/talk'
import { list, needed, record, text, whole } from '../values'
import { beginningOf } from '../words'
import { findCommunity, type Community } from '../community/community'
import { wishRow } from './content'
import { seedCuration } from './curated'
import { insideCounts } from '../community/info'
import { authorIn, flipMark, marksOf, withMark, type Marked, type MarkRow } from '../marks/community'
import { managed, maySeeInside, rightsIn } from '../community/rights'
import { summary } from '../community/summary'

/**
 * A row of `communityLink`. It belongs to the community that made it, and `userId` is the manager
 * who added it.
 */
interface Link {
  linkId: string
  communityId: string
  userId: string
  title: string
  describe: string
  icon: string
  link: string
  linkTitle: string
  createTime: number
}

/**
 * Articles and posts share one kind of mark, so the mark alone can't tell them apart; `itemOf`
 * does that by `categoryName`. The keys are also the list of types that `setTop` accepts.
 */
export const kinds: Record<TopType, Marked> = {
  article: 'dynamic', post: 'dynamic', party: 'party', talk: 'talk', community: 'community', link: 'link',
}

/** What a pin shows to one viewer; nothing when it is gone or not for them. */
export const itemOf = (core: Core, viewer: string, { targetType, targetId }: Pick<MarkRow, 'targetType' | 'targetId'>): TopItem | undefined => {
  const { db } = core
  if (targetType === 'dynamic') {
    const found = db.one<Dynamic>('select * from dynamic where dynamicId = ?', targetId)
    if (!found || !isPostVisible(db, viewer, found)) return undefined
    const { dynamicId, communityId, categoryName, type, title, content, targetExtra } = found
    const resourceList = JSON.parse(found.resourceList)
    // The id comes first in these objects, and the test of the pins' order reads it by that place.
    return categoryName === 'article'
      ? { targetType: 'article', article: { dynamicId, communityId, title, resourceList } }
      : { targetType: 'post', post: { dynamicId, communityId, type, resourceList, targetExtra, content: beginningOf(content) } }
  }
  if (targetType === 'party') {
    const { entries, row } = partyRows(core)
    // One party may give several entries; a pin shows the first. No entry for this viewer means no
    // pin.
    const [entry] = entries(viewer, db.all<Party>('select * from party where partyId = ?', targetId))
    if (!entry) return undefined
    const { partyId, communityId, subject, resourceList, startTime, brightPoints, addressType, website, address } = row(entry)
    return { targetType, address, party: { partyId, communityId, subject, resourceList, startTime, brightPoints, addressType, website, address } }
  }
  if (targetType === 'talk') {
    const found = seeTalk(db, viewer, targetId)
    if (!found) return undefined
    const { subject, address, startTime, endTime, enableCost, costMin, costMax } = wishRow(core, found)
    const resourceList = JSON.parse(found.resourceList)
    return { targetType, talk: { groupId: targetId, communityId: found.communityId, subject, resourceList, address, startTime, endTime, enableCost, costMin, costMax } }
  }
  // Any community that isn't dismissed can be shown, without regard to the viewer, as the summary
  // is what stands outside its door.
  if (targetType === 'community') {
    const found = db.one<Community>('select * from community where communityId = ? and isDismissed = 0', targetId)
    if (!found) return undefined
    const { communityId, name, avatar, describe, partyNum, partyJoinNum, memberNum, postNum } = summary(db, found)
    return { targetType, community: { communityId, name, avatar, describe, partyNum, partyJoinNum, memberNum, postNum } }
  }
  // The one kind left by now is the link.
  const found = db.one<Link>('select * from communityLink where linkId = ?', targetId)
  if (!found) return undefined
  const { linkId, title, describe, icon, link, linkTitle } = found
  return { targetType, link: { linkId, title, describe, icon, link, linkTitle } }
}

/** What stands pinned at the top of a community. */
export const pins: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists communityLink (
      linkId text primary key, communityId text, userId text, title text, describe text, icon text, link text,
      linkTitle text, createTime integer
    );
  `)

  core.seed(() => seedCuration(core))

  // For managers, hidden content included. `itemOf` still drops what this manager may not read, so
  // the list can be shorter than the row of marks.
  const pinned = (communityId: string, viewer: string) =>
    marksOf(core, communityId, 'top').flatMap((mark) => itemOf(core, viewer, mark) ?? [])

  /** What is hidden stays pinned for the managers, who see it in their own lists only. */
  const isOpen = ({ targetId }: MarkRow) => !db.one(`select 1 where ${withMark('hidden', '?')}`, targetId)
  const shown = (communityId: string, viewer: string) =>
    marksOf(core, communityId, 'top').filter(isOpen).flatMap((mark) => itemOf(core, viewer, mark) ?? [])

  // Counts after the same filtering as the list, so a pin this viewer can't see isn't counted
  // either.
  insideCounts.topNum = (_core, communityId, viewer) => shown(communityId, viewer).length
  api.on(communityApi.getTopList, { open: true }, ({ userId, params }) =>
    maySeeInside(core, params.id, userId) ? shown(params.id, userId) : [])
  api.on(communityApi.getManageTopList, ({ userId, params }) => {
    managed(core, params.id, userId)
    return pinned(params.id, userId)
  })
  api.on(communityApi.getTopPartyList, { open: true }, ({ userId, params }) => {
    if (!maySeeInside(core, params.id, userId)) return []
    const { entries, choice } = partyRows(core)
    const { isManager } = rightsIn(core, params.id, userId)
    // Managers keep hidden parties here as they do in their list of pins. Unlike `itemOf`, this
    // offers every entry of a party and not just its first.
    return marksOf(core, params.id, 'top').filter((mark) => mark.targetType === 'party' && (isManager || isOpen(mark)))
      .flatMap(({ targetId }) => entries(userId, db.all<Party>('select * from party where partyId = ?', targetId)).map(choice))
  })

  api.on(communityApi.setTop, ({ userId, body }) => {
    const [communityId, targetId, type] = [text(body.communityId), text(body.targetId), text(body.targetType)]
    managed(core, communityId, userId)
    // `hasOwn` keeps out words such as `constructor`, which a plain lookup would find on the
    // object's prototype.
    const kind = Object.hasOwn(kinds, type) ? kinds[type as TopType] : refuse('无法置顶该内容')
    // Three rules by kind. A community only has to be found and may be another one; a post, party
    // or wish must belong to this community; a link must have been made in it.
    if (kind === 'community') findCommunity(db, targetId)
    else if (kind !== 'link') authorIn(core, communityId, kind, targetId)
    else if (!db.one('select 1 from communityLink where linkId = ? and communityId = ?', targetId, communityId)) missing('链接')
    // A second call with the same target takes the pin off.
    return flipMark(core, communityId, 'top', kind, targetId)
  })

  /** Gives the pins this order. */
  const arrange = (order: MarkRow[]) =>
    order.forEach(({ communityId, targetType, targetId }, weight) =>
      db.run("update communityMark set weight = ? where communityId = ? and mark = 'top' and targetType = ? and targetId = ?",
        weight, communityId, targetType, targetId))

  /** Those named by their weights; the others follow as they stood. */
  const sorted = (marks: MarkRow[], wanted: { targetId: string; weight: number }[]) => {
    // Ids that aren't pinned are passed over, so a stale list from the page does no harm.
    // `toSorted` leaves the caller's array as it was.
    const named = wanted.toSorted((one, other) => one.weight - other.weight)
      .flatMap(({ targetId }) => marks.find((mark) => mark.targetId === targetId) ?? [])
    // The set keeps the first appearance of each mark, which drops the named ones from the tail
    // and an id named twice. It works because both arrays hold the same objects. With pins A, B, C
    // and C wanted at 0, A at 1, the result is C, A, B.
    return [...new Set([...named, ...marks])]
  }

  api.on(communityApi.setWeight, ({ userId, body }) => {
    const communityId = text(body.communityId)
    managed(core, communityId, userId)
    const wanted = list(body.recordList).map(record).map(({ targetId, weight }) => ({ targetId: text(targetId), weight: whole(weight) }))
    // `arrange` numbers by place from 0 and not by the weights asked for, so it must be given all
    // the pins: one left out would keep its old weight and could land between the others.
    arrange(sorted(marksOf(core, communityId, 'top'), wanted))
  })

  api.on(communityApi.setPartySort, ({ userId, body }) => {
    const communityId = text(body.communityId)
    managed(core, communityId, userId)
    const wanted = list(body.recordList).map(record).map(({ partyId, weight }) => ({ targetId: text(partyId), weight: whole(weight) }))
    const marks = marksOf(core, communityId, 'top')
    const isParty = ({ targetType }: MarkRow) => targetType === 'party'
    // The parties change places among themselves.
    const parties = sorted(marks.filter(isParty), wanted)
    // Walks the whole row and puts the next sorted party wherever a party stood. With link, P1,
    // wish, P2 and P2 wanted first, this gives link, P2, wish, P1. `sorted` returns as many
    // parties as it was given, so `shift` can't run dry.
    arrange(marks.map((mark) => (isParty(mark) ? parties.shift()! : mark)))
  })

  api.on(communityApi.setLinklTop, { stands: (id) => db.one('select 1 from communityLink where linkId = ?', id) }, ({ userId, body, newId }) => {
    const communityId = text(body.communityId)
    managed(core, communityId, userId)
    // This and the other required texts are checked before the insert runs, so a refusal leaves
    // neither a row nor a pin behind.
    const link = needed(body.link, '请输入链接', longest.link)
    const linkId = newId()
    db.insert('communityLink', {
      linkId, communityId, userId, link, createTime: now(),
      title: needed(body.title, '请输入链接标题', longest.title),
      describe: needed(body.describe, '请输入链接内容', longest.paragraph),
      icon: text(body.icon, 1000),
      linkTitle: text(body.linkTitle, longest.linkTitle) || link,
    })
    // The id is new and can have no mark yet, so the flip is sure to pin it.
    flipMark(core, communityId, 'top', 'link', linkId)
  })

  // Whoever sees a pinned link may open it.
  api.on(communityApi.getLinkInfo, { open: true }, ({ userId, params }) => {
    const found = db.one<Link>('select * from communityLink where linkId = ?', params.id)
    // A link that doesn't exist and one behind a closed door give the same null.
    if (!found || !maySeeInside(core, found.communityId, userId)) return null
    const { title, describe, icon, link, linkTitle, createTime, userId: author } = found
    return { title, describe, icon, link, linkTitle, createTime, userId: author }
  })
}
