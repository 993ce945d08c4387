/*
 * Fills the database with the demo posts and gives people their first favourites. seedDynamics
 * hands each entry to seedDynamic, which resolves its names, writes the post and then adds likes
 * and comments through the functions that live requests use. Parties, talks, communities, sites,
 * cards and group purchases must already be there, since forwards look them up and favourites are
 * picked from them. Forwarded posts are found by list position instead, so they need not have been
 * written yet.
 */
import type { Resource } from '@contracts/common'
import type { ForwardType } from '@contracts/dynamic'
import { cover, iconUrl } from '../../art'
import { communities } from '../../community/seed'
import type { Core } from '../../core'
import { addressOf, places } from '../../map/places'
import { asHtml, filmUrl } from '../../party/seed/seed'
import { toggleMark } from '../../user/collected'
import { people } from '../../user/people'
import { addDynamic } from '../dynamic'
import { addComment, addReply, toggleLike } from '../thread'
import { posts, type DemoPost } from './posts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const person = (number: number) => people[number - 1].userId
/**
 * BigInt, because these ids are beyond what a number holds exactly. The index counts double: index
 * 0 ends in 001, index 3 in 007.
 */
const idOf = (index: number) => String(5_000_000_000_000_000_001n + BigInt(index * 2))

/** What a forward's few words name. */
const targetOf = ({ db }: Core, type: ForwardType, what: string) => {
  // Takes the first row that matches. The table below holds functions, so just the query of the
  // asked type runs.
  const find = (sql: string) => db.one<{ id: string }>(sql, what)?.id
  const id = {
    'dynamic': () => idOf(posts.findIndex(({ text }) => text?.startsWith(what))),
    'article': () => idOf(posts.findIndex(({ article }) => article?.title.startsWith(what))),
    'user': () => person(Number(what)),
    'party': () => find("select partyId id from party where subject like ? || '%'"),
    'party-session': () => find("select sessionId id from partySession join party using (partyId) where subject like ? || '%'"),
    'zorvi-card': () => find('select cardId id from zorviCard where price = ? and remainQuantity > 0'),
    'community': () => find("select communityId id from community where name like ? || '%'"),
    'pintuan': () => find("select groupId id from groupBuy join party using (partyId) where state = 0 and subject like ? || '%'"),
    'talk': () => find("select talkId id from talk where subject like ? || '%'"),
    'site': () => find("select siteId id from site where name like ? || '%'"),
  }[type]()
  // An empty lookup stops the seeding, so a renamed party or talk is noticed at once.
  if (!id) throw new Error(`no ${type} begins with ${what}`)
  return id
}

/** One post with its likes and comments, as it came to be some hours ago; other families add theirs the same way. */
export const seedDynamic = (core: Core, post: DemoPost, dynamicId = core.id()) => {
  const { article, forward, link, likes = 0, comments = [] } = post
  // The same id gives the same pictures and likers each time: the first post's id leaves 9862, the
  // second's 9864.
  const number = Number(BigInt(dynamicId) % 9973n)
  const [width, height] = post.size ?? [1200, 900]
  const resourceList: Resource[] = post.isFilm
    ? [cover('camping', 8, 1280, 720), { type: 'video', url: filmUrl, name: 'camp.webm', scaling: '1:1' }]
    : (post.pictures ?? []).map((theme, index) => cover(theme, number + index * 17, width, height))
  const spot = places.find(({ name }) => name === post.place)
  // An age of 0.4 hours puts the post 1,440,000 milliseconds before now.
  const createTime = core.now() - post.ago * HOUR

  addDynamic(core, {
    dynamicId,
    userId: person(post.by),
    communityId: communities.find(({ name }) => name === post.community)?.communityId ?? '',
    categoryName: article ? 'article' : 'dynamic',
    type: forward ? 'forward' : link ? 'link' : post.isFilm ? 'video' : resourceList.length && !article ? 'image' : 'text',
    title: article?.title ?? '',
    ...(article
      ? { contentHtml: asHtml(article.text, (theme) => cover(theme, number + 5)) }
      : { content: post.text ?? '' }),
    resourceList,
    targetType: forward?.[0] ?? '',
    targetId: forward ? targetOf(core, ...forward) : '',
    targetExtra: link ? JSON.stringify({ linkTitle: link[0], icon: iconUrl(link[1]), link: link[2] }) : '',
    privacy: post.privacy ?? 'all',
    publicShowState: Number(!post.isInside),
    ...(spot && { address: addressOf(spot), latitude: spot.latitude, longitude: spot.longitude }),
    createTime,
  })

  const likers = people.map(({ userId }) => userId).filter((userId) => userId !== person(post.by))
  for (let place = 0; place < Math.min(likes, likers.length); place++) {
    // Steps of 7 reach different people as long as the number of likers isn't a multiple of 7:
    // with 31, all are visited before one returns. A repeat would matter, because a second toggle
    // takes the like back.
    toggleLike(core, likers[(number + place * 7) % likers.length], dynamicId)
  }

  // Everything was said between then and now.
  const said = comments.flatMap((remark) => remark).length
  // Flattening counts a comment as two, its person and its text, and a reply as one. The first
  // post has 4 remarks but said is 6, so its 24 minutes are cut into 8 steps of 3, and the last
  // remark falls 12 minutes after the post. The divisor always exceeds the steps taken, so nothing
  // is said in the future.
  let step = 0
  const next = () => Math.round(createTime + (post.ago * HOUR * ++step) / (said + 2))
  for (const [by, content, ...replies] of comments) {
    const commentId = addComment(core, { dynamicId, userId: person(by), content, createTime: next() })
    replies.forEach(([replier, words], place) => {
      // The first answers the comment, each further one the reply before it.
      const targetUserId = place ? person(replies[place - 1][0]) : ''
      addReply(core, commentId, { userId: person(replier), targetUserId, content: words, createTime: next() })
    })
  }
  return dynamicId
}

export const seedDynamics = (core: Core) => {
  posts.forEach((post, index) => seedDynamic(core, post, idOf(index)))

  // Everybody keeps a few things already.
  const pick = (sql: string) => core.db.all<{ id: string }>(sql).map(({ id }) => id)
  // The fixed order makes the picks below repeatable. None of the three lists may be empty, or the
  // remainder is NaN and no id is found.
  const kept = {
    'dynamic': pick("select dynamicId id from dynamic where privacy = 'all' and publicShowState = 1 order by dynamicId"),
    'party': pick("select partyId id from party where privacy = 'public' order by partyId"),
    'talk-group': pick("select talkId id from talk where privacy = 'public' order by talkId"),
  } as const
  people.forEach(({ userId }, place) => {
    // Different strides spread the favourites: the first person keeps posts 0 and 3, the second 5
    // and 10, wrapping at the end of the list.
    toggleMark(core, userId, 'dynamic', kept.dynamic[(place * 5) % kept.dynamic.length])
    toggleMark(core, userId, 'party', kept.party[(place * 3) % kept.party.length])
    toggleMark(core, userId, 'dynamic', kept.dynamic[(place * 7 + 3) % kept.dynamic.length])
    toggleMark(core, userId, 'talk-group', kept['talk-group'][place % kept['talk-group'].length])
  })
}
