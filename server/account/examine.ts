/*
 * Gives a host one list of applications, drawn from parties and rooms alike, and passes a yes or
 * no on to the kind that the id belongs to.
 */
import { messageApi } from '@/api/messageApi'
import { partyApi } from '@/api/partyApi'
import type { Family } from '../core'
import { decide } from '../party/decide'
import { partyApplications } from '../party/waiting'
import { decideRoom, roomApplications } from '../talk/rooms'
import { paged, text } from '../values'

/** All applications to parties and rooms that are the viewer's to decide, the latest first. */
export const examine: Family = (core) => {
  const { api } = core
  api.on(messageApi.getExamineUser, ({ userId, body }) => {
    // Brought to the shape of the party rows, a numeric createTime and a show() that yields the
    // answer, so that both kinds sort together.
    const rooms = roomApplications(core, userId).map((row) => ({ createTime: Number(row.createTime), show: () => row }))
    const rows = [...partyApplications(core, userId), ...rooms]
    return paged(body, rows.sort((a, b) => b.createTime - a.createTime), ({ show }) => show())
  })

  const decided = (userId: string, id: string, isPassed: boolean) => {
    // The request doesn't say which kind it means: rooms are tried first, and what they don't
    // claim goes to the parties.
    if (!decideRoom(core, userId, id, isPassed)) decide(core, userId, id, isPassed)
  }
  api.on(partyApi.setPartyCheckOK, ({ userId, body }) => decided(userId, text(body.id), true))
  api.on(partyApi.setPartyCheckReject, ({ userId, body }) => decided(userId, text(body.id), false))
}
