/*
 * Marks some of the demo content in each community, choosing by likes or by id, and adds one link
 * to the first. It reads rows from the database and doesn't create posts, parties or talks, so
 * those have to be seeded before it runs.
 */
import { iconUrl } from '../art'
import type { Core } from '../core'
import { flipMark, type Mark, type Marked } from './marks'
import { communities } from './seed'

/** What the demo's managers have announced, recommended, pinned and hidden. */
export const seedCuration = (core: Core) => {
  const { db, id, now } = core
  communities.forEach(({ communityId, name, ownerId }, index) => {
    const inside = (type: 'dynamic' | 'party' | 'talk', order = `${type}Id`) =>
      db.all<{ id: string }>(`select ${type}Id id from ${type} where communityId = ? order by ${order}`, communityId)
        .map((row) => row.id)
    // Skips ids that are undefined, so a community with few posts or no party needs no checks
    // below.
    const mark = (kind: Mark, type: Marked, ...ids: (string | undefined)[]) => {
      for (const found of ids) if (found) flipMark(core, communityId, kind, type, found)
    }
    // Most liked first, with equal counts settled by id; the last post is thus the least liked.
    const likes = '(select count(*) from dynamicLike where targetId = dynamicId) desc, dynamicId'
    const [posts, parties, wishes] = [inside('dynamic', likes), inside('party'), inside('talk')]
    mark('recommend', 'dynamic', ...posts.slice(0, 2))
    mark('recommend', 'party', parties[0])
    mark('notice', 'dynamic', posts.at(-1))
    // With four posts or more, the third is neither one of the two recommended nor the last, which
    // is announced.
    if (posts.length > 3) mark('hidden', 'dynamic', posts[2])
    // Only the first community goes on to the link and the fuller set of pins.
    if (index) {
      mark('top', 'dynamic', posts[0])
      mark('top', 'talk', wishes[0])
      mark('top', 'party', parties[0])
      return
    }
    const linkId = id()
    db.insert('communityLink', {
      linkId, communityId, userId: ownerId, createTime: now() - 86_400_000 * 3, title: '出发前请看一眼天气',
      describe: `${name}的老规矩:降雨概率超过一半就改喝茶。出门前打开它看看,再决定带不带雨衣。`,
      icon: iconUrl('地图'), link: 'https://weather.example.com/', linkTitle: '山区天气预报',
    })
    mark('top', 'link', linkId)
    mark('top', 'community', communities[8]?.communityId)
    mark('top', 'dynamic', posts[0])
    mark('top', 'party', ...parties.slice(0, 2).reverse())
  })
}
