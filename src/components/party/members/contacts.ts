import type { Id } from '@contracts/common'
import type { GroupChatRow } from '@contracts/message'
import type { UserRow } from '@contracts/user'
import { myApi } from '@/api/myApi'
import { userApi } from '@/api/userApi'
import { getUserId } from '@/common/session'
import { SQLite } from '@/common/sqlite'

/** A conversation as this device keeps it, with a person (type 1) or in a group (type 3). */
export interface Conversation {
  id: number
  toId: string
  toName: string
  toAvatar: string
  groupId: string
  type: string
  messageType: string
  sentTime: number
  avatar: string
  nickname: string
  groupName?: string
  groupAvatar?: string
}

/** Whoever or whatever something can be sent to. */
export type Contact = Partial<Omit<Conversation, 'groupId'> & Omit<UserRow, 'nickname' | 'avatar'> & GroupChatRow>

export const isGroup = ({ type, toId, userId, groupId }: Contact) => (toId ? Number(type) === 3 : !userId && !!groupId)

/** The person behind a row; nobody behind a group's. */
export const personOf = (row: Contact): Id => (isGroup(row) ? '' : String(row.toId || row.userId || ''))

/** The same person or group has the same name in each list. */
export const keyOf = (row: Contact) => (isGroup(row) ? `group ${row.groupId || row.toId}` : personOf(row))

const named = (row: Conversation): Contact => {
  const { toName, toAvatar } = row
  return { ...row, avatar: toAvatar, nickname: toName, ...(isGroup(row) && { groupName: toName, groupAvatar: toAvatar }) }
}

/** The latest conversations first; a person or group stands there once. */
export const recentContacts = async (withGroups: boolean) => {
  const rows = await SQLite.executeSQL<Conversation>(
    'SELECT *, MAX(sentTime) AS latest FROM tb_chat WHERE type <> ? GROUP BY toId ORDER BY latest DESC', [6])
  return rows
    .filter((row) => row.messageType !== 'QVT:Message_NoCounted' && (withGroups || Number(row.type) === 1))
    .map(named)
}

export const RECENT = 0

/** One page of a tab's list. */
export const readContacts = (tab: number, page: { pageNum: number; pageSize: number }, keyword: string) => {
  const userId = getUserId()
  switch (tab) {
    case 1: return myApi.getMyFollowList({ userId, ...page })
    case 2: return myApi.getMyFansList({ userId, ...page })
    case 3: return userApi.getGroupList({ userId, ...page })
    default: return myApi.searchFriend({ keyword, ...page })
  }
}
