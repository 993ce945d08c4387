import { randomInt } from 'node:crypto'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'

export type CodeUse = 'sign-in' | 'bind-phone' | 'set-pay-password' | 'create-payment'

const LIFETIME = 10 * 60_000
const TRIES = 5

export const sms: Family = ({ db, local, now }) => {
  db.schema(`create table if not exists sms (
    phone text, purpose text, code text, tries integer, createTime integer, primary key (phone, purpose)
  )`)

  /** For a page whose socket wasn't open yet when the message was sent. */
  local.get('/local/sms', () =>
    db.one('select phone, code from sms where createTime > ? order by createTime desc', now() - 10_000))

  local.get('/local/sms/:phone', ({ params }) =>
    db.one('select purpose, code from sms where phone = ? order by createTime desc', params.phone))
}

/** There is no telephone network here: the message is printed, and shown in the demo's pages. */
export const sendCode = (core: Core, phone: string, purpose: CodeUse) => {
  if (!/^1\d{10}$/.test(phone)) refuse('手机号输入错误')
  const code = String(randomInt(10_000)).padStart(4, '0')
  core.db.run('insert or replace into sms values (?, ?, ?, 0, ?)', phone, purpose, code, core.now())
  core.print(`短信 ${phone}: 【Velmora】您的验证码是 ${code}，10分钟内有效。`)
  core.send({ kind: 'sms', phone, code })
}

/** A code serves once; too many wrong ones spend it. */
export const checkCode = ({ db, now, send }: Core, phone: string, purpose: CodeUse, given: string) => {
  const sent = db.one<{ code: string; tries: number; createTime: number }>(
    'select code, tries, createTime from sms where phone = ? and purpose = ?', phone, purpose)
  if (!sent || sent.tries >= TRIES || now() - sent.createTime > LIFETIME) return refuse('验证码已失效,请重新获取')
  if (sent.code !== given) {
    db.run('update sms set tries = tries + 1 where phone = ? and purpose = ?', phone, purpose)
    return refuse('验证码错误', { keep: true })
  }
  db.run('delete from sms where phone = ? and purpose = ?', phone, purpose)
  send({ kind: 'sms-used', phone })
}
