import { communityApi } from '@/api/communityApi'
import { loginApi } from '@/api/loginApi'
import { forwardApi } from '@/api/forwardApi'
import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { userApi } from '@/api/userApi'
import { table } from '@/runtime/table'
import type { PageQuery } from '@contracts/common'
import type { Relationship, UserInfo } from '@contracts/user'
import type { Core, Family, Given } from '../core'
import type { Database } from '../database'
import { distanceToPerson } from '../map/places'
import { regionName } from '../map/regions'
import { remind } from '../message/reminders'
import { refuse } from '../refusal'
import { professionName, tagsOf } from '../config/config'
import { needed, paged, text } from '../values'
import { hasBlocked } from './blocks'
import { people as residents } from './people'

export interface User {
  userId: string
  nickname: string
  avatar: string
  cover: string
  sex: '' | 'male' | 'female'
  birthday: string
  phone: string
  inviteCode: string
  invitedBy: string
  address: string
  latitude: number | null
  longitude: number | null
  regionId: string
  hometownId: string
  professionId: string
  occupation: string
  marriage: string
  school: string
  textIntroduce: string
  describe: string
  describeHtml: string
  tag: string
  tagId: string
  realName: string
  realState: string
  masterState: string
  zorviMember: number
  /** How often their home page was passed on. */
  forwardNum: number
  seenTime: number
  createTime: number
}

const sexes = table<string>({ male: '男', female: '女' })

const marriages = table<string>({
  'unmarried': '单身',
  'in-love': '和ta在一起了',
  'engaged': '已订婚',
  'txbl': '有同性伴侣',
  'tjbl': '有同居伴侣',
  'jwz': '交往中,但保留交友空间',
  'bjfz': '比较复杂',
  'fenshou': '分手',
  'divorce': '离婚',
  'widowed': '丧偶',
  'married': '已婚',
  'secrecy': '保密',
})

const signs = ['魔羯', '水瓶', '双鱼', '牡羊', '金牛', '双子', '巨蟹', '狮子', '处女', '天秤', '天蝎', '射手']
const signStarts = [20, 19, 21, 21, 21, 22, 23, 23, 23, 23, 22, 22]

const constellation = (birthday: string) => {
  const [, month, day] = birthday.split('-').map(Number)
  if (!month || !day) return ''
  return `${signs[(day >= signStarts[month - 1] ? month : month - 1) % 12]}座`
}

/** Years by the calendar, as the app itself counts them. */
export const age = (birthday: string, now: number) =>
  birthday ? new Date(now).getFullYear() - Number(birthday.slice(0, 4)) : ''

/** The region of an address; the street is nobody's business. */
export const regionOnly = (address: string) => address.split('/').slice(0, 3).join('/')

export const findUser = (db: Database, userId: string) => db.one<User>('select * from user where userId = ?', userId)

/** Who somebody is, beside what they wrote. */
export const brief = (user: User, now: number) => ({
  userId: user.userId,
  nickname: user.nickname,
  avatar: user.avatar,
  sex: user.sex,
  age: age(user.birthday, now),
})

/** A person's badge row, as lists and cards show it. */
export const avatarInfo = (user: User, now: number) => ({
  ...brief(user, now),
  inviteCode: user.inviteCode,
  realState: Number(user.realState === '2'),
  masterState: Number(user.masterState === '2'),
  zorviMember: user.zorviMember,
})

/** What everybody may see of a person; whatever else is kept about them stays with them. */
export const profile = (user: User, now: number) => ({
  ...brief(user, now),
  sexDesc: sexes[user.sex] ?? '',
  constellation: constellation(user.birthday),
  professionName: professionName(user.professionId),
  occupation: user.occupation,
  marriageDesc: marriages[user.marriage] ?? '',
  regionName: regionName(user.regionId),
  school: user.school,
  textIntroduce: user.textIntroduce,
  describe: user.describe,
  describeHtml: user.describeHtml,
  tag: user.tag,
})

/** Their own record, for the signed-in person alone. */
export const ownRecord = (user: User, now: number) => ({
  ...profile(user, now),
  phone: user.phone,
  inviteCode: user.inviteCode,
  birthday: user.birthday,
  professionId: user.professionId,
  marriage: user.marriage,
  regionId: user.regionId,
  hometownName: regionName(user.hometownId),
  tagId: user.tagId,
})

export const isFollowing = (db: Database, userId: string, targetId: string) =>
  !!db.one('select 1 from follow where userId = ? and targetId = ?', userId, targetId)

export const relationship = (db: Database, viewer: string, other: string): Relationship => {
  const [follows, followed] = [isFollowing(db, viewer, other), isFollowing(db, other, viewer)]
  return follows && followed ? 'mutual' : follows ? 'follow' : followed ? 'fans' : 'stranger'
}

const count = (db: Database, sql: string, ...values: string[]) => db.one<{ n: number }>(sql, ...values)!.n

export const fansNum = (db: Database, userId: string) =>
  count(db, 'select count(*) n from follow where targetId = ?', userId)

export const followNum = (db: Database, userId: string) =>
  count(db, 'select count(*) n from follow where userId = ?', userId)

export const isOnline = ({ seenTime }: User, now: number) => Number(now - seenTime < 5 * 60_000)

const fresh: Omit<User, 'userId' | 'inviteCode' | 'createTime' | 'seenTime'> = {
  nickname: '', avatar: '', cover: '', sex: '', birthday: '', phone: '', invitedBy: '',
  address: '', latitude: null, longitude: null, regionId: '', hometownId: '', professionId: '', occupation: '',
  marriage: '', school: '', textIntroduce: '', describe: '', describeHtml: '', tag: '', tagId: '',
  realName: '', realState: '0', masterState: '0', zorviMember: 0, forwardNum: 0,
}

/** Counters of the my page that other families keep. */
export const counters = table<(db: Database, userId: string) => number>()

export const createUser = (core: Core, given: Partial<User>) => {
  const userId = given.userId ?? core.id()
  const inviteCode = BigInt(userId).toString(36).slice(-8).toUpperCase()
  const now = core.now()
  const user: User = { ...fresh, userId, inviteCode, createTime: now, seenTime: now, ...given }
  // The last six digits of an id hardly differ.
  if (!user.nickname) user.nickname = `新朋友${userId.slice(-10, -6)}`
  core.db.insert('user', { ...user })
  return user
}

/** Which column an update writes, and the longest text it takes. */
const fields = table<{ from: keyof UserInfo | 'cover'; to: keyof User; longest: number; needed?: string }>({
  'avatar': { from: 'avatar', to: 'avatar', longest: 500 },
  'cover': { from: 'cover', to: 'cover', longest: 500 },
  'nickname': { from: 'nickname', to: 'nickname', longest: 12, needed: '请输入昵称' },
  'occupation': { from: 'occupation', to: 'occupation', longest: 20 },
  'school': { from: 'school', to: 'school', longest: 60 },
  'text-introduce': { from: 'textIntroduce', to: 'textIntroduce', longest: 300 },
  'profession': { from: 'professionId', to: 'professionId', longest: 20 },
  'marriage': { from: 'marriage', to: 'marriage', longest: 20 },
  'region': { from: 'regionId', to: 'regionId', longest: 20 },
  'hometown': { from: 'regionId', to: 'hometownId', longest: 20 },
  'describe': { from: 'describe', to: 'describe', longest: 100_000 },
  'describe-html': { from: 'describe', to: 'describeHtml', longest: 1_000_000 },
})

export const user: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists user (
      userId text primary key, nickname text, avatar text, cover text, sex text, birthday text, phone text,
      inviteCode text, invitedBy text, address text, latitude real, longitude real, regionId text, hometownId text,
      professionId text, occupation text, marriage text, school text, textIntroduce text, describe text,
      describeHtml text, tag text, tagId text, realName text, realState text, masterState text,
      zorviMember integer, forwardNum integer, seenTime integer, createTime integer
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
    if (userId) db.run('update user set seenTime = ? where userId = ? and seenTime < ?', now(), userId, now() - 60_000)
  })

  const known = (userId: string) => findUser(db, userId) ?? refuse('用户不存在')

  api.on(loginApi.getUserInfo, ({ userId }) => ownRecord(known(userId), now()))

  api.on(myApi.getUserInfo, { open: true }, ({ params, userId, terminal }) => {
    const user = known(params.id)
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
      const user = findUser(db, userId)
      return user ? [avatarInfo(user, now())] : []
    }))

  const following = 'select targetId userId from follow where userId = ? order by createTime desc, targetId'
  const fans = 'select userId from follow where targetId = ? order by createTime desc, userId'
  const mutual = `select targetId userId from follow mine where userId = ? and exists
    (select 1 from follow where userId = mine.targetId and targetId = mine.userId) order by createTime desc, targetId`

  api.on(myApi.getUserCountInfo, ({ userId }) => ({
    collectNum: 0,
    browsePartyNum: 0,
    ...Object.fromEntries(Object.entries(counters).map(([name, count]) => [name, count(db, userId)])),
    followNum: db.all(following, userId).length,
    fansNum: db.all(fans, userId).length,
    mutualFollowNum: db.all(mutual, userId).length,
  }))

  const people = (sql: string, viewer: string, body: Given<PageQuery>, of = viewer) =>
    paged(body, db.all<{ userId: string }>(sql, of), ({ userId }) => ({
      ...brief(known(userId), now()),
      relationship: relationship(db, viewer, userId),
    }))
  api.on(myApi.getMyFollowList, { open: true }, ({ userId, body }) =>
    people(following, userId, body, text(body.userId) || userId))
  api.on(myApi.getMyFansList, { open: true }, ({ userId, body }) =>
    people(fans, userId, body, text(body.userId) || userId))
  api.on(myApi.getMutualFollowList, ({ userId, body }) => people(mutual, userId, body))

  api.on(forwardApi.setUserForward, ({ body }) => {
    db.run('update user set forwardNum = forwardNum + 1 where userId = ?', known(text(body.id)).userId)
  })

  api.on(userApi.getPhoneRealName, ({ userId }) => {
    const { phone, realName } = known(userId)
    return { phone, realName }
  })

  const tellFollowed = (userId: string, senderId: string, createTime = now()) =>
    remind(core, { userId, senderId, targetType: 'user', action: 'follow', targetId: senderId, content: '关注了你', createTime })

  const follow = (userId: string, target: string) => {
    if (hasBlocked(db, target, userId)) refuse('对方已将你加入黑名单，无法关注')
    db.insert('follow', { userId, targetId: target, createTime: now() })
    tellFollowed(target, userId)
  }

  api.on(myApi.setFollow, ({ userId, body }) => {
    const target = known(text(body.id)).userId
    if (target === userId) refuse('不能关注自己')
    if (!db.run('delete from follow where userId = ? and targetId = ?', userId, target)) follow(userId, target)
  })

  /** Only adds: whoever is followed already stays so, and who can't be is left out. */
  api.on(communityApi.setMuchCocern, ({ userId, body }) => {
    for (const target of new Set(text(body.ids).split(','))) {
      const isOpen = findUser(db, target) && target !== userId && !isFollowing(db, userId, target) && !hasBlocked(db, target, userId)
      if (isOpen) follow(userId, target)
    }
  })

  api.on(myApi.getRelationship, ({ userId, params }) => relationship(db, userId, params.id))

  const set = (userId: string, column: keyof User, value: string) =>
    db.run(`update user set ${column} = ? where userId = ?`, value, userId)

  const setters = table<(userId: string, body: Given<UserInfo>) => void>({
    'sex': (userId, { sex }) => {
      if (known(userId).sex) refuse('不可再次修改')
      if (sex !== 'male' && sex !== 'female') return refuse('请选择性别')
      set(userId, 'sex', sex)
    },

    'birthday': (userId, { birthday }) => {
      const match = /^(\d{4})-(\d{1,2})-(\d{1,2})$/.exec(text(birthday))
      if (!match || Number(match[1]) >= new Date(now()).getFullYear()) return refuse('请选择正确的日期')
      set(userId, 'birthday', [match[1], match[2].padStart(2, '0'), match[3].padStart(2, '0')].join('-'))
    },

    'tag': (userId, given) => {
      const { tag, tagId } = tagsOf('id', text(given.tagId, 1000).split(','))
      if (tagId.split(',').length > 10) refuse('最多不能超过10个')
      set(userId, 'tag', tag)
      set(userId, 'tagId', tagId)
    },
  })

  api.on(settingApi.setUserUpdateBaseInfo, ({ userId, params, body }) => {
    if (setters[params.id]) return setters[params.id](userId, body)
    const field = fields[params.id] ?? refuse('没有这项资料')
    const given = body[field.from]
    const value = field.needed ? needed(given, field.needed, field.longest) : text(given, field.longest)
    set(userId, field.to, value)
    // The older block text would otherwise stand beside its replacement.
    if (field.to === 'describeHtml') set(userId, 'describe', '')
  })

  core.seed(() => {
    for (const { idle, ...person } of residents) createUser(core, { ...person, seenTime: now() - idle })
    residents.forEach(({ userId }, index) => {
      for (const step of [1, 2, 5, 11]) {
        const target = residents[(index + step * (index % 3 + 1)) % residents.length].userId
        const createTime = now() - step * 80_000_000
        if (target === userId) continue
        db.insert('follow', { userId, targetId: target, createTime })
        tellFollowed(target, userId, createTime)
      }
    })
  })
}
