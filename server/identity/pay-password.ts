import { myApi } from '@/api/myApi'
import { settingApi } from '@/api/settingApi'
import { smsCodeApi } from '@/api/smsCodeApi'
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { checkCode, sendCode } from './sms'
import { findUser } from '../user/user'
import { text } from '../values'

const TRIES = 5
const LOCK = 30 * 60_000
/** How long a proof of the phone allows a new password. */
const LEAVE = 10 * 60_000

interface PayPassword {
  userId: string
  salt: string
  hash: string
  failCount: number
  lockedUntil: number
}

/** How long a right password allows the payment that it was asked for. */
const APPROVAL = 5 * 60_000

export const approve = ({ db, now }: Core, userId: string) =>
  db.run('insert or replace into payApproval values (?, ?)', userId, now() + APPROVAL)

/** The app asks for the password before it pays; without that no money leaves a wallet. One check, one payment. */
export const useApproval = ({ db, now }: Core, userId: string) => {
  const isApproved = db.run('delete from payApproval where userId = ? and until > ?', userId, now())
  if (!isApproved) refuse('请先验证支付密码')
}

/** The person has just proved to hold the bound phone. */
export const allowPayPassword = ({ db, now }: Core, userId: string) =>
  db.run('insert or replace into payPasswordLeave values (?, ?)', userId, now() + LEAVE)

const hashed = (password: string, salt: string) => scryptSync(password, salt, 32)

/** One hash serves all who choose it together, as the people of the demo world do. */
export const setPayPassword = (db: Database, userIds: string[], given: unknown) => {
  const password = text(given)
  if (!/^\d{6}$/.test(password)) refuse('请填写支付密码')
  const salt = randomBytes(16).toString('hex')
  const hash = hashed(password, salt).toString('hex')
  for (const userId of userIds) {
    db.run('insert or replace into payPassword values (?, ?, ?, 0, 0)', userId, salt, hash)
  }
}

export const payPassword: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists payPassword (
      userId text primary key, salt text, hash text, failCount integer, lockedUntil integer
    );
    create table if not exists payPasswordLeave (userId text primary key, until integer);
    create table if not exists payApproval (userId text primary key, until integer);
  `)

  const find = (userId: string) => db.one<PayPassword>('select * from payPassword where userId = ?', userId)
  const phoneOf = (userId: string) => findUser(db, userId)?.phone || refuse('请先绑定手机号')

  /** Counts a wrong try; while the password is locked even the right one fails. */
  const attempt = (userId: string, given: string) => {
    const found = find(userId) ?? refuse('请先设置支付密码')
    if (found.lockedUntil > now()) return { success: false, count: 0 }
    const success = timingSafeEqual(hashed(given, found.salt), Buffer.from(found.hash, 'hex'))
    const failed = success ? 0 : found.failCount + 1
    const isLocked = failed >= TRIES
    db.run('update payPassword set failCount = ?, lockedUntil = ? where userId = ?',
      isLocked ? 0 : failed, isLocked ? now() + LOCK : 0, userId)
    return { success, count: TRIES - failed }
  }

  api.on(myApi.getUserAccountInfo, ({ userId }) => ({
    userId,
    phone: findUser(db, userId)?.phone ?? '',
    region: '86',
    setPayPassword: find(userId) ? '1' : '0',
  }))

  api.on(smsCodeApi.getSendPayPassword, ({ userId }) => sendCode(core, phoneOf(userId), 'set-pay-password'))

  api.on(smsCodeApi.setCheckPayPassword, ({ userId, body }) => {
    checkCode(core, phoneOf(userId), 'set-pay-password', text(body.verifyCode))
    allowPayPassword(core, userId)
  })

  api.on(settingApi.setPayPasswordCreate, ({ userId, body }) => {
    phoneOf(userId)
    const isProved = db.run('delete from payPasswordLeave where userId = ? and until > ?', userId, now())
    if (!isProved) refuse('请先验证手机号')
    setPayPassword(db, [userId], body.password)
  })

  api.on(settingApi.getPayPasswordCheck, ({ userId, params }) => {
    const result = attempt(userId, params.id)
    if (result.success) approve(core, userId)
    return result
  })

  api.on(settingApi.setPayPasswordUpdate, ({ userId, body }) => {
    const { success, count } = attempt(userId, text(body.oldPassword))
    if (!success) refuse(count ? `原支付密码错误,您还可以输入${count}次` : '支付密码错误5次,请稍候再试', { keep: true })
    setPayPassword(db, [userId], body.password)
  })

  /** Everybody in the demo world pays with 123456. */
  core.seed(() => {
    const people = db.all<{ userId: string }>("select userId from user where phone <> ''")
    setPayPassword(db, people.map(({ userId }) => userId), '123456')
  })
}
