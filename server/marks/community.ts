import type { Core } from '../core'
import { refuse } from '../refusal'

/** What managers have set on something that stands in their community. */
export type Mark = 'hidden' | 'recommend' | 'notice' | 'top'
export type Marked = 'dynamic' | 'party' | 'talk' | 'community' | 'link'

export interface MarkRow {
  communityId: string
  mark: Mark
  targetType: Marked
  targetId: string
  /** The order of what is pinned; the lowest comes first. */
  weight: number
  /** 0 for a notice that the community's home leaves out. */
  isShown: number
  createTime: number
}

export const markSchema = `
  create table if not exists communityMark (
    communityId text, mark text, targetType text, targetId text, weight integer default 0, isShown integer default 1,
    createTime integer, primary key (communityId, mark, targetType, targetId)
  );
  create index if not exists communityMarkOn on communityMark (targetId, mark);
`

/** For SQL: whether what a column names has a mark. */
export const withMark = (mark: Mark, column: string) =>
  `exists (select 1 from communityMark where communityMark.targetId = ${column} and mark = '${mark}')`

/** In their order; of those with the same place the latest first. */
export const marksOf = ({ db }: Core, communityId: string, mark: Mark) =>
  db.all<MarkRow>('select * from communityMark where communityId = ? and mark = ? order by weight, createTime desc, targetId desc', communityId, mark)

const place = 'communityId = ? and mark = ? and targetType = ? and targetId = ?'

export const hasMark = ({ db }: Core, communityId: string, mark: Mark, targetType: Marked, targetId: string) =>
  Number(!!db.one(`select 1 from communityMark where ${place}`, communityId, mark, targetType, targetId))

/** Sets a mark or takes it away; answers whether it is set now. */
export const flipMark = (core: Core, communityId: string, mark: Mark, targetType: Marked, targetId: string) => {
  const { db, now } = core
  if (db.run(`delete from communityMark where ${place}`, communityId, mark, targetType, targetId)) return 0
  const first = db.one<{ weight: number | null }>('select min(weight) weight from communityMark where communityId = ? and mark = ?', communityId, mark)!
  db.insert('communityMark', { communityId, mark, targetType, targetId, weight: (first.weight ?? 1) - 1, createTime: now() })
  return 1
}

/** Whose it is; refused where it doesn't stand in this community. */
export const authorIn = ({ db }: Core, communityId: string, type: 'dynamic' | 'party' | 'talk', targetId: string) =>
  db.one<{ userId: string }>(`select userId from ${type} where ${type}Id = ? and communityId = ?`, targetId, communityId)?.userId ??
  refuse('社群内没有该内容')
