import type { Core } from '../core'
import { missing, refuse } from '../refusal'

/** Several communities under one roof. */
export interface Site {
  siteId: string
  /** The owner. */
  userId: string
  name: string
  avatar: string
  website: string
  createTime: number
}

export const findSite = ({ db }: Core, siteId: string) =>
  db.one<Site>('select * from site where siteId = ?', siteId) ?? missing('站点')

/** Every call that changes a site, or reads what only its owner may, begins here. */
export const ownedSite = (core: Core, siteId: string, userId: string) => {
  const site = findSite(core, siteId)
  return site.userId === userId ? site : refuse('仅站长可操作', { code: 403 })
}
