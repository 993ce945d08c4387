import { createHash } from 'node:crypto'
import type { Database } from './database'
import { refuse } from './refusal'

const LASTS = 7 * 86_400_000

interface Known {
  body: string
  made: string
  answer: string
}

interface World {
  db: Database
  id: () => string
  now: () => number
}

interface Request {
  userId: string
  key: string
  path: string
  body: object
  corrects?: boolean
  /** Whether what was made under this id is still there. */
  stands?: (id: string) => unknown
}

/**
 * What a person asks under one key is done once. Sent again because its answer got lost, it is answered as before,
 * unless what it made has been deleted since. A correction finds the id of what it takes the place of.
 */
export const once = <Answer>({ db, id, now }: World, request: Request, work: (newId: () => string, isAgain: boolean) => Answer) => {
  const { userId, path, body, corrects, stands } = request
  const content = createHash('sha256').update(JSON.stringify([path, body])).digest('hex')
  // One endpoint may not correct what another has made.
  const key = `${corrects ? path : 'once'} ${request.key}`
  const found = db.one<Known>('select * from request where userId = ? and key = ?', userId, key)
  const known = found?.made && stands && !stands(found.made) ? undefined : found
  if (known?.body === content) return JSON.parse(known.answer) as Answer
  if (known && !corrects) refuse('该操作已完成,请重新发起')
  if (db.one('select 1 from request where userId = ? and key = ?', userId, ` ${request.key}`)) refuse('该操作已取消')
  let made = known?.made ?? ''
  const answer = work(() => (made ||= id()), !!known)
  db.run('delete from request where createTime < ? or (userId = ? and key = ?)', now() - LASTS, userId, key)
  db.insert('request', { userId, key, body: content, made, answer: JSON.stringify(answer ?? null), createTime: now() })
  return answer
}

/**
 * For whoever got no answer: the one that was given, or null, and then the request is done no more when it arrives late.
 * A key with nothing before it was given up.
 */
export const settle = ({ db, now }: Omit<World, 'id'>, userId: string, requestKey: string) => {
  const key = ` ${requestKey}`
  const known = db.one<Known>("select * from request where userId = ? and substr(key, instr(key, ' ')) = ? and key <> ?", userId, key, key)
  if (known) return { answer: JSON.parse(known.answer) as unknown }
  db.run('delete from request where userId = ? and key = ?', userId, key)
  db.insert('request', { userId, key, body: '', made: '', answer: 'null', createTime: now() })
  return null
}
