import type { LocalMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { messageApi } from '@/api/messageApi'
import { userApi } from '@/api/userApi'
import { bus } from '@/runtime'
import { announce } from './outgoing'
import { together } from './reading'
import { getUserId } from './session'
import { SQLite } from './sqlite'

/** How a person or a group is shown among the conversations. */
export interface Party {
  name: string
  avatar: string
}

const silent = { custom: { silent: true } }

const readPeople = together((ids) => userApi.getUserAvatarList(ids.join(','), silent), ({ userId }) => userId)

/** Many are asked for together, as when a new device is given all its conversations; nothing for somebody who is gone. */
export const readPerson = async (id: Id): Promise<Party | undefined> => {
  const person = await readPeople(id)
  return person && { name: person.nickname, avatar: person.avatar }
}

export const readGroup = async (id: Id): Promise<Party> => {
  const { name, groupAvatar: avatar } = await messageApi.getGroupInfo(id, silent)
  return { name, avatar }
}

/** A group may be called otherwise since its last message; from now on also on this device. One that is gone keeps its stored name. */
export const renewGroup = async (id: Id) => {
  const userId = getUserId()
  const found = await readGroup(id).catch(() => undefined)
  if (!found || userId !== getUserId()) return undefined
  await SQLite.executeSQL("UPDATE tb_chat SET toName = ?, toAvatar = ? WHERE userId = ? AND groupId = ? AND type = '3'",
    [found.name, found.avatar, userId, id])
  return found
}

const nameless = "userId = ? AND toName = '' AND (type = '1' OR type = '3' AND isMy = 0)"

const complete = async () => {
  const userId = getUserId()
  const groups = await SQLite.executeSQL<{ id: Id }>("SELECT groupId AS id FROM tb_chat WHERE userId = ? AND toName = '' AND type = '3'", [userId])
  const renewed = await Promise.all(groups.map(({ id }) => renewGroup(id)))
  // Whoever wrote longer ago has most likely written since, or is gone.
  const found = await SQLite.executeSQL<{ id: Id }>(
    `SELECT toId AS id FROM (SELECT * FROM tb_message ORDER BY sentTime DESC LIMIT 500) WHERE ${nameless}
      UNION SELECT toId FROM tb_chat WHERE userId = ? AND toName = '' AND type = '1'`,
    [userId, userId],
  )
  const people = await Promise.all(found.map(async ({ id }) => ({ id, ...(await readPerson(id)) })))
  const known = people.filter(({ name }) => name)
  for (const { id, name = '', avatar = '' } of known) {
    if (userId !== getUserId()) return
    const records = await SQLite.executeSQL<LocalMessage>(`SELECT * FROM tb_message WHERE toId = ? AND ${nameless}`, [id, userId])
    await SQLite.executeSQL(`UPDATE tb_message SET toName = ?, toAvatar = ? WHERE toId = ? AND ${nameless}`, [name, avatar, id, userId])
    await SQLite.executeSQL("UPDATE tb_chat SET toName = ?, toAvatar = ? WHERE userId = ? AND toId = ? AND type = '1'", [name, avatar, userId, id])
    for (const record of records) announce({ ...record, toName: name, toAvatar: avatar })
  }
  if (known.length || renewed.some(Boolean)) bus.emit('messagePage_Info', { init: 'update', data: '' })
}

let timer: ReturnType<typeof setTimeout> | undefined

/** Whoever's name could not be read when their message came is named as soon as the backend can tell. */
export const completeNames = (wait = 0) => {
  clearTimeout(timer)
  timer = setTimeout(() => void complete().catch(() => completeNames(Math.max(10_000, wait * 2))), wait)
}
