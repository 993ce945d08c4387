import dayjs from 'dayjs'
import { siteApi } from '@/api/siteApi'
import { siteJoinApi } from '@/api/siteJoinApi'
import { longest } from '@contracts/lengths'
import type { CurationState, HiddenTime } from '@contracts/site'
import type { Community } from '../community/community'
import { wishRow } from '../inside/content'
import { readMarked } from '../inside/marked'
import { itemOf, kinds } from '../inside/pins'
import { summary } from '../community/summary'
import type { Context, Family } from '../core'
import { dynamicRow, type Dynamic } from '../dynamic/dynamic'
import type { Party } from '../party/party'
import { partyRows } from '../party/feed'
import { missing, refuse } from '../refusal'
import type { Talk } from '../talk/talk'
import { list, needed, paged, record, text, whole } from '../values'
import { flipSiteMark, marked, siteMarks, siteMarkSchema, type SiteKind, type SiteMark } from '../marks/site'
import { ownedSite } from './site'

const hiddenTimes: HiddenTime[] = ['one-week', 'one-month', 'forever']

/** What the owner of a site puts in front, recommends, hides and announces. */
export const siteCuration: Family = (core) => {
  const { api, db, now } = core
  db.schema(`${siteMarkSchema};
    create table if not exists siteNotice (id text primary key, siteId text, content text, displayState integer, createTime integer);
    create index if not exists siteNoticeOf on siteNotice (siteId);`)

  /** Refused where it doesn't stand in this site. */
  const stands = (siteId: string, kind: SiteKind, targetId: string) => {
    const found = db.one(`select 1 from ${kind} where ${kind}Id = ? and communityId in
      (select communityId from siteCommunity where siteId = ?)`, targetId, siteId)
    if (!found) refuse('站点内没有该内容')
  }

  const state = (kind: SiteKind) => ({ userId, body }: Context<{ siteId: string; targetId: string }>): CurationState => {
    const [siteId, targetId] = [text(body.siteId), text(body.targetId)]
    ownedSite(core, siteId, userId)
    const has = (mark: SiteMark) => Number(marked(core, siteId, mark, kind).has(targetId))
    return { top: has('top'), recommend: has('recommend'), hidden: has('hidden') }
  }
  api.on(siteApi.getDynamicState, state('dynamic'))
  api.on(siteApi.setPartyState, state('party'))
  api.on(siteApi.setCommunityState, state('community'))
  api.on(siteJoinApi.getTalkSite, state('talk'))

  const flip = (mark: SiteMark, kind: SiteKind) =>
    ({ userId, body }: Context<{ siteId: string } & { [id in `${SiteKind}Id`]?: string }>) => {
      const [siteId, targetId] = [text(body.siteId), text(body[`${kind}Id`])]
      ownedSite(core, siteId, userId)
      stands(siteId, kind, targetId)
      return flipSiteMark(core, siteId, mark, kind, targetId)
    }
  api.on(siteApi.setDynamicRecommend, flip('recommend', 'dynamic'))
  api.on(siteApi.setPartyRecommend, flip('recommend', 'party'))
  api.on(siteApi.setCommunityRecommend, flip('recommend', 'community'))
  api.on(siteApi.setDynamicHidden, flip('hidden', 'dynamic'))
  api.on(siteApi.setPartyHidden, flip('hidden', 'party'))
  api.on(siteApi.setCommunityHidden, flip('hidden', 'community'))
  api.on(siteApi.setPartyWishHidden, flip('hidden', 'talk'))

  const hideUntil = (kind: SiteKind) =>
    ({ userId, body }: Context<{ siteId: string; timeType: string } & { [id in `${SiteKind}Id`]?: string }>) => {
      const [siteId, targetId] = [text(body.siteId), text(body[`${kind}Id`])]
      ownedSite(core, siteId, userId)
      const timeType = hiddenTimes.find((known) => known === body.timeType) ?? refuse('请选择遮蔽时间')
      const end = { 'one-week': dayjs(now()).add(1, 'week'), 'one-month': dayjs(now()).add(1, 'month'), 'forever': undefined }[timeType]
      const changed = db.run(`update siteMark set timeType = ?, expireTime = ?
        where siteId = ? and mark = 'hidden' and targetType = ? and targetId = ?`, timeType, end?.valueOf() ?? 0, siteId, kind, targetId)
      if (!changed) refuse('该内容未被遮蔽')
    }
  api.on(siteApi.setTimeDynamic, hideUntil('dynamic'))
  api.on(siteApi.setTimeParty, hideUntil('party'))
  api.on(siteApi.setTimeCommunity, hideUntil('community'))
  api.on(siteApi.setTimeWish, hideUntil('talk'))

  /** The hidden ones of a kind with how long they stay so, the last hidden first. */
  const hidden = <Row, Shown>(context: Context<{ siteId: string }>, kind: SiteKind, show: (row: Row) => Shown) => {
    const siteId = text(context.body.siteId)
    ownedSite(core, siteId, context.userId)
    const rows = siteMarks(core, siteId, 'hidden').filter(({ targetType }) => targetType === kind).flatMap((mark) => {
      const row = (kind === 'community'
        ? db.one('select * from community where communityId = ?', mark.targetId)
        : readMarked(db, context.userId, kind, mark.targetId)) as Row | undefined
      return row ? [{ row, mark }] : []
    })
    return paged(context.body, rows, ({ row, mark: { timeType, expireTime } }) => ({ ...show(row), timeType, expireTime: expireTime || '' }))
  }
  api.on(siteApi.getHiddenDynamic, (context) => hidden(context, 'dynamic', (row: Dynamic) => dynamicRow(core, context, row)))
  api.on(siteApi.getHiddenParty, (context) => {
    const { entryOf, row } = partyRows(core)
    return hidden(context, 'party', (party: Party) => row(entryOf(party)))
  })
  api.on(siteApi.getHiddenWish, (context) => hidden(context, 'talk', (talk: Talk) => wishRow(core, talk)))
  api.on(siteApi.getHiddenCommunity, (context) => hidden(context, 'community', (community: Community) => summary(db, community)))

  // Pins

  api.on(siteApi.getManageTopList, ({ userId, params }) => {
    const { siteId } = ownedSite(core, params.id, userId)
    return siteMarks(core, siteId, 'top').flatMap((mark) => itemOf(core, userId, mark) ?? [])
  })

  api.on(siteApi.setManageTop, ({ userId, body }) => {
    const [siteId, targetId, type] = [text(body.siteId), text(body.targetId), text(body.targetType)]
    ownedSite(core, siteId, userId)
    const kind = Object.hasOwn(kinds, type) ? kinds[type as keyof typeof kinds] : refuse('无法置顶该内容')
    if (kind === 'link') return refuse('无法置顶该内容')
    stands(siteId, kind, targetId)
    return flipSiteMark(core, siteId, 'top', kind, targetId)
  })

  api.on(siteApi.setManageTopWeight, ({ userId, body }) => {
    const { siteId } = ownedSite(core, text(body.siteId), userId)
    const places = new Map(list(body.recordList).map(record).map(({ targetId, weight }) => [text(targetId), whole(weight)]))
    const marks = siteMarks(core, siteId, 'top')
    // What isn't named follows as it stood.
    const order = [...marks.filter(({ targetId }) => places.has(targetId)).sort((one, other) => places.get(one.targetId)! - places.get(other.targetId)!),
      ...marks.filter(({ targetId }) => !places.has(targetId))]
    order.forEach(({ targetType, targetId }, weight) =>
      db.run("update siteMark set weight = ? where siteId = ? and mark = 'top' and targetType = ? and targetId = ?", weight, siteId, targetType, targetId))
  })

  // Notices

  interface Notice { id: string; siteId: string; content: string; displayState: number }
  const ownNotice = (userId: string, id: string) => {
    const notice = db.one<Notice>('select * from siteNotice where id = ?', id) ?? missing('公告')
    ownedSite(core, notice.siteId, userId)
    return notice
  }
  const shown = ({ id, content, displayState }: Notice) => ({ id, content, displayState })

  api.on(siteApi.getManageNoticeList, ({ userId, body }) => {
    const { siteId } = ownedSite(core, text(body.siteId), userId)
    return paged(body, db.all<Notice>('select * from siteNotice where siteId = ? order by id desc', siteId), shown)
  })
  api.on(siteApi.getNoticeDetail, { open: true }, ({ userId, params }) => {
    const notice = db.one<Notice>('select * from siteNotice where id = ?', params.id) ?? missing('公告')
    return shown(notice.displayState ? notice : ownNotice(userId, notice.id))
  })
  api.on(siteApi.setNoticeAdd, { stands: (id) => db.one('select 1 from siteNotice where id = ?', id) }, ({ userId, body, newId }) => {
    const { siteId } = ownedSite(core, text(body.siteId), userId)
    db.insert('siteNotice', { id: newId(), siteId, content: needed(body.content, '请输入公告内容', longest.note), displayState: 1, createTime: now() })
  })
  api.on(siteApi.setNoticeUpdate, ({ userId, body }) => {
    const { id } = ownNotice(userId, text(body.id))
    db.run('update siteNotice set content = ? where id = ?', needed(body.content, '请输入公告内容', longest.note), id)
  })
  api.on(siteApi.setNoticeDelete, ({ userId, body }) => {
    const id = text(body.id)
    if (db.one('select 1 from siteNotice where id = ?', id)) db.run('delete from siteNotice where id = ?', ownNotice(userId, id).id)
  })
  api.on(siteApi.setNoticeHidden, ({ userId, body }) => {
    const { id, displayState } = ownNotice(userId, text(body.id))
    db.run('update siteNotice set displayState = ? where id = ?', 1 - displayState, id)
    return 1 - displayState
  })

  core.seed(() => {
    const notices = ['欢迎来到这里!先看看置顶的活动', '下个月的联合活动开始报名了,每个社群两个名额', '请大家爱护共用的场地']
    for (const { siteId } of db.all<{ siteId: string }>('select siteId from site order by siteId')) {
      notices.forEach((content, index) => db.insert('siteNotice', {
        id: core.id(), siteId, content, displayState: Number(index < 2), createTime: now() - (3 - index) * 86_400_000,
      }))
      const inside = 'communityId in (select communityId from siteCommunity where siteId = ?)'
      const pick = (kind: SiteKind, where: string) =>
        db.all<{ id: string }>(`select ${kind}Id id from ${kind} where ${inside} and ${where} order by ${kind}Id`, siteId).map(({ id }) => id)
      const [parties, posts, talks] = [pick('party', "privacy = 'public'"), pick('dynamic', "type <> 'forward'"), pick('talk', "privacy = 'public'")]
      const set = (mark: SiteMark, kind: SiteKind, id?: string) => id && flipSiteMark(core, siteId, mark, kind, id)
      for (const id of pick('community', '1').slice(0, 2)) set('recommend', 'community', id)
      set('top', 'party', parties[0])
      set('top', 'dynamic', posts[0])
      set('top', 'talk', talks[0])
      for (const id of parties.slice(0, 3)) set('recommend', 'party', id)
      for (const id of posts.slice(0, 4)) set('recommend', 'dynamic', id)
      const inSite = db.all<{ id: string }>('select communityId id from siteCommunity where siteId = ? order by communityId', siteId)
      set('hidden', 'party', parties[3])
      const hiddenPosts = posts.slice(2).slice(-2)
      for (const id of hiddenPosts) set('hidden', 'dynamic', id)
      set('hidden', 'talk', talks[2])
      set('hidden', 'community', inSite[2]?.id)
      db.run("update siteMark set timeType = 'one-week', expireTime = ? where siteId = ? and mark = 'hidden' and targetId = ?",
        now() + 5 * 86_400_000, siteId, hiddenPosts[0] ?? '')
    }
  })
}
