import { requestApi } from '@/api/requestApi'
import type { Context, Core, Family } from './core'
import { refuse } from './refusal'

export const requests: Family = ({ api, db }) => {
  db.schema(`
    create table if not exists request (userId text, key text, body text, made text, answer text, createTime integer, primary key (userId, key));
    create index if not exists requestAt on request (createTime);
  `)

  // What is kept names the endpoint before the key.
  api.on(requestApi.wasMade, ({ userId, params }) =>
    !!db.one("select 1 from request where userId = ? and substr(key, instr(key, ' ') + 1) = ?", userId, params.id))
}

/**
 * Money that has moved can't be corrected: whoever asks for another amount, for want of an answer, hears that the first
 * went through. What they ask for after that is something new.
 */
export const moveOnce = ({ db, userId, requestKey, isAgain }: Pick<Context, 'db' | 'userId' | 'requestKey' | 'isAgain'>) => {
  if (!isAgain) return
  db.run('delete from request where userId = ? and key = ?', userId, requestKey)
  refuse('上一次操作已成功,请核对余额后再试', { keep: true })
}

/**
 * For what belongs to a community or a site: whoever made it may run that no longer, and must not reach it by naming
 * one that they do run.
 */
export const putInto = ({ db }: Core, table: string, home: 'communityId' | 'siteId', row: Parameters<Core['db']['put']>[1]) => {
  const [idName] = Object.keys(row)
  if (db.one(`select 1 from ${table} where ${idName} = ? and ${home} <> ?`, row[idName!]!, row[home]!)) refuse('非管理权限!')
  db.put(table, row)
}

/** For a request that makes several rows: takes away those of its earlier sending, and names the new ones. */
export const remake = ({ db }: Core, table: string, idName: string, made: string) => {
  db.run(`delete from ${table} where ${idName} = ? or (${idName} > ? and ${idName} < ?)`, made, `${made}-`, `${made}.`)
  return (place: number) => (place ? `${made}-${place}` : made)
}
