/*
 * Keeps people's records and the follows between them, and answers the requests that read or
 * change either. Handlers mostly turn an id into a row through one lookup that refuses unknown
 * people, then shape the row for the page. An edit is tried first against setters with checks of
 * their own, then against a table of plain text columns. Three SQL texts give both the follow
 * counts and the follow lists, and a new follow also reminds the person followed.
 */
import { communityApi } from '@/api/communityApi'
import { forwardApi } from '@/api/forwardApi'
import { loginApi } from '@/api/loginApi'
import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { userApi } from '@/api/userApi'
import { table } from '@/runtime/table'
import type { PageQuery } from '@contracts/common'
import { longest } from '@contracts/lengths'
import type { UserInfo } from '@contracts/user'
import { tagsOf } from '../config/config'
import type { Family, Given } from '../core'
import { distanceToPerson } from '../map/places'
import { regionName } from '../map/regions'
import { remind } from '../message/reminders'
import { viewsOf } from '../party/history'
import { missing, refuse } from '../refusal'
import { needed, paged, text } from '../values'
import { hasBlocked } from '../user/blocks'
import { people as residents } from '../user/people'
import {
  avatarInfo, brief, createUser, fansNum, findUser, followNum, isFollowing, isOnline, ownRecord, profile,
  regionOnly, relationship, type User,
} from '../user/user'
import { marksOf } from './favourites'

/** Which column an update writes, and the longest text it takes. */
const fields = table<{ from: keyof UserInfo | 'cover'; to: keyof User; longest: number; needed?: string }>({
  'avatar': { from: 'avatar', to: 'avatar', longest: 500 },
  'cover': { from: 'cover', to: 'cover', longest: 500 },
  'nickname': { from: 'nickname', to: 'nickname', longest: longest.nickname, needed: '请输入昵称' },
  'occupation': { from: 'occupation', to: 'occupation', longest: longest.occupation },
  'school': { from: 'school', to: 'school', longest: longest.school },
  'text-introduce': { from: 'textIntroduce', to: 'textIntroduce', longest: longest.introduction },
  'profession': { from: 'professionId', to: 'professionId', longest: 20 },
  'marriage': { from: 'marriage', to: 'marriage', longest: 20 },
  'region': { from: 'regionId', to: 'regionId', longest: 20 },
  'hometown': { from: 'regionId', to: 'hometownId', longest: 20 },
  'describe': { from: 'describe', to: 'describe', longest: longest.richText },
  'describe-html': { from: 'describe', to: 'describeHtml', longest: longest.richText },
})

/** A person's own record, home page and whom they follow. */
export const profiles: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists user (
      userId text primary key, nickname text, avatar text, cover text, sex text, birthday text, phone text,
      inviteCode text, invitedBy text, address text, latitude real, longitude real, regionId text, hometownId text,
      professionId text, occupation text, marriage text, school text, textIntroduce text, describe text,
      describeHtml text, tag text, tagId text, realName text, realState text, masterState text,
      zorviMember integer, forwardNum integer default 0, seenTime integer, createTime integer
    );
    create unique index if not exists userPhone on user (phone) where phone <> '';
    create table if not exists follow (
      userId text, targetId text, createTime integer, primary key (userId, targetId)
    );
    create index if not exists fans on follow (targetId);
  `)

  // Once a minute tells enough.
  core.http.addHook('onRequest', async ({ headers }) => {
    const userId = core.whose(String(headers.token ?? ''))
    // The condition on `seenTime` limits the writes: a request 40 seconds after the stored time
    // matches no row, one after 61 seconds does. The stored time may therefore lag about a minute
    // behind the last request.
    if (userId) core.aside(() => db.run('update user set seenTime = ? where userId = ? and seenTime < ?', now(), userId, now() - 60_000))
  })

  // Callers read fields of the result without a check, so an unknown id has to end in the refusal
  // and never come back as undefined.
  const known = (userId: string) => findUser(db, userId) ?? missing('用户')

  api.on(loginApi.getUserInfo, ({ userId }) => ownRecord(known(userId), now()))

  api.on(myApi.getUserInfo, { open: true }, ({ params, userId, terminal }) => {
    const user = known(params.id)
    // The spread stands first, so the fields below win over those of the same name in the profile.
    return {
      ...profile(user, now()),
      cover: user.cover,
      regionName: regionName(user.hometownId),
      address: regionOnly(user.address),
      online: isOnline(user, now()),
      distance: distanceToPerson(terminal, user),
      follow: isFollowing(db, userId, user.userId) ? 1 : 0,
      followNum: followNum(db, user.userId),
      fansNum: fansNum(db, user.userId),
    }
  })

  api.on(userApi.getUserAvatarList, { open: true }, ({ params }) =>
    params.id.split(',').flatMap((userId) => {
      // Unknown ids are dropped instead of refused, so the answer can be shorter than the request
      // and mustn't be matched to it by position.
      const user = findUser(db, userId)
      return user ? [avatarInfo(user, now())] : []
    }))

  // Each of the three queries names its column `userId`, which lets `people` read them alike. The
  // id as second sort key keeps the order fixed when times are equal, so pages don't overlap.
  const following = 'select targetId userId from follow where userId = ? order by createTime desc, targetId'
  const fans = 'select userId from follow where targetId = ? order by createTime desc, userId'
  // For a row A to B, the inner query looks for B to A. Its bare `userId` and `targetId` belong to
  // the inner table; `mine` is the outer row.
  const mutual = `select targetId userId from follow mine where userId = ? and exists
    (select 1 from follow where userId = mine.targetId and targetId = mine.userId) order by createTime desc, targetId`

  api.on(myApi.getUserCountInfo, ({ userId }) => ({
    collectNum: marksOf(db, userId).length,
    browsePartyNum: viewsOf(db, userId).length,
    followNum: db.all(following, userId).length,
    fansNum: db.all(fans, userId).length,
    mutualFollowNum: db.all(mutual, userId).length,
  }))

  // `of` owns the list, while `viewer` is the one each relationship is worked out for. They differ
  // when somebody opens another person's list.
  const people = (sql: string, viewer: string, body: Given<PageQuery>, of = viewer) =>
    paged(body, db.all<{ userId: string }>(sql, of), ({ userId }) => ({
      ...brief(known(userId), now()),
      relationship: relationship(db, viewer, userId),
    }))
  // Without a `userId` in the body, the list is the caller's own.
  api.on(myApi.getMyFollowList, { open: true }, ({ userId, body }) =>
    people(following, userId, body, text(body.userId) || userId))
  api.on(myApi.getMyFansList, { open: true }, ({ userId, body }) =>
    people(fans, userId, body, text(body.userId) || userId))
  api.on(myApi.getMutualFollowList, ({ userId, body }) => people(mutual, userId, body))

  api.on(forwardApi.setUserForward, ({ body }) => {
    // `known` runs before the update, so an unknown id is refused instead of quietly changing no
    // row.
    db.run('update user set forwardNum = forwardNum + 1 where userId = ?', known(text(body.id)).userId)
  })

  api.on(userApi.getPhoneRealName, ({ userId }) => {
    const { phone, realName } = known(userId)
    return { phone, realName }
  })

  // The follower is both sender and target, so the reminder leads to whoever followed. The time
  // can be given because the seed dates its follows back.
  const tellFollowed = (userId: string, senderId: string, createTime = now()) =>
    remind(core, { userId, senderId, targetType: 'user', action: 'follow', targetId: senderId, content: '关注了你', createTime })

  // Expects that the pair isn't stored yet, as the primary key allows it once; both callers see to
  // that. The block that counts is the one set by `target` against `userId`, not the reverse.
  const follow = (userId: string, target: string) => {
    if (hasBlocked(db, target, userId)) refuse('对方已将你加入黑名单，无法关注')
    db.insert('follow', { userId, targetId: target, createTime: now() })
    tellFollowed(target, userId)
  }

  api.on(myApi.setFollow, ({ userId, body }) => {
    const target = known(text(body.id)).userId
    if (target === userId) refuse('不能关注自己')
    // One endpoint switches both ways. The delete tells whether a row was there: if so, this was
    // an unfollow and nothing more happens; if not, the follow is made, with its block check and
    // reminder.
    if (!db.run('delete from follow where userId = ? and targetId = ?', userId, target)) follow(userId, target)
  })

  /** Only adds: whoever is followed already stays so, and who can't be is left out. */
  api.on(communityApi.setMuchCocern, ({ userId, body }) => {
    for (const target of new Set(text(body.ids).split(','))) {
      // Blocks are tested here although `follow` tests them too: there a block refuses the
      // request, which would stop the loop with some targets done and the rest not.
      const isOpen = findUser(db, target) && target !== userId && !isFollowing(db, userId, target) && !hasBlocked(db, target, userId)
      if (isOpen) follow(userId, target)
    }
  })

  api.on(myApi.getRelationship, ({ userId, params }) => relationship(db, userId, params.id))

  // A column name can't be bound as a parameter, so it is put into the SQL text. It must come from
  // code, as it does from `fields` and the literals below, and not from a request.
  const set = (userId: string, column: keyof User, value: string) =>
    db.run(`update user set ${column} = ? where userId = ?`, value, userId)

  // Items that need more than a limit on their length. They are looked up before `fields`.
  const setters = table<(userId: string, body: Given<UserInfo>) => void>({
    'sex': (userId, { sex }) => {
      // Sex can be chosen once: as soon as the column holds something, even the same value is
      // refused.
      if (known(userId).sex) refuse('不可再次修改')
      if (sex !== 'male' && sex !== 'female') return refuse('请选择性别')
      set(userId, 'sex', sex)
    },

    'birthday': (userId, { birthday }) => {
      const match = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(text(birthday))
      // The year must lie before the current one. Month and day may come with one digit and are
      // padded, so 1998-3-7 is kept as 1998-03-07.
      if (!match || Number(match[1]) >= new Date(now()).getFullYear()) return refuse('请选择正确的日期')
      set(userId, 'birthday', [match[1], match[2].padStart(2, '0'), match[3].padStart(2, '0')].join('-'))
    },

    'tag': (userId, given) => {
      const { tag, tagId } = tagsOf('id', text(given.tagId, 1000).split(','))
      // Counted on the ids `tagsOf` gives back, not on those sent. Ten pass; with eleven the
      // refusal comes before either column is written, so `tag` and `tagId` stay in step.
      if (tagId.split(',').length > 10) refuse('最多不能超过10个')
      set(userId, 'tag', tag)
      set(userId, 'tagId', tagId)
    },
  })

  api.on(settingApi.setUserUpdateBaseInfo, ({ userId, params, body }) => {
    // `params.id` names the item to change, not a person; the row written is the caller's.
    if (setters[params.id]) return setters[params.id](userId, body)
    const field = fields[params.id] ?? refuse('没有这项资料')
    const given = body[field.from]
    // Only an entry with a `needed` message, here the nickname, insists on a value; the others may
    // be emptied.
    const value = field.needed ? needed(given, field.needed, field.longest) : text(given, field.longest)
    set(userId, field.to, value)
    // The older block text would otherwise stand beside its replacement.
    if (field.to === 'describeHtml') set(userId, 'describe', '')
  })

  core.seed(() => {
    // Everybody is created before the first follow, since follows point forwards in the list too.
    // `idle` becomes a time counted back from now.
    for (const { idle, ...person } of residents) createUser(core, { ...person, seenTime: now() - idle })
    residents.forEach(({ userId }, index) => {
      for (const step of [1, 2, 5, 11]) {
        // The factor runs 1, 2, 3 with the index, so neighbours follow different patterns. Index 4
        // has factor 2 and gets offsets 2, 4, 10 and 22, that is 6, 8, 14 and 26, wrapped at the
        // end of the list.
        const target = residents[(index + step * (index % 3 + 1)) % residents.length].userId
        // A step is about 22 hours, so the follows date from just under a day to some ten days
        // ago.
        const createTime = now() - step * 80_000_000
        // An offset that is a multiple of the list's length leads back to the same person.
        if (target === userId) continue
        // Inserted directly, because `follow` would stamp the present time.
        db.insert('follow', { userId, targetId: target, createTime })
        tellFollowed(target, userId, createTime)
      }
    })
  })
}
