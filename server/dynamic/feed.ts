import { discoverApi } from '@/api/discoverApi'
import { dynamicApi } from '@/api/dynamicApi'
import { indexApi } from '@/api/indexApi'
import { userApi } from '@/api/userApi'
import type { Context, Core, Family } from '../core'
import { paged, text } from '../values'
import { dynamicInfo, isVisible, seeDynamic, type Dynamic } from './dynamic'

/** Newest first after each of them. */
const orders: Record<string, string> = {
  comment: '(select max(createTime) from comment where comment.dynamicId = dynamic.dynamicId) desc,',
  recommend: '(select count(*) from dynamicLike where targetId = dynamicId) desc,',
}

interface Wanted {
  where?: string
  values?: (string | number)[]
  order?: string
}

/** One page of those posts that the viewer may see. */
export const listDynamics = (core: Core, context: Context, { where = '1', values = [], order = '' }: Wanted) => {
  const { db } = core
  const found = db.all<Dynamic>(
    `select * from dynamic where ${where} order by ${orders[order] ?? ''} createTime desc, dynamicId desc`, ...values)
  return paged(context.body, found.filter((dynamic) => isVisible(db, context.userId, dynamic)),
    (dynamic) => dynamicInfo(core, context, dynamic))
}

export const feed: Family = (core) => {
  const { api, db } = core

  api.on(dynamicApi.getDynamic, { open: true }, (context) => {
    const dynamic = seeDynamic(db, context.userId, context.params.id)
    return dynamic ? dynamicInfo(core, context, dynamic) : null
  })

  // One address for the feeds and for search: `type` or `keywords`, in all or inside a community.
  api.on(indexApi.getDynamicList, { open: true }, (context) => {
    const body = context.body as Record<string, unknown>
    const [type, words, communityId] = [text(body.type), text(body.keywords).trim(), text(body.communityId)]
    const wanted: [string, ...(string | number)[]][] = []
    if (communityId) wanted.push(['communityId = ?', communityId])
    if (words) wanted.push(['(instr(lower(content), lower(?)) or instr(lower(title), lower(?)))', words, words])
    if (type === 'article') wanted.push(["categoryName = 'article'"])
    if (type === 'follow') {
      wanted.push(['(userId = ? or userId in (select targetId from follow where userId = ?))', context.userId, context.userId])
    }
    return listDynamics(core, context, {
      where: wanted.map(([sql]) => sql).join(' and ') || undefined,
      values: wanted.flatMap(([, ...values]) => values),
      order: type,
    })
  })

  api.on(discoverApi.getarticList, { open: true }, (context) =>
    listDynamics(core, context, { where: "categoryName = 'article'", order: text(context.body.type) }))

  api.on(userApi.getUserDynamic, { open: true }, (context) =>
    listDynamics(core, context, { where: 'userId = ?', values: [text(context.body.userId) || context.userId] }))
}
