import { requestApi } from '@/api/requestApi'
import type { Core, Family } from './core'
import { settle } from './once'
import { refuse } from './refusal'
import { text } from './values'

export const requests: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists request (userId text, key text, body text, made text, answer text, createTime integer, primary key (userId, key));
    create index if not exists requestAt on request (createTime);
  `)

  api.on(requestApi.settle, ({ userId, body }) => settle(core, userId, text(body.key, 100)))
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
