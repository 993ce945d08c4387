import { computed, reactive } from 'vue'
import { ConversationType, type LocalMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { messageApi } from '@/api/messageApi'
import { userApi } from '@/api/userApi'
import { rong } from '@/common/im'
import { dropUnsentTo, recordOf, sendWaiting, unsent } from '@/common/outgoing'
import { markRead, removeConversation } from '@/common/reads'
import { getUserId } from '@/common/session'
import { SQLite } from '@/common/sqlite'

const { PRIVATE, GROUP, SYSTEM } = ConversationType

export interface ConversationRow {
  key: string
  /** Its row in the database; a message that has just come knows none. */
  id?: number
  type: number
  /** Whom or which group it is with. */
  target: Id
  name: string
  avatar: string
  messageType: string
  content: string
  sentTime: number
  readCount: number
  /** Its latest message is not out yet. */
  state?: 'waiting' | 'refused'
}

const rowOf = (record: LocalMessage): ConversationRow => {
  const type = Number(record.type)
  const isGroup = type === GROUP
  const target = String(isGroup ? record.groupId : record.toId)
  return {
    key: `${type}-${target}`,
    id: record.id,
    type,
    target,
    name: (isGroup && record.groupName) || record.toName,
    avatar: (isGroup && record.groupAvatar) || record.toAvatar,
    messageType: record.messageType,
    content: record.content,
    sentTime: Number(record.sentTime),
    readCount: record.readCount ?? 0,
  }
}

/** The latest of the stored conversations, newest first; several rows of one group are one. */
const readRows = async (count: number) => {
  const records = await SQLite.executeSQL<LocalMessage>(
    "SELECT * FROM tb_chat WHERE userId = ? AND messageType <> 'QVT:Message_NoCounted' ORDER BY sentTime DESC, id DESC LIMIT ?",
    [getUserId(), count],
  )
  const rows = new Map<string, ConversationRow>()
  for (const row of records.map(rowOf)) if (!rows.has(row.key)) rows.set(row.key, row)
  return { rows: [...rows.values()], hasMore: records.length === count }
}

/** What isn't read, by conversation. All system notices together count as one. */
const readCounts = async () => {
  const counts = new Map<string, number>()
  for (const { type, targetId, unreadMessageCount } of await rong.getChatList()) {
    if (type !== SYSTEM) counts.set(`${type}-${targetId}`, unreadMessageCount)
    else if (unreadMessageCount) counts.set(`${SYSTEM}-${SYSTEM}`, 1)
  }
  return counts
}

/** How many more are shown when the end of the list comes near. */
const step = 50

export const useConversations = () => {
  const list = reactive({ rows: [] as ConversationRow[], isReady: false, error: undefined as unknown })
  /** Names and pictures as they are now, by conversation. */
  const faces = new Map<string, Pick<ConversationRow, 'name' | 'avatar'>>()
  let latest = 0
  let wanted = step
  let hasMore = false
  /** What came while the rows were read. */
  let fresh: ConversationRow[] = []
  /** What was read meanwhile: a count that was asked for before no longer holds. */
  const seen = new Set<string>()

  /** Each message brings its writer's name, unless that could not be read. */
  const isNamed = ({ type, name }: ConversationRow) => type === PRIVATE && !!name
  const dress = (row: ConversationRow) => (isNamed(row) ? row : { ...row, ...faces.get(row.key) })

  /** A message leads the list, unless a broken connection has delayed it, and is what its row shows if it has words. */
  const lead = (rows: ConversationRow[], row: ConversationRow) => {
    const known = rows.find(({ key }) => key === row.key)
    const isLatest = !known || (row.sentTime >= known.sentTime && (row.messageType !== 'RC:GrpNtf' || !!row.content))
    const next = isLatest ? dress(row) : { ...known, readCount: row.readCount, ...(row.name && { name: row.name, avatar: row.avatar }) }
    const others = rows.filter(({ key }) => key !== row.key)
    const newer = others.filter(({ sentTime }) => sentTime > next.sentTime).length
    return [...others.slice(0, newer), next, ...others.slice(newer)]
  }

  /** What waits for the line leads as well: somebody written to for the first time is found again. */
  const rows = computed(() =>
    unsent.value.filter(({ ownerId }) => ownerId === getUserId()).reduce((rows, entry) => {
      const row = rowOf(recordOf(entry))
      const readCount = rows.find(({ key }) => key === row.key)?.readCount ?? 0
      return lead(rows, { ...row, readCount, state: entry.isRefused ? 'refused' : 'waiting' })
    }, list.rows))
  void sendWaiting()

  const show = (rows: ConversationRow[]) => {
    list.rows = fresh.reduce(lead, rows.map(dress))
    list.isReady ||= list.rows.length > 0
  }

  /** A new device doesn't say that there is nothing while the service is still handing its conversations over. */
  const allowEmpty = (isExpecting: boolean) => {
    if (isExpecting) setTimeout(allowEmpty, 5000, false)
    else list.isReady = true
  }

  const readFaces = async (isAnew: boolean) => {
    const options = { custom: { silent: true } }
    const missing = rows.value.filter((row) => !isNamed(row) && (isAnew || !faces.has(row.key)))
    const readGroup = async ({ key, target }: ConversationRow) => {
      const { name, groupAvatar: avatar } = await messageApi.getGroupInfo(target, options)
      faces.set(key, { name, avatar })
    }
    const readPeople = async (ids: Id[]) => {
      if (!ids.length) return
      const people = await userApi.getUserAvatarList(ids.join(','), options)
      for (const { userId, nickname: name, avatar } of people) faces.set(`${PRIVATE}-${userId}`, { name, avatar })
    }
    // One that is gone keeps its stored name.
    await Promise.allSettled([
      ...missing.filter(({ type }) => type === GROUP).map(readGroup),
      readPeople(missing.filter(({ type }) => type === PRIVATE).map(({ target }) => target)),
    ])
    list.rows = list.rows.map(dress)
  }

  /** Builds the list anew; the old rows stay until the new ones are there. */
  const getChatList = async (isAnew = false) => {
    const request = ++latest
    fresh = []
    seen.clear()
    list.error = undefined
    try {
      const known = new Map(list.rows.map(({ key, readCount }) => [key, readCount]))
      const counting = readCounts().catch(() => known)
      const read = await readRows(wanted)
      if (request !== latest) return
      hasMore = read.hasMore
      show(read.rows.map((row) => ({ ...row, readCount: known.get(row.key) ?? 0 })))
      const counts = await counting
      if (request !== latest) return
      allowEmpty(!list.rows.length && counts.size > 0)
      const touched = new Set([...seen, ...fresh.map(({ key }) => key)])
      for (const row of list.rows) if (!touched.has(row.key)) row.readCount = counts.get(row.key) ?? 0
      await readFaces(isAnew)
    } catch (error) {
      if (request === latest) list.error = error
    }
  }

  const showMore = async () => {
    if (!hasMore) return
    hasMore = false
    wanted += step
    await getChatList()
  }

  /** A message that has just been stored leads the list. */
  const setMsgList = (record: LocalMessage) => {
    const row = rowOf(record)
    const known = list.rows.find(({ key }) => key === row.key)?.readCount ?? 0
    // The service could not be asked.
    if (record.readCount === undefined) row.readCount = known + (Number(record.isMy) ? 0 : 1)
    // It counts notices by their senders, and the record names none of them.
    if (isSystem(row)) row.readCount = 1
    fresh.push(row)
    list.rows = lead(list.rows, row)
    list.isReady = true
  }

  const setRead = ({ type, id }: { type: number; id: Id }) => {
    const key = `${type}-${id}`
    seen.add(key)
    for (const row of [...list.rows, ...fresh]) if (row.key === key) row.readCount = 0
  }

  const readSystem = async () => {
    const notices = await SQLite.executeSQL<{ toId: Id }>('SELECT DISTINCT toId FROM tb_system_message ORDER BY id DESC')
    for (const { toId } of notices) void markRead(SYSTEM, toId)
    void rong.setSystemCancelRead().catch(() => {})
  }

  const open = async (row: ConversationRow) => {
    void markRead(row.type, row.target)
    if (row.type === SYSTEM) await readSystem()
  }

  /** Gone from this device at once; from the service when that can be reached. */
  const remove = async ({ key, type, target }: ConversationRow) => {
    void removeConversation(type, target)
    if (type === SYSTEM) await readSystem()
    await dropUnsentTo(type, target)
    await SQLite.deleteConversation(type, target)
    list.rows = list.rows.filter((row) => row.key !== key)
    fresh = fresh.filter((row) => row.key !== key)
    if (hasMore) void getChatList()
  }

  return { list, rows, getChatList, showMore, setMsgList, setRead, open, remove }
}

export const isSystem = ({ type }: ConversationRow) => type === SYSTEM
