import { myApi } from '@/api/myApi'
import type { Core, Family } from '../core'
import { findParty } from '../party/party'
import { refuse } from '../refusal'
import { text } from '../values'
import { findDynamic } from './dynamic'

/** Marks something as collected, or takes the mark back; answers whether it is marked now. */
export const toggleCollect = ({ db, now }: Core, userId: string, sourceType: string, sourceId: string) => {
  const sql = 'delete from collect where userId = ? and sourceType = ? and sourceId = ?'
  if (db.run(sql, userId, sourceType, sourceId)) return false
  db.insert('collect', { userId, sourceType, sourceId, createTime: now() })
  return true
}

/** Favourites of every kind. */
export const collect: Family = (core) => {
  core.api.on(myApi.setCollect, ({ userId, body }) => {
    const id = text(body.sourceId)
    const type = text(body.sourceType)
    // Cards collect an article as a post, the list of favourites knows it as an article: one mark.
    if (type === 'dynamic' || type === 'article') toggleCollect(core, userId, 'dynamic', findDynamic(core.db, userId, id).dynamicId)
    else if (type === 'party') toggleCollect(core, userId, 'party', findParty(core.db, id).partyId)
    else refuse('无法收藏')
  })
}
