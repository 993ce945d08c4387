/*
 * Keeps how each site and community stand to each other, and handles the requests that change or
 * show it. siteRelation holds one row per pair with the present state, while siteApplication and
 * communityCheck hold the questions put to the site and to the community. Asking writes the
 * relation first and then the question. An answer moves the relation with step, which refuses if
 * the pair has moved on, and then closes the questions still open. The siteCommunity view is
 * derived from the joined rows, so membership has no second copy to keep in line.
 */
import { communityApi } from '@/api/communityApi'
import { siteApi } from '@/api/siteApi'
import { siteJoinApi } from '@/api/siteJoinApi'
import { table } from '@/runtime/table'
import type { CommunityCandidate, SiteCommunityRelation } from '@contracts/site'
import type { Context, Core, Family } from '../core'
import { findCommunity, type Community } from '../community/community'
import { managersOf, siteDecision, type Check } from '../community/joining'
import { communityRow, insideCounts } from '../community/info'
import { communitiesIn, listedCommunities, memberNum, ownCommunities } from '../community/lists'
import { managed } from '../community/rights'
import { summary } from '../community/summary'
import { notify } from '../message/notice'
import { remind } from '../message/reminders'
import { missing, refuse } from '../refusal'
import { lookingFor, paged, text } from '../values'
import { marked } from '../marks/site'
import { findSite, ownedSite, type Site } from './site'

const DAY = 24 * 3_600_000
/** An application that nobody answers for so long lapses. */
const PATIENCE = 14 * DAY
/**
 * Counted per request, after repeated ids are dropped.
 */
const MOST_SITES = 10

/** How a community and a site stand to each other. */
const INVITED = 0
/**
 * The sign carries meaning: from 0 up the pair is waiting or joined, below 0 it has ended and may
 * begin again. A new state must fall on the right side of zero, as isTied and the 'not-join'
 * filter rely on it.
 */
const APPLIED = 1
const JOINED = 2
const REJECTED = -1
/**
 * The community left by itself; REMOVED is the site's doing.
 */
const QUIT = -2
const REMOVED = -3
/**
 * The site took its invitation back before it was answered.
 */
const CANCELLED = -4

/**
 * The present standing of a pair, not its history: a new beginning overwrites the row.
 */
interface Relation {
  siteId: string
  communityId: string
  state: number
  /** "match" when the platform brought them together. */
  source: string
  /**
   * Set at each change of state. The lapse of applications measures from it, and for a joined pair
   * it is the time of joining.
   */
  time: number
}

/** State: 0 waiting, 1 passed, -1 rejected, -2 expired. */
interface Application {
  /**
   * The record outlives the decision, so a pair can have several, one for each time it applied or
   * was matched.
   */
  recordId: string
  siteId: string
  communityId: string
  /** Who applied. */
  userId: string
  /**
   * A 'join' comes from a community and can lapse. A 'match-join' has an empty userId, doesn't
   * lapse, and can be refused but not passed by the site.
   */
  checkType: 'join' | 'match-join'
  /**
   * Not the numbers of Relation: -2 means expired here but QUIT there, and a passed application is
   * 1 while the relation becomes 2.
   */
  state: number
  createTime: number
}

const relationOf = ({ db }: Core, siteId: string, communityId: string) =>
  db.one<Relation>('select * from siteRelation where siteId = ? and communityId = ?', siteId, communityId)

/**
 * A missing relation counts as not tied, just like a negative state; 0, 1 and 2 are tied.
 */
const isTied = (relation?: Relation) => !!relation && relation.state >= INVITED

/**
 * Replaces whatever the pair had, so callers check isTied first, or a joined pair would be thrown
 * back to waiting. The values follow the column order of the siteRelation table, so the two must
 * change together.
 */
const begin = ({ db, now }: Core, siteId: string, communityId: string, state: number, source = '') =>
  db.run('insert or replace into siteRelation values (?, ?, ?, ?, ?)', siteId, communityId, state, source, now())

/** The next step of a pair; it is refused where the pair stands elsewhere by now. */
const step = ({ db, now }: Core, siteId: string, communityId: string, from: number, to: number) =>
  db.run('update siteRelation set state = ?, time = ? where siteId = ? and communityId = ? and state = ?', to, now(), siteId, communityId, from)
  || refuse('状态已变更,请刷新后重试')

/** The invitation leaves the community's reviews, so that nobody accepts it late. */
const withdraw = ({ db }: Core, siteId: string, communityId: string) =>
  db.run("delete from communityCheck where siteId = ? and communityId = ? and checkType = 'site-invite-join' and state = 0", siteId, communityId)

/**
 * Invitations and matches share this checkType, which lets withdraw remove either. The userId is
 * the site's owner, on whose behalf the community is asked.
 */
const askCommunity = (core: Core, { siteId, userId }: Site, communityId: string) =>
  core.db.insert('communityCheck', {
    recordId: core.id(), communityId, siteId, userId, checkType: 'site-invite-join', state: 0, createTime: core.now(),
    form: '{}', feeDuration: '', paid: 0, checkerId: '',
  })

/**
 * Puts the question to the site. It leaves the relation alone, so begin must have run for the
 * pair, or the later step finds nothing to move.
 */
const askSite = (core: Core, siteId: string, communityId: string, userId: string, checkType: Application['checkType'] = 'join') =>
  core.db.insert('siteApplication', {
    recordId: core.id(), siteId, communityId, userId, checkType, state: 0, createTime: core.now(),
  })

export const invite = (core: Core, site: Site, communityId: string) => {
  // The result isn't needed; the lookup stands before the writes, so if it throws, no relation is
  // left behind.
  findCommunity(core.db, communityId)
  // A pair that is waiting or joined is passed over without an error, so repeated invitations add
  // no second check and no second notice.
  if (isTied(relationOf(core, site.siteId, communityId))) return
  begin(core, site.siteId, communityId, INVITED)
  askCommunity(core, site, communityId)
  // Any of the managers may answer, so each gets the notice. The communityId goes along in extra
  // because the target is the site.
  for (const userId of managersOf(core, communityId)) {
    notify(core, {
      userId, senderId: site.userId, targetType: 'site', action: 'invite-join', targetId: site.siteId,
      content: `邀请您的社群加入站点「${site.name}」`, targetCover: site.avatar, extra: { communityId },
    })
  }
}

/**
 * The counterpart of invite: the question goes to the site, and its owner gets the notice. The
 * senderId is kept as the applicant, who is told the outcome later.
 */
export const apply = (core: Core, { siteId, userId }: Site, { communityId, name, avatar }: Community, senderId: string) => {
  if (isTied(relationOf(core, siteId, communityId))) return
  begin(core, siteId, communityId, APPLIED)
  askSite(core, siteId, communityId, senderId)
  notify(core, {
    userId, senderId, targetType: 'site', action: 'enroll-apply', targetId: siteId,
    content: `社群「${name}」申请加入您的站点`, targetCover: avatar,
  })
}

/** The platform thinks that they belong together: the community decides, and either may refuse. */
export const match = (core: Core, site: Site, communityId: string) => {
  if (isTied(relationOf(core, site.siteId, communityId))) return
  // A match shares APPLIED with ordinary applications, and the source tells them apart: it decides
  // which state the community's answer starts from, and it spares the match from lapsing.
  begin(core, site.siteId, communityId, APPLIED, 'match')
  // Nobody applied, so the userId stays empty and a refusal by the site has no applicant to tell.
  // Both sides get a question, and whichever answer settles the match closes the other.
  askSite(core, site.siteId, communityId, '', 'match-join')
  askCommunity(core, site, communityId)
}

/**
 * Takes a comma-separated text and drops blanks and repeats: 'a, b,,a' gives a and b.
 */
const idsIn = (given: unknown) => [...new Set(text(given).split(',').map((id) => id.trim()).filter(Boolean))]

/**
 * Refuses an empty choice and one above the limit before the caller touches the first site. Ten
 * different ids with one of them repeated still pass.
 */
const sitesIn = (given: unknown) => {
  const ids = idsIn(given)
  if (!ids.length) refuse('请先选择站点')
  return ids.length > MOST_SITES ? refuse(`1次最多选择${MOST_SITES}个站点`) : ids
}

/** How communities come into sites and leave them, decided on both sides. */
export const siteRelations: Family = (core) => {
  const { api, db, now } = core
  // The partial index covers just the rows the lapse looks through. The view leaves out dismissed
  // communities without changing their relations, and other queries use it as the membership
  // table.
  db.schema(`
    create table if not exists siteRelation (
      siteId text, communityId text, state integer, source text, time integer, primary key (siteId, communityId)
    );
    create index if not exists siteRelationOf on siteRelation (communityId);
    create index if not exists siteRelationPending on siteRelation (time) where state = ${APPLIED};
    create table if not exists siteApplication (
      recordId text primary key, siteId text, communityId text, userId text, checkType text, state integer, createTime integer
    );
    create index if not exists siteApplicationOf on siteApplication (siteId);
    create view if not exists siteCommunity as
      select siteId, communityId from siteRelation join community using (communityId) where state = ${JOINED} and isDismissed = 0;
  `)

  /** Outcomes are only told: a push about a site would open it over whatever the person is doing. */
  const tell = (userId: string, senderId: string, { siteId, avatar }: Site, action: string, content: string) =>
    remind(core, { userId, senderId, targetType: 'site', action, targetId: siteId, content, targetCover: avatar, isNew: true })

  // Asking

  api.on(siteApi.setInviteSite, ({ userId, body }) => {
    // Ownership is settled before the ids are read, as the same site serves for the whole list.
    const site = ownedSite(core, text(body.siteId), userId)
    const ids = idsIn(body.communityIds)
    if (!ids.length) refuse('请先选择邀请对象')
    for (const communityId of ids) invite(core, site, communityId)
  })

  api.on(siteJoinApi.setInviateSite, ({ userId, body }) => {
    const communityId = text(body.communityId)
    // Here the sites vary and the community is fixed, so ownership is checked for each site in
    // turn.
    for (const siteId of sitesIn(body.siteIds)) invite(core, ownedSite(core, siteId, userId), communityId)
  })

  api.on(siteApi.setStationJoin, ({ userId, body }) => {
    // Applying takes rights on the community; the sites may be anyone's, since their owners
    // decide.
    const { community } = managed(core, text(body.communityId), userId)
    for (const siteId of sitesIn(body.siteIds)) apply(core, findSite(core, siteId), community, userId)
  })

  // Deciding

  const settle = (siteId: string, communityId: string, state: number) =>
    db.run('update siteApplication set state = ? where siteId = ? and communityId = ? and state = 0', state, siteId, communityId)

  // This is how a community's answer to an invitation or match reaches the relation. The step
  // comes first, so an answer that arrives after the pair has moved on is refused before anything
  // is settled or told.
  siteDecision.decide = (_core, { siteId, communityId, checkerId }: Check, isPassed) => {
    const site = findSite(core, siteId)
    // The source has to be known before the step. Without a relation it falls back to '', and the
    // step then refuses because no row matches.
    const { source = '' } = relationOf(core, siteId, communityId) ?? {}
    // A match waits at 1 and a plain invitation at 0, so the starting state depends on the source.
    // Passing takes them to 2, rejecting to -1.
    step(core, siteId, communityId, source === 'match' ? APPLIED : INVITED, isPassed ? JOINED : REJECTED)
    // For a match this closes the question that was put to the site; a plain invitation put none
    // there.
    settle(siteId, communityId, isPassed ? 1 : -1)
    const { name } = findCommunity(db, communityId)
    tell(site.userId, checkerId, site, isPassed ? 'invite-check-ok' : 'invite-check-reject',
      `社群「${name}」${isPassed ? '已加入' : '拒绝加入'}您的站点「${site.name}」`)
  }

  // The site's answer to an application. The site comes from the record and must belong to the
  // viewer, so knowing a recordId isn't enough to decide.
  const decide = (viewer: string, recordId: string, isPassed: boolean) => {
    const application = db.one<Application>('select * from siteApplication where recordId = ?', recordId) ?? missing('申请')
    const { siteId, communityId, userId, checkType, state } = application
    const site = ownedSite(core, siteId, viewer)
    // Any state but 0 is final, including -2 for an application that lapsed.
    if (state) refuse('申请已处理')
    // The site may refuse a match, but passing it would skip the community, which hasn't agreed to
    // anything yet.
    if (isPassed && checkType === 'match-join') refuse('该申请由社群管理员确认')
    const { name } = findCommunity(db, communityId)
    step(core, siteId, communityId, APPLIED, isPassed ? JOINED : REJECTED)
    settle(siteId, communityId, isPassed ? 1 : -1)
    // Matters for a refused match, whose question still waits with the community. For an ordinary
    // application there is nothing to delete.
    withdraw(core, siteId, communityId)
    // Empty for a match, where there is no applicant to tell.
    if (userId) {
      tell(userId, viewer, site, isPassed ? 'enroll-check-ok' : 'enroll-check-reject',
        `${isPassed ? '通过' : '未通过'}社群「${name}」加入站点「${site.name}」的申请`)
    }
  }
  api.on(siteApi.setJoinCheckOk, ({ userId, body }) => decide(userId, text(body.id), true))
  api.on(siteApi.setJoinCheckReject, ({ userId, body }) => decide(userId, text(body.id), false))

  core.onTime(() => {
    // An application made on day 0 lapses once day 14 is reached, as the comparisons include the
    // limit itself.
    const late = now() - PATIENCE
    // The relation is deleted rather than given an end state, so the pair looks as if it had never
    // met and can apply again. Matches have a source and stay, and so do invitations, which are at
    // 0.
    db.run(`delete from siteRelation where state = ${APPLIED} and source = '' and time <= ?`, late)
    // The application itself is kept as expired, so the site's owner still finds it in the list.
    db.run("update siteApplication set state = -2 where state = 0 and checkType = 'join' and createTime <= ?", late)
  })

  // Parting

  /** What the owner had set on a community and its content goes with it. Answers whether they were still together. */
  const part = (siteId: string, communityId: string, state: number) => {
    // Pairs that never met or have ended give false, and callers take that as nothing to do. A
    // pair still waiting is tied, so it gets past this line and is refused by the step below.
    if (!isTied(relationOf(core, siteId, communityId))) return false
    // Has to succeed before the marks are deleted, or a refused parting would cost the site its
    // settings.
    step(core, siteId, communityId, JOINED, state)
    db.run('delete from siteMark where siteId = ? and targetId = ?', siteId, communityId)
    // The kinds name both table and id column, as in partyId from party, so they must stay
    // constants of this code.
    for (const kind of ['dynamic', 'party', 'talk']) {
      db.run(`delete from siteMark where siteId = ? and targetId in (select ${kind}Id from ${kind} where communityId = ?)`, siteId, communityId)
    }
    return true
  }

  api.on(siteApi.setCancelInviteSite, ({ userId, body }) => {
    const [siteId, communityId] = [text(body.siteId), text(body.communityId)]
    ownedSite(core, siteId, userId)
    // Nothing to cancel for a pair that has ended or never met. If the pair has applied or joined,
    // the step from INVITED refuses instead.
    if (!isTied(relationOf(core, siteId, communityId))) return
    step(core, siteId, communityId, INVITED, CANCELLED)
    withdraw(core, siteId, communityId)
  })

  api.on(siteApi.setRemoveSite, ({ userId, body }) => {
    const [siteId, communityId] = [text(body.siteId), text(body.communityId)]
    const site = ownedSite(core, siteId, userId)
    const { name } = findCommunity(db, communityId)
    // The managers hear of a removal only when one took place, so a repeated request sends no
    // second message.
    if (!part(siteId, communityId, REMOVED)) return
    for (const manager of managersOf(core, communityId)) {
      tell(manager, userId, site, 'remove', `将社群「${name}」移出了站点「${site.name}」`)
    }
  })

  api.on(siteApi.setQuitStation, ({ userId, body }) => {
    const { community } = managed(core, text(body.communityId), userId)
    for (const siteId of sitesIn(body.siteIds)) {
      // Sites the community has no tie with are skipped, so one stale choice doesn't stop the
      // rest.
      if (!part(siteId, community.communityId, QUIT)) continue
      const site = findSite(core, siteId)
      tell(site.userId, userId, site, 'quit', `社群「${community.name}」退出了您的站点「${site.name}」`)
    }
  })

  // What a site's owner sees of communities

  const countsOf = (community: Community) => {
    const { partyNum, partyJoinNum, memberNum: people, postNum } = summary(db, community)
    return { partyNum, partyJoinNum, postNum, memberNum: people }
  }

  api.on(siteApi.getJoinCheckList, ({ userId, body }) => {
    const { siteId } = ownedSite(core, text(body.siteId), userId)
    // The comparison state <> 0 gives 0 for waiting rows and 1 for decided ones, so the waiting
    // come first, each group with the newest on top.
    const rows = db.all<Application & { id: string }>(`select siteApplication.* from siteApplication join community using (communityId)
      where siteId = ? and isDismissed = 0 order by state <> 0, createTime desc, recordId desc`, siteId)
    return paged(body, rows, ({ recordId, createTime, communityId, state, checkType }) => {
      const community = findCommunity(db, communityId)
      const { name, avatar } = community
      const checkTypeDesc = checkType === 'join' ? '申请加入站点' : '匹配加入站点'
      return { recordId, createTime, name, avatar, checkType, checkTypeDesc, state: String(state), ...countsOf(community) }
    })
  })

  // Prepares the keyword once and returns a filter for anything with a name, communities and sites
  // alike.
  const named = (asked: unknown) => {
    const holds = lookingFor(asked)
    return ({ name }: { name: string }) => holds(name)
  }

  // Conditions in SQL, looked up by the type asked for, so the request's own text doesn't enter
  // the statement. An unknown or empty type falls back to every state, and that is the one view
  // that includes applications still waiting.
  const kinds = table<string>({ 'invite': `= ${INVITED}`, 'join': `= ${JOINED}`, 'not-join': `< ${INVITED}` })

  api.on(siteApi.getManageJoinList, ({ userId, body }) => {
    const { siteId } = ownedSite(core, text(body.siteId), userId)
    const type = text(body.type)
    const rows = db.all<Community & Relation>(`select * from siteRelation join community using (communityId)
      where siteId = ? and isDismissed = 0 and state ${kinds[type] ?? 'is not null'}
      order by time desc, communityId`, siteId)
    return paged(body, rows.filter(named(body.keyword)), (row): SiteCommunityRelation => {
      const { communityId, name, avatar, feeState, describe, state, source } = row
      return {
        communityId, name, avatar, feeState, describe, state, source, ...countsOf(row),
        partyTopNum: insideCounts.topNum(core, communityId, userId),
      }
    })
  })

  // Checks that the site is the caller's, then adds to each community how it stands to that site;
  // the state is undefined where the two have no relation. The lists below differ just in the rows
  // they pass in.
  const candidates = ({ userId, body }: Context<{ siteId: string; keyword: string }>, rows: Pick<Community, 'communityId' | 'name' | 'avatar' | 'feeState'>[]) => {
    const { siteId } = ownedSite(core, text(body.siteId), userId)
    return paged(body, rows.filter(named(body.keyword)), ({ communityId, name, avatar, feeState }): CommunityCandidate =>
      ({ communityId, name, avatar, feeState, state: relationOf(core, siteId, communityId)?.state }))
  }
  api.on(siteApi.getMeList, (context) => candidates(context, ownCommunities(db, context.userId)))
  api.on(siteApi.getHotComunityList, (context) => candidates(context, listedCommunities(db)))
  api.on(siteApi.getLatelyComunityList, (context) => candidates(context, listedCommunities(db, '1', 'createTime desc')))
  api.on(siteApi.getLocalComunityList, (context) =>
    candidates(context, communitiesIn(db, text(context.body.regionId))))

  // What a community sees of sites

  const sites = ({ body }: Context<{ communityId: string; keyword: string }>, rows: Site[]) =>
    paged(body, rows.filter(named(body.keyword)), ({ siteId, name, avatar }) =>
      ({ siteId, name, avatar, state: relationOf(core, siteId, text(body.communityId))?.state }))

  api.on(siteJoinApi.getSearchList, (context) => {
    // Called for its check of the caller's rights; the result isn't used.
    managed(core, text(context.body.communityId), context.userId)
    return sites(context, db.all<Site>('select * from site order by siteId'))
  })
  // Limited to the caller's own sites, which are the ones they can invite from.
  api.on(siteApi.getInviteList, (context) =>
    sites(context, db.all<Site>('select * from site where userId = ? order by siteId', context.userId)))

  // Answers 1 when the viewer owns at least one site that the community hasn't joined, else 0. The
  // test for an empty userId keeps a viewer without an id from matching sites without an owner.
  api.on(siteApi.getIsStation, { open: true }, ({ userId, params }) => Number(!!db.one(`select 1 from site where userId = ? and userId <> ''
    and siteId not in (select siteId from siteCommunity where communityId = ?)`, userId, params.id)))

  api.on(communityApi.getSiteList, { open: true }, ({ userId, body }) => {
    const rows = db.all<Site>(`select site.* from siteCommunity join site using (siteId) where communityId = ? order by siteId`, text(body.communityId))
    return paged(body, rows, ({ siteId, name, avatar, userId: owner }) => ({
      siteId, name, avatar, userId: owner,
      siteType: Number(!!db.one('select 1 from siteFollow where siteId = ? and userId = ?', siteId, userId)),
    }))
  })


  /** As cards for visitors, by the tab they chose. */
  api.on(siteApi.getCommunityList, { open: true }, ({ userId, body }) => {
    // The type works twice: 'lately' sorts by time of joining instead of member count, and
    // 'recommend' keeps just the communities the site has marked. Any other value gives the full
    // list by members, without the hidden ones.
    const [siteId, type] = [text(body.siteId), text(body.type)]
    const hidden = marked(core, siteId, 'hidden', 'community')
    const recommended = marked(core, siteId, 'recommend', 'community')
    // The view has only the two ids, so siteRelation is joined again for the time. The left join
    // keeps a community that has no member with the owner's role, with ownerId null.
    const rows = db.all<Community & { ownerId: string }>(`select community.*, owner.userId ownerId
      from siteCommunity join siteRelation using (siteId, communityId) join community using (communityId)
      left join communityMember owner on owner.communityId = community.communityId and owner.role = 'quanzhu'
      where siteId = ? and show = 'enable' order by ${type === 'lately' ? 'time' : memberNum} desc, communityId`, siteId)
      .filter(({ communityId }) => !hidden.has(communityId) && (type !== 'recommend' || recommended.has(communityId)))
    // The userId stands after the spread so that the card carries the community's owner, whatever
    // communityRow put there.
    return paged(body, rows, (row) => ({ ...communityRow(core, userId, row), userId: row.ownerId }))
  })
}
