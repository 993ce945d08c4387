import type { HiddenTime } from '@contracts/site'
import type { Core } from '../core'
import type { Condition } from '../database'

/** What a site's owner has set on something that stands in it. */
export type SiteMark = 'hidden' | 'recommend' | 'top'
export type SiteKind = 'dynamic' | 'party' | 'talk' | 'community'

export interface SiteMarkRow {
  siteId: string
  mark: SiteMark
  targetType: SiteKind
  targetId: string
  weight: number
  timeType: HiddenTime
  /** 0 for what stays hidden. */
  expireTime: number
  createTime: number
}

export const siteMarkSchema = `
  create table if not exists siteMark (
    siteId text, mark text, targetType text, targetId text, weight integer default 0, timeType text default 'forever',
    expireTime integer default 0, createTime integer, primary key (siteId, mark, targetType, targetId)
  )
`

/** Whether something is marked in a site, for a query that then takes the site and the time. */
const withSiteMark = (mark: SiteMark, id: string) => `exists (select 1 from siteMark where siteMark.siteId = ? and targetId = ${id}
  and mark = '${mark}' and (expireTime = 0 or expireTime > ?))`

/** Which posts a site shows to everybody. */
export const sitePosts = ({ now }: Core, siteId: string, onlyRecommended = false): Condition[] => [
  ['communityId in (select communityId from siteCommunity where siteId = ?)', siteId],
  ['publicShowState = 1'],
  [`not ${withSiteMark('hidden', 'dynamicId')}`, siteId, now()],
  ...(onlyRecommended ? [[withSiteMark('recommend', 'dynamicId'), siteId, now()] as Condition] : []),
]

/** Content can move, and a community be dismissed: what has left the site is no longer marked there. */
const standsThere = ['dynamic', 'party', 'talk', 'community'].map((kind) => `targetType = '${kind}' and exists (
  select 1 from ${kind} join siteCommunity using (communityId) where ${kind}Id = siteMark.targetId and siteCommunity.siteId = siteMark.siteId)`).join(' or ')

/** In their order; what was hidden for a time that has run out isn't any more. */
export const siteMarks = ({ db, now }: Core, siteId: string, mark: SiteMark) =>
  db.all<SiteMarkRow>(`select * from siteMark where siteId = ? and mark = ? and (expireTime = 0 or expireTime > ?) and (${standsThere})
    order by weight, createTime desc, targetId desc`, siteId, mark, now())

export const marked = (core: Core, siteId: string, mark: SiteMark, kind: SiteKind) =>
  new Set(siteMarks(core, siteId, mark).filter(({ targetType }) => targetType === kind).map(({ targetId }) => targetId))

/** Sets a mark or takes it away; answers whether it is set now. */
export const flipSiteMark = (core: Core, siteId: string, mark: SiteMark, targetType: SiteKind, targetId: string) => {
  const { db, now } = core
  const isSet = marked(core, siteId, mark, targetType).has(targetId)
  db.run('delete from siteMark where siteId = ? and mark = ? and targetType = ? and targetId = ?', siteId, mark, targetType, targetId)
  if (isSet) return 0
  const first = db.one<{ weight: number | null }>('select min(weight) weight from siteMark where siteId = ? and mark = ?', siteId, mark)!
  db.insert('siteMark', { siteId, mark, targetType, targetId, weight: (first.weight ?? 1) - 1, createTime: now() })
  return 1
}
