import { discoverApi } from '@/api/discoverApi'
import { dynamicApi } from '@/api/dynamicApi'
import { indexApi } from '@/api/indexApi'
import { userApi } from '@/api/userApi'
import type { PeopleFilter } from '@/api/filters'
import type { ForwardType } from '@contracts/dynamic'
import { withMark } from '../marks/community'
import { maySeeInside } from '../community/rights'
import type { Context, Core, Family, Given } from '../core'
import type { Condition } from '../database'
import { sitePosts } from '../marks/site'
import { everybody, fits } from '../user/found'
import { paged, text } from '../values'
import { dynamicInfo, dynamicRow, isVisible, seeDynamic, type Dynamic } from './dynamic'
import { finders } from './target'

/** Newest first after each of them. */
const orders = new Map([
  ['comment', '(select max(createTime) from comment where comment.dynamicId = dynamic.dynamicId) desc,'],
  ['recommend', '(select count(*) from dynamicLike where targetId = dynamicId) desc,'],
])

const followed = '(userId = ? or userId in (select targetId from follow where userId = ?))'
const named = '(instr(lower(content), lower(?)) or instr(lower(title), lower(?)))'

/** Whether a post holds nothing for the viewer: without a word of its author's it shows a party or a room that isn't for them. */
const emptyFor = (core: Core, viewer: string) => {
  const closed = core.db.all<{ dynamicId: string; targetType: ForwardType; targetId: string }>(`
    select dynamicId, targetType, targetId from dynamic where content = '' and targetId <> '' and coalesce(
      (select privacy from party where partyId = targetId),
      (select privacy from partySession join party using (partyId) where sessionId = targetId),
      (select privacy from talk where talkId = targetId)) <> 'public'`)
  const targets = new Map(closed.map((post) => [post.dynamicId, post]))
  return ({ dynamicId, userId }: Pick<Dynamic, 'dynamicId' | 'userId'>) => {
    const target = userId !== viewer && targets.get(dynamicId)
    return !!target && !finders[target.targetType](core, viewer, target.targetId)
  }
}

interface Wanted {
  /** All of them hold. */
  where?: Condition[]
  order?: string
  /** Whose posts; without it, everybody's. */
  by?: Set<string>
}

/** One page of those posts that the viewer may see, and in which there is something for them. */
export const listDynamics = (core: Core, context: Context, { where = [], order = '', by }: Wanted) => {
  const { db } = core
  const conditions = where.map(([sql]) => `and ${sql}`).join(' ')
  const found = db.all<Pick<Dynamic, 'dynamicId' | 'userId' | 'communityId' | 'privacy' | 'publicShowState'>>(
    `select dynamicId, userId, communityId, privacy, publicShowState from dynamic where true ${conditions} order by ${orders.get(order) ?? ''} createTime desc, dynamicId desc`,
    ...where.flatMap(([, ...values]) => values))
  const isEmpty = emptyFor(core, context.userId)
  const shown = found.filter((dynamic) =>
    (!by || by.has(dynamic.userId)) && isVisible(db, context.userId, dynamic) && !isEmpty(dynamic))
  return paged(context.body, shown, ({ dynamicId }) =>
    dynamicRow(core, context, db.one<Dynamic>('select * from dynamic where dynamicId = ?', dynamicId)!))
}

const isArticle: [string] = ["categoryName = 'article'"]

export const feed: Family = (core) => {
  const { api, db, now } = core

  api.on(dynamicApi.getDynamic, { open: true }, (context) => {
    const dynamic = seeDynamic(db, context.userId, context.params.id)
    return dynamic ? dynamicInfo(core, context, dynamic) : null
  })

  // One address for the feeds and for search: by `type` or `keywords`, everywhere or inside a community or site.
  api.on(indexApi.getDynamicList, { open: true }, (context) => {
    const { userId } = context
    const body: Given<PeopleFilter & { keywords: string; communityId: string; siteId: string }> = context.body
    const [type, words, communityId, siteId] =
      [body.type, body.keywords, body.communityId, body.siteId].map((value) => text(value).trim())
    // Inside a community only what it shows, to whom it shows it.
    if (communityId && !maySeeInside(core, communityId, userId)) return paged(body, [])
    const isFiltered = [body.sex, body.regionId, body.ageMin, body.ageMax].some((value) => text(value))
    return listDynamics(core, context, {
      where: [
        ...(type === 'article' ? [isArticle] : []),
        ...(type === 'follow' ? [[followed, userId, userId] as [string, string, string]] : []),
        ...(words ? [[named, words, words] as [string, string, string]] : []),
        ...(communityId ? [['communityId = ?', communityId], [`not ${withMark('hidden', 'dynamicId')}`]] as Condition[] : []),
        ...(siteId ? sitePosts(core, siteId) : []),
      ],
      order: type,
      by: isFiltered ? new Set(everybody(db).filter(fits(body, now())).map((author) => author.userId)) : undefined,
    })
  })

  api.on(discoverApi.getarticList, { open: true }, (context) =>
    listDynamics(core, context, { where: [isArticle], order: text(context.body.type) }))

  api.on(userApi.getUserDynamic, { open: true }, (context) =>
    listDynamics(core, context, { where: [['userId = ?', text(context.body.userId) || context.userId]] }))
}
