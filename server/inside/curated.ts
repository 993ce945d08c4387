/*
 * Fills the demo's communities with members' posts and with the marks their managers would have
 * set. The posts go in first, because the marks are then placed on whatever the database holds for
 * a community. The first community gets the full set, with a link and some hidden content; the
 * others get recommendations, notices and up to three pins. Marks are set by flipping, so the
 * order of the calls decides the order shown, and naming the same thing twice for one mark would
 * take it off again.
 */
import { iconUrl } from '../art'
import type { Core } from '../core'
import type { DemoPost } from '../dynamic/seed/posts'
import { seedDynamic } from '../dynamic/seed/seed'
import { flipMark, type Mark, type Marked } from '../marks/community'
import { communities } from '../community/seed'

/** What only the members read. */
const inside: DemoPost[] = [
  { by: 2, ago: 5, text: '周六的集合点改到二号门,一号门在修路。别走错,走错的人负责背西瓜。', likes: 9, comments: [[16, '西瓜多重'], [30, '我故意走错']] },
  { by: 3, ago: 20, text: '上周队伍的合影,最后一排请自行认领表情。', pictures: ['hiking', 'landscape', 'hiking', 'camping'], likes: 14, comments: [[11, '我闭眼了'], [13, '你哪次没闭']] },
  { by: 24, ago: 31, text: '有人多一双44码的登山鞋吗?我的鞋底今天离开了我。', likes: 6, comments: [[2, '有,周六给你带去', [24, '救命恩人']]] },
  {
    by: 2, ago: 52, likes: 17, pictures: ['hiking'],
    article: {
      title: '第一次跟队,背包里放什么',
      text: `
        装备不用贵,要紧的是背得动、拿得出、用得上。
        # 必带
        - 一升半水和一点咸的东西
        - 雨衣,不是雨伞
        - 充满电的手机和一只头灯
        !hiking
        其他的,队里都有。走不动的时候举手,我们停下来喝茶。`,
    },
  },
  { by: 16, ago: 76, text: '有偿代爬,童叟无欺。', likes: 1 },
].map((post) => ({ ...post, community: communities[0]!.name, isInside: true }) as DemoPost)

/** What the demo's managers have announced, recommended, pinned and hidden. */
export const seedCuration = (core: Core) => {
  const { db, id, now } = core
  for (const post of inside) seedDynamic(core, post)
  communities.forEach(({ communityId, name, ownerId }, index) => {
    // In this callback the name stands for a query and covers the array of posts seeded above. Its
    // arguments are pasted into the SQL, so they must remain fixed texts like those below.
    const inside = (type: 'dynamic' | 'party' | 'talk', order = `${type}Id`, where = 'true') =>
      db.all<{ id: string }>(`select ${type}Id id from ${type} where communityId = ? and ${where} order by ${order}`, communityId)
        .map((row) => row.id)
    // Skips undefined, so a community with too few posts, parties or wishes simply gets fewer
    // marks.
    const mark = (kind: Mark, type: Marked, ...ids: (string | undefined)[]) => {
      for (const found of ids) if (found) flipMark(core, communityId, kind, type, found)
    }
    // Most liked first, with the id to settle ties, so that the same data gives the same choice.
    const likes = '(select count(*) from dynamicLike where targetId = dynamicId) desc, dynamicId'
    const [posts, parties, wishes] = [inside('dynamic', likes), inside('party'), inside('talk')]
    mark('recommend', 'dynamic', ...posts.slice(0, 2))
    mark('recommend', 'party', parties[0])
    // A person who is recommended makes no notice: its line would be empty.
    const notices = inside('dynamic', likes, "targetType <> 'user'")
    // The most liked is marked last because the last marked comes first in the list.
    mark('notice', 'dynamic', ...notices.slice(1, 3), notices[0])
    if (index) {
      mark('top', 'dynamic', inside('dynamic', likes, "resourceList <> '[]'")[0])
      mark('top', 'talk', wishes[0])
      mark('top', 'party', parties[0])
      return
    }
    const linkId = id()
    // The row has to exist when the pin is read, since a pin holds no more than the id.
    db.insert('communityLink', {
      linkId, communityId, userId: ownerId, createTime: now() - 86_400_000 * 3, title: '出发前请看一眼天气',
      describe: `${name}的老规矩:降雨概率超过一半就改喝茶。出门前打开它看看,再决定带不带雨衣。`,
      icon: iconUrl('地图'), link: 'https://weather.example.com/', linkTitle: '山区天气预报',
    })
    mark('top', 'link', linkId)
    mark('top', 'community', communities[8]?.communityId)
    mark('top', 'talk', wishes[0])
    // These must be two different posts: the second flip on the same one would unpin it.
    mark('top', 'dynamic', posts[0], db.one<{ id: string }>("select dynamicId id from dynamic where communityId = ? and categoryName = 'article'", communityId)?.id)
    // Reversed so that `parties[0]` is marked last and stands on top. With the calls before it,
    // the pins read from the top: two parties, article, post, wish, community, link.
    mark('top', 'party', ...parties.slice(0, 2).reverse())
    // Somebody tries to make money of it.
    mark('hidden', 'dynamic', posts.at(-1))
    // The third, as the first two are pinned.
    mark('hidden', 'party', parties[2])
    mark('hidden', 'talk', wishes[2])
  })
}
