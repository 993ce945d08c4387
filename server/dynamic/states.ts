/*
 * Registers named starting states that tests can ask for. Each one creates its people with meet or
 * scene, writes what they own and returns the people and ids that a test needs to go on. Rows are
 * inserted directly or through addDynamic, so the checks made on a publishing request don't apply,
 * which is what lets 'long-texts' exceed the length limits.
 */
import { cover, type Theme } from '../art'
import { sendText } from '../chat/chat'
import type { Family } from '../core'
import { meet } from '../meet'
import { scene } from '../party/states/scene'
import { addDynamic } from './dynamic'
import { posts } from './seed/posts'
import { addComment, toggleLike } from './thread'

const MINUTE = 60_000
/**
 * Nine themes, so even the largest post of the long feed, with nine pictures, shows no theme
 * twice.
 */
const themes: Theme[] = ['landscape', 'coffee', 'city', 'hiking', 'food', 'sea', 'flowers', 'music', 'pottery']

/** Starting states for tests. */
export const states: Family = (core) => {
  const { db, id, now, state } = core

  /** Two people who don't know each other; the author has a community and one post on the square. */
  state('posts', () => {
    const author = meet(core, { nickname: '写字的小林', phone: '13900000001' })
    const reader = meet(core, { nickname: '读者小周', phone: '13900000002' })
    const communityId = id()
    db.insert('community', { communityId, name: '写字俱乐部', avatar: cover('reading', 2, 400, 400).url, shareState: 1, feeState: 0 })
    // The author's membership is a row of its own beside the community; the reader gets none and
    // stays outside.
    db.insert('communityMember', { communityId, userId: author.userId, role: 'quanzhu', nickname: '' })
    const dynamicId = addDynamic(core, {
      userId: author.userId, type: 'image', content: '今天的晚霞,分给每一个没来得及抬头的人。', resourceList: [cover('landscape', 4)],
    })
    return { author, reader, communityId, dynamicId }
  })

  /** A host with a party, a private community and one follower; a stranger looks on. */
  state('writer', () => {
    const { host, guest: fan, partyId } = scene(core)
    // The direction matters: userId is the one who follows, targetId the one followed.
    db.insert('follow', { userId: fan.userId, targetId: host.userId })
    const stranger = meet(core, { nickname: '路过的人', phone: '13900000003' })
    const communityId = id()
    db.insert('community', { communityId, name: '写字俱乐部', avatar: cover('reading', 2, 400, 400).url, shareState: 1, feeState: 0, privacy: 'private' })
    db.insert('communityMember', { communityId, userId: host.userId, role: 'quanzhu', nickname: '' })
    return { host, fan, stranger, partyId, communityId }
  })

  /** Longer than anybody can write now, in two directions, which browsers take minutes to lay out. */
  state('long-texts', () => {
    const author = meet(core, { nickname: '写长文的人', phone: '13900000001' })
    const reader = meet(core, { nickname: '读者小周', phone: '13900000002' })
    // A Latin letter and an Arabic one alternate, so the writing direction flips at each
    // character, over 300,000 characters.
    const text = 'aا'.repeat(150_000)
    const html = `<p>${text}</p>`
    const dynamicId = addDynamic(core, { userId: author.userId, categoryName: 'article', type: 'text', title: '长文', contentHtml: html })
    addComment(core, { dynamicId, userId: reader.userId, content: text })
    db.run('update user set describeHtml = ? where userId = ?', html, author.userId)
    sendText(core, { from: author.userId, to: reader.userId, text })
    // Sent second, so the latest message of the chat is a short one.
    sendText(core, { from: author.userId, to: reader.userId, text: '看完了吗' })
    return { author, reader, dynamicId }
  })

  /** A long feed, every post with pictures, for measuring how it scrolls. */
  state('dynamics-1000', () => {
    const people = Array.from({ length: 20 }, (_, number) =>
      meet(core, { nickname: `住在${number + 1}楼的人`, phone: String(13_900_000_001 + number), hasPassword: false }))
    // Articles have no text of their own and drop out here.
    const words = posts.flatMap(({ text }) => text ?? [])
    for (let number = 0; number < 1000; number++) {
      // Seven minutes apart, newest first: the last post is 6,993 minutes old, nearly five days.
      const createTime = now() - number * 7 * MINUTE
      // Picture counts repeat every six posts, which makes 4,165 pictures in all. Nine numbers are
      // set aside per post, so no two pictures share one: post 2 uses 18 to 26.
      const dynamicId = addDynamic(core, {
        userId: people[number % people.length].userId,
        type: 'image',
        content: words[number % words.length],
        resourceList: Array.from({ length: [1, 3, 9, 2, 4, 6][number % 6] }, (_, place) =>
          cover(themes[(number + place) % themes.length], number * 9 + place)),
        createTime,
      })
      // An offset of 3 among 20 people never lands on the author; nor does the 7 used for
      // comments.
      toggleLike(core, people[(number + 3) % people.length].userId, dynamicId)
      if (number % 3 === 0) addComment(core, { dynamicId, userId: people[(number + 7) % people.length].userId, content: '说得真好', createTime })
    }
    return { viewer: people[0] }
  })
}
