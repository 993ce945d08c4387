import { table } from '@/runtime/table'
import type { Relationship } from '@contracts/user'
import { professionName } from '../config/config'
import type { Core } from '../core'
import type { Database } from '../database'
import { regionName } from '../map/regions'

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
export const brief = (user: Pick<User, 'userId' | 'nickname' | 'avatar' | 'sex' | 'birthday'>, now: number) => ({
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
