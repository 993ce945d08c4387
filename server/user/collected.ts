import type { Core } from '../core'
import type { Database } from '../database'

/** What a person keeps. An article is a "dynamic" here. */
export type Collectible = 'party' | 'talk-group' | 'dynamic'

/** Sets the mark or takes it back; answers whether it is set now. */
export const toggleMark = ({ db, now }: Core, userId: string, sourceType: Collectible, sourceId: string) => {
  const sql = 'delete from collect where userId = ? and sourceType = ? and sourceId = ?'
  if (db.run(sql, userId, sourceType, sourceId)) return false
  db.insert('collect', { userId, sourceType, sourceId, createTime: now() })
  return true
}

export const hasCollected = (db: Database, userId: string, sourceType: Collectible, sourceId: string) =>
  !!db.one('select 1 from collect where userId = ? and sourceType = ? and sourceId = ?', userId, sourceType, sourceId)

export const collectNum = (db: Database, sourceType: Collectible, sourceId: string) =>
  db.one<{ n: number }>('select count(*) n from collect where sourceType = ? and sourceId = ?', sourceType, sourceId)!.n

/** Whether anybody else keeps one of these or has passed it on in a post: they did so for what they saw. */
export const isTakenUp = (db: Database, maker: string, ...ids: string[]) =>
  !!db.one(`select 1 from (select userId, sourceId id from collect union all select userId, targetId from dynamic)
    where userId <> ? and id in (select value from json_each(?))`, maker, JSON.stringify(ids))
