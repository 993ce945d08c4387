import { messageApi } from '@/api/messageApi'
import type { Family } from '../core'
import { partyApplications } from '../party/waiting'
import { roomApplications } from '../talk/rooms'
import { paged } from '../values'

/** All applications that are the viewer's to decide, the latest first. */
export const examine: Family = (core) => {
  core.api.on(messageApi.getExamineUser, ({ userId, body }) => {
    const rooms = roomApplications(core, userId).map((row) => ({ createTime: Number(row.createTime), show: () => row }))
    const rows = [...partyApplications(core, userId), ...rooms]
    return paged(body, rows.sort((a, b) => b.createTime - a.createTime), ({ show }) => show())
  })
}
