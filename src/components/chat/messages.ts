import { computed, shallowRef, watch } from 'vue'
import { ConversationType, type LocalMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import { fetchOlder as fetchFromService } from '@/common/incoming'
import { readExact } from '@/common/json'
import { recordOf, sendWaiting, unsent } from '@/common/outgoing'
import { getUserId } from '@/common/session'
import { SQLite } from '@/common/sqlite'
import { useEvent } from '@/runtime'

/** The places where a conversation is shown; each hears of new messages by an event of its own. */
const events = {
  private: 'chatPage_Info',
  group: 'groupPage_Info',
  party: 'partyGroupPage_Info',
  talk: 'talkPage_Info',
} as const
export type ChatKind = keyof typeof events

export interface ChatRow extends LocalMessage {
  key: string
  /** The content of a card, read from its text. */
  card?: Record<string, unknown>
  /** How it stands with a message that is not out yet. */
  state?: 'waiting' | 'refused'
}

const rowOf = (record: LocalMessage): ChatRow => {
  const { sentTime, isMy, messageType, content } = record
  const card = messageType.includes('QVT') ? readExact(content) : undefined
  return { ...record, key: `${sentTime}-${isMy}-${messageType}`, card: card as ChatRow['card'] }
}

const pageSize = 10
/** Older ones are read ahead in greater steps. */
const step = 20
/** More rows at once would slow the page; the others of those that were read wait beside it. */
const mostShown = 120

/** One conversation as this device has stored it, in the order in which the service took its messages. */
export const useMessages = (kind: ChatKind, getId: () => Id, onNew: (row: ChatRow) => void) => {
  const isHere = ({ type, toId, groupId }: LocalMessage) =>
    kind === 'private'
      ? Number(type) === ConversationType.PRIVATE && String(toId) === String(getId())
      : !!groupId && String(groupId) === String(getId())

  const stored = shallowRef<ChatRow[]>([])
  const isComplete = shallowRef(false)
  const own = computed(() =>
    unsent.value.filter(({ ownerId }) => ownerId === getUserId()).flatMap((entry): ChatRow[] => {
      const record = recordOf(entry)
      if (!isHere(record)) return []
      return [{ ...rowOf(record), key: entry.messageUId, state: entry.isRefused ? 'refused' : 'waiting' }]
    }))
  const messageList = computed(() => {
    const oldest = isComplete.value ? undefined : stored.value[0]
    // Above the oldest one shown there are others still to be read.
    const among = own.value.filter(({ sentTime }) => !oldest || sentTime > oldest.sentTime)
    return among.length ? [...stored.value, ...among].sort((one, other) => one.sentTime - other.sentTime) : stored.value
  })
  watch(own, (rows, before) => {
    const known = new Set(before.map(({ key }) => key))
    const added = rows.find(({ key }) => !known.has(key))
    if (added) onNew(added)
  })
  void sendWaiting()

  let reading: Promise<number> | undefined
  /** Before that time others may lie with the service; undefined once it has none. */
  let rest: { before?: number } | undefined = {}
  let fetching: Promise<boolean> | undefined
  /** Where the rows on the screen begin. */
  const first = shallowRef(0)
  const shown = computed(() => messageList.value.slice(first.value, first.value + mostShown))
  const hasNewer = () => first.value + mostShown < messageList.value.length

  const of = kind === 'private' ? "toId = ? AND type = '1'" : "groupId = ? AND type <> '1'"

  const read = async () => {
    const [id, oldest] = [getId(), stored.value[0]]
    const size = oldest ? step : pageSize
    const before = oldest ? 'AND (sentTime, id) < (?, ?)' : ''
    const found = await SQLite.executeSQL<LocalMessage>(
      `SELECT * FROM tb_message WHERE userId = ? AND ${of} ${before} ORDER BY sentTime DESC, id DESC LIMIT ${size}`,
      [getUserId(), id, ...(oldest ? [oldest.sentTime, oldest.id ?? Number.MAX_SAFE_INTEGER] : [])],
    )
    if (id !== getId()) return 0
    const known = new Set(stored.value.map(({ key }) => key))
    const rows = found.reverse().map(rowOf).filter(({ key }) => !known.has(key))
    stored.value = [...rows, ...stored.value]
    isComplete.value = !rest && found.length < size
    return rows.length
  }

  /** Reads the next older messages; resolves with how many there were. */
  const readOlder = () =>
    (reading ??= read().finally(() => {
      reading = undefined
    }))

  const fetch = async () => {
    while (rest) {
      const id = getId()
      const type = kind === 'private' ? ConversationType.PRIVATE : ConversationType.GROUP
      const before = await fetchFromService(type, String(id), rest.before ?? stored.value[0]?.sentTime)
      if (id !== getId()) return false
      rest = before ? { before } : undefined
      if (await readOlder()) return true
    }
    return false
  }

  /** Reads on where this device has no more; resolves with whether there was anything. New messages don't wait for it. */
  const fetchOlder = () =>
    (fetching ??= fetch().finally(() => {
      fetching = undefined
    }))

  /** The rows on the screen move towards older ones; resolves with whether there were any. */
  const showOlder = async () => {
    if (!first.value) return !isComplete.value && (await readOlder()) > 0
    first.value = Math.max(0, first.value - step)
    return true
  }

  const showNewer = (count = step) => {
    first.value = Math.max(first.value, Math.min(first.value + count, messageList.value.length - mostShown))
  }

  /** Messages that were delayed by a broken connection take their place among the others. */
  const join = (record: LocalMessage) => {
    // What is being read may hold it, or end just before it.
    if (reading) return void reading.catch(() => {}).then(() => join(record))
    const row = rowOf(record)
    const list = stored.value
    if (list.some(({ key }) => key === row.key)) {
      // It has come again with names that were missing.
      stored.value = list.map((one) => (one.key === row.key ? { ...one, toName: row.toName, toAvatar: row.toAvatar, content: row.content } : one))
      return
    }
    let place = list.length
    while (place && list[place - 1]!.sentTime > row.sentTime) place--
    // Above the oldest one shown there are others still to be read, and it comes with them.
    const isShown = place > 0 || !list.length || isComplete.value
    if (isShown) stored.value = [...list.slice(0, place), row, ...list.slice(place)]
    if (place < first.value) first.value++
    onNew(row)
  }

  useEvent<{ init: string; data: LocalMessage }>(events[kind], ({ init, data }) => {
    if ((init.endsWith('message') || init === 'party-group') && isHere(data)) join(data)
  })

  /** While this window had no connection, or was put aside, another one may have stored what came. */
  useEvent('chatConnected', async () => {
    const newest = stored.value.at(-1)
    if (!newest) return
    const found = await SQLite.executeSQL<LocalMessage>(
      `SELECT * FROM tb_message WHERE userId = ? AND ${of} AND sentTime > ? ORDER BY sentTime`, [getUserId(), getId(), newest.sentTime],
    ).catch(() => [])
    for (const record of found) if (isHere(record)) join(record)
  })

  return { messageList, first, shown, hasNewer, isComplete, readOlder, fetchOlder, showOlder, showNewer, join }
}
