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

/**
 * What a person asks under one key is done once. Sent again because its answer got lost, it is answered as before.
 * Where its contents were corrected meanwhile, the work finds the id of what it made and puts the new in its place.
 */
export const once = <Answer>({ db, id, now }: World, { userId, key, body }: { userId: string; key: string; body: object },
  work: (newId: () => string, isAgain: boolean) => Answer) => {
  const content = createHash('sha256').update(JSON.stringify(body)).digest('hex')
  const known = db.one<Known>('select * from request where userId = ? and key = ?', userId, key)
  if (known?.body === content) return JSON.parse(known.answer) as Answer
  if (db.one('select 1 from request where userId = ? and key = ?', userId, key.slice(key.indexOf(' ')))) refuse('该操作已取消')
  let made = known?.made ?? ''
  const answer = work(() => (made ||= id()), !!known)
  db.run('delete from request where createTime < ? or (userId = ? and key = ?)', now() - LASTS, userId, key)
  db.insert('request', { userId, key, body: content, made, answer: JSON.stringify(answer ?? null), createTime: now() })
  return answer
}

/**
 * For whoever got no answer: the one that was given, or null, and then the request is done no more when it arrives late.
 * What was done names its endpoint before the key; a key without one was given up.
 */
export const settle = ({ db, now }: Omit<World, 'id'>, userId: string, requestKey: string) => {
  const key = ` ${requestKey}`
  const known = db.one<Known>("select * from request where userId = ? and substr(key, instr(key, ' ')) = ? and key <> ?", userId, key, key)
  if (known) return { answer: JSON.parse(known.answer) as unknown }
  db.run('delete from request where userId = ? and key = ?', userId, key)
  db.insert('request', { userId, key, body: '', made: '', answer: 'null', createTime: now() })
  return null
}
