import { randomInt } from 'node:crypto'
import type { Core, Family } from '../core'
import { refuse } from '../refusal'

/** Signing in on a device of one's own has codes and tries apart, which no stranger can spend. */
export type CodeUse = 'sign-in' | `sign-in on ${string}` | 'bind-phone' | 'set-pay-password' | 'create-payment'

const LIFETIME = 10 * 60_000

/** How many wrong codes a phone takes. They outlive a new code, or asking for one would bring new tries. */
const TRIES = 10
/** How long it takes to forget one: ten a day are too few to guess by, and nobody waits a day for a stranger's. */
const PARDON = 2.4 * 3_600_000

interface Sent {
  code: string
  createTime: number
  tries: number
  /** When the last of them came. */
  triedTime: number
}

export const sms: Family = ({ db, local, now }) => {
  db.schema(`create table if not exists sms (
    phone text, purpose text, code text, createTime integer, tries integer, triedTime integer,
    primary key (phone, purpose)
  )`)

  /** For a page whose socket wasn't open yet when the message was sent. */
  local.get('/local/sms', () =>
    db.one('select phone, code from sms where createTime > ? order by createTime desc', now() - 10_000))

  local.get('/local/sms/:phone', ({ params }) =>
    db.one('select purpose, code from sms where phone = ? order by createTime desc', params.phone))
}

const wrongTries = ({ now }: Core, sent?: Sent) =>
  (sent ? Math.max(sent.tries - Math.floor((now() - sent.triedTime) / PARDON), 0) : 0)

const findSent = (core: Core, phone: string, purpose: CodeUse) => {
  const sent = core.db.one<Sent>('select * from sms where phone = ? and purpose = ?', phone, purpose)
  if (wrongTries(core, sent) >= TRIES) refuse('验证码错误次数过多,请稍后再试')
  return sent
}

/** There is no telephone network here: the message is printed, and shown in the demo's pages. */
export const sendCode = (core: Core, phone: string, purpose: CodeUse) => {
  if (!/^1\d{10}$/.test(phone)) refuse('手机号输入错误')
  findSent(core, phone, purpose)
  const code = String(randomInt(10_000)).padStart(4, '0')
  core.db.run(`insert into sms values (?, ?, ?, ?, 0, 0)
    on conflict do update set code = excluded.code, createTime = excluded.createTime`, phone, purpose, code, core.now())
  core.print(`短信 ${phone}: 【Velmora】您的验证码是 ${code}，10分钟内有效。`)
  core.send({ kind: 'sms', phone, code })
}

/** A code serves once. */
export const checkCode = (core: Core, phone: string, purpose: CodeUse, given: string) => {
  const { db, now, send } = core
  const sent = findSent(core, phone, purpose)
  if (!sent || now() - sent.createTime > LIFETIME) return refuse('验证码已失效,请重新获取')
  if (sent.code !== given) {
    db.run('update sms set tries = ?, triedTime = ? where phone = ? and purpose = ?',
      wrongTries(core, sent) + 1, now(), phone, purpose)
    return refuse('验证码错误', { keep: true })
  }
  db.run('delete from sms where phone = ? and purpose = ?', phone, purpose)
  send({ kind: 'sms-used', phone })
}
