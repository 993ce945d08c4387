import type { Community } from '../community/community'
import { communities } from '../community/seed'
import type { Family } from '../core'
import { apply, invite, match } from './relations'
import type { Site } from './site'

/**
 * site, community, what one did to the other: a number is how it ended, with `match` where the platform began it.
 * The first site has something of everything.
 */
const lines = `
周末去山里|一页书房|apply
周末去山里|不插电音乐会|apply
周末去山里|泥巴与釉|match
周末去山里|放映室|invite
周末去山里|手冲研究所|-1
周末去山里|飞盘有时|-2
周末去山里|周末去看展|-3
周末去山里|周五桌游夜|-4
动起来|城市徒步俱乐部|invite
沿海而居|城市徒步俱乐部|match
手作生活|城市徒步俱乐部|apply
今夜有星|一页书房|apply
一杯咖啡的时间|泥巴与釉|invite
`

export const seedRelations: Family = (core) => {
  const { db, now, seed } = core
  seed(() => {
    for (const line of lines.trim().split('\n')) {
      const [siteName, communityName, deed] = line.split('|') as [string, string, string]
      const site = db.one<Site>('select * from site where name = ?', siteName)!
      const { communityId, ownerId } = communities.find(({ name }) => name === communityName)!
      if (deed === 'invite') invite(core, site, communityId)
      else if (deed === 'match') match(core, site, communityId)
      else if (deed === 'apply') apply(core, site, db.one<Community>('select * from community where communityId = ?', communityId)!, ownerId)
      else db.insert('siteRelation', { siteId: site.siteId, communityId, state: Number(deed), source: '', time: now() - 5 * 86_400_000 })
    }
  })
}
