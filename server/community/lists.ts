import { communityApi } from '@/api/communityApi'
import { indexApi } from '@/api/indexApi'
import type { Context, Family } from '../core'
import { refuse } from '../refusal'
import { isFollowing } from '../user/user'
import { paged, text } from '../values'
import type { Community } from './community'
import { communityRow } from './info'

const memberNum = '(select count(*) from communityMember where communityMember.communityId = community.communityId)'

/** Communities to discover, and those of a person. */
export const communityLists: Family = (core) => {
  const { api, db } = core

  const page = ({ body, userId }: Context, rows: Community[]) =>
    paged(body, rows, (community) => communityRow(core, userId, community))

  api.on(communityApi.getCommunityList, { open: true }, (context) => {
    const type = text(context.body.type)
    const inCity = type === 'city' ? 'and regionId = ?' : ''
    const order = type === 'lately' ? 'communityId desc' : `${memberNum} desc, communityId`
    const values = inCity ? [text(context.body.regionId) || 'nowhere'] : []
    return page(context, db.all<Community>(`select * from community where isDismissed = 0 and show = 'enable' ${inCity} order by ${order}`, ...values))
  })

  api.on(indexApi.getSearchCommunityList, { open: true }, (context) => {
    const [keyword, siteId] = [text(context.body.keyword).trim().toLowerCase(), text(context.body.siteId)]
    const inSite = "where isDismissed = 0 and show = 'enable' and (? = '' or communityId in (select communityId from siteCommunity where siteId = ?))"
    const rows = db.all<Community>(`select * from community ${inSite} order by ${memberNum} desc, communityId`, siteId, siteId)
    return page(context, rows.filter(({ name, describe }) => `${name} ${describe}`.toLowerCase().includes(keyword)))
  })

  api.on(communityApi.getHomeList, { open: true }, (context) => {
    const { userId: viewer } = context
    const owner = text(context.body.userId) || viewer
    // A membership is shown to everybody, to whoever follows the member, or to nobody else.
    const seen = ['public', ...(isFollowing(db, viewer, owner) ? ['fans-can'] : [])]
    const rows = db.all<Community & { shown: string }>(`select community.*, member.privacy shown
      from community join communityMember member using (communityId)
      where member.userId = ? and isDismissed = 0 order by member.role <> 'quanzhu', communityId`, owner)
    return page(context, rows.filter(({ shown }) => owner === viewer || seen.includes(shown)))
  })

  api.on(communityApi.setCommunityUser, ({ userId, body }) => {
    const privacy = (['public', 'private', 'fans-can'] as const).find((known) => known === body.privacy) ?? refuse('请选择可见范围')
    db.run('update communityMember set privacy = ? where communityId = ? and userId = ?', privacy, text(body.communityId), userId)
  })
}
