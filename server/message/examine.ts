import { messageApi } from '@/api/messageApi'
import type { Family } from '../core'
import { partyApplications } from '../party/waiting'
import { paged } from '../values'

/** All applications that are the viewer's to decide, the latest first. */
export const examine: Family = (core) => {
  core.api.on(messageApi.getExamineUser, ({ userId, body }) => {
    const rows = partyApplications(core, userId)
    return paged(body, rows.sort((a, b) => b.createTime - a.createTime), ({ show }) => show())
  })
}
