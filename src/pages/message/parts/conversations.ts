import { computed, shallowReactive, shallowRef } from 'vue'
import { ConversationType, type LocalMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { rong } from '@/common/im'
import { renewGroup } from '@/common/names'
import { dropUnsentTo, recordOf, sendWaiting, unsent } from '@/common/outgoing'
import { markRead, removeConversation } from '@/common/reads'
import { getUserId } from '@/common/session'
import { SQLite } from '@/common/sqlite'

const { GROUP, SYSTEM } = ConversationType

export interface ConversationRow {
  key: string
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
    type,
    target,
    name: (isGroup ? record.groupName : undefined) ?? record.toName,
    avatar: (isGroup ? record.groupAvatar : undefined) ?? record.toAvatar,
    messageType: record.messageType,
    content: record.content,
    sentTime: Number(record.sentTime),
    readCount: record.readCount ?? 0,
  }
}

/** The stored conversations, newest first; several rows of one group are one. */
const readRows = async () => {
  const records = await SQLite.executeSQL<LocalMessage>(
    `SELECT type, groupId, toId, toName, toAvatar, messageType, substr(content, 1, 200) AS content, sentTime FROM tb_chat
      WHERE userId = ? AND messageType <> 'QVT:Message_NoCounted' ORDER BY sentTime DESC, id DESC`,
    [getUserId()],
  )
  const rows = new Map<string, ConversationRow>()
  for (const row of records.map(rowOf)) if (!rows.has(row.key)) rows.set(row.key, row)
  return [...rows.values()]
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

/** A message is what its conversation's row shows, unless a broken connection has delayed it or it has no words. */
const latestOf = (known: ConversationRow | undefined, row: ConversationRow) => {
  const named = known && !row.name ? { name: known.name, avatar: known.avatar } : { name: row.name, avatar: row.avatar }
  const isLatest = !known || (row.sentTime >= known.sentTime && (row.messageType !== 'RC:GrpNtf' || !!row.content))
  return isLatest ? { ...row, ...named } : { ...known, ...named, readCount: row.readCount }
}

/** What is new takes its conversation to its place. Other rows stay the same objects, and need not be drawn again. */
const join = (rows: ConversationRow[], news: ConversationRow[]) => {
  if (!news.length) return rows
  const joined = new Map(rows.map((row) => [row.key, row]))
  for (const row of news) joined.set(row.key, latestOf(joined.get(row.key), row))
  return [...joined.values()].sort((one, other) => other.sentTime - one.sentTime)
}

export const useConversations = () => {
  const list = shallowReactive({ rows: [] as ConversationRow[], isReady: false, error: undefined as unknown })
  let latest = 0
  /** What came while the rows were read. */
  let fresh: ConversationRow[] = []
  /** What was read meanwhile: a count that was asked for before no longer holds. */
  const seen = new Set<string>()

  const countOf = (key: string) => list.rows.find((row) => row.key === key)?.readCount ?? 0
  const change = (key: string, changes: Partial<ConversationRow>) => {
    list.rows = list.rows.map((row) => (row.key === key ? { ...row, ...changes } : row))
  }

  /** What waits for the line leads as well: somebody written to for the first time is found again. */
  const rows = computed(() => {
    const own = unsent.value.filter(({ ownerId }) => ownerId === getUserId())
    const counts = new Map(own.length ? list.rows.map(({ key, readCount }) => [key, readCount]) : [])
    return join(list.rows, own.map((entry) => {
      const row = rowOf(recordOf(entry))
      return { ...row, readCount: counts.get(row.key) ?? 0, state: entry.isRefused ? 'refused' : 'waiting' }
    }))
  })
  void sendWaiting()

  /** A new device doesn't say that there is nothing while the service is still handing its conversations over. */
  const allowEmpty = (isExpecting: boolean) => {
    if (isExpecting) setTimeout(allowEmpty, 5000, false)
    else list.isReady = true
  }

  /** Builds the list anew; the old rows stay until the new ones are there. */
  const getChatList = async () => {
    const request = ++latest
    fresh = []
    seen.clear()
    list.error = undefined
    try {
      const known = new Map(list.rows.map(({ key, readCount }) => [key, readCount]))
      const counting = readCounts().catch(() => known)
      const read = await readRows()
      if (request !== latest) return
      list.rows = join(read.map((row) => ({ ...row, readCount: known.get(row.key) ?? 0 })), fresh)
      list.isReady ||= list.rows.length > 0
      const counts = await counting
      if (request !== latest) return
      allowEmpty(!list.rows.length && counts.size > 0)
      const touched = new Set([...seen, ...fresh.map(({ key }) => key)])
      list.rows = list.rows.map((row) => {
        const readCount = touched.has(row.key) ? row.readCount : (counts.get(row.key) ?? 0)
        return readCount === row.readCount ? row : { ...row, readCount }
      })
    } catch (error) {
      if (request === latest) list.error = error
    }
  }

  /** A message that has just been stored leads the list. */
  const setMsgList = (record: LocalMessage) => {
    const row = rowOf(record)
    // The service could not be asked.
    if (record.readCount === undefined) row.readCount = countOf(row.key) + (Number(record.isMy) ? 0 : 1)
    // It counts notices by their senders, and the record names none of them.
    if (isSystem(row)) row.readCount = 1
    fresh.push(row)
    list.rows = join(list.rows, [row])
    list.isReady = true
  }

  const setRead = ({ type, id }: { type: number; id: Id }) => {
    const key = `${type}-${id}`
    seen.add(key)
    for (const row of fresh) if (row.key === key) row.readCount = 0
    change(key, { readCount: 0 })
  }

  /** Rises when groups may be called otherwise. */
  const asked = shallowRef(0)
  const renewed = new Set<string>()

  /** Asked once for each group that comes into sight. */
  const renew = async ({ key, type, target }: ConversationRow) => {
    if (type !== GROUP || renewed.has(key)) return
    renewed.add(key)
    const found = await renewGroup(target)
    if (found) change(key, found)
    else renewed.delete(key)
  }

  const readAnew = () => {
    renewed.clear()
    asked.value += 1
    return getChatList()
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
  }

  return { list, rows, asked, getChatList, readAnew, setMsgList, setRead, renew, open, remove }
}

export const isSystem = ({ type }: ConversationRow) => type === SYSTEM
