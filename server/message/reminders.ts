import { messageApi } from '@/api/messageApi'
import { table } from '@/runtime/table'
import type { Core, Family } from '../core'
import { hasBlocked } from '../user/blocks'
import { relationship, findUser } from '../user/user'
import { paged } from '../values'
import { unreadNotices } from './official'

/** The three lists of the message tab that tell what others did; each deed is in one of them. */
type List = 'fans' | 'comment' | 'remind'

const listOf = (targetType: string, action: string): List => {
  if (targetType === 'user' && action === 'follow') return 'fans'
  return action === 'comment' && (targetType === 'party' || targetType === 'user') ? 'comment' : 'remind'
}

export interface Reminder {
  /** Whom it tells. */
  userId: string
  senderId: string
  targetType: string
  action: string
  targetId: string
  content: string
  targetCover?: string
  /** Further ids that its page needs, beside that of the target. */
  extra?: Record<string, string>
  createTime?: number
  /** A new deed each time, such as an application made again. */
  isNew?: boolean
}

const DAY = 24 * 3_600_000

type Row = Omit<Required<Reminder>, 'extra' | 'isNew'> & { reminderId: string; extra: string }

/** What the pages that open call the target's own id. */
const targetNames = table<string>({
  'party': 'partyId', 'party-session': 'partyId', 'talk-group': 'talkId', 'community': 'communityId', 'site': 'siteId',
})

/** All ids that a reminder's page or a push can ask for, as JSON. */
export const idsOf = ({ targetType, targetId, extra = {} }: Reminder) => {
  const name = targetNames[targetType]
  return JSON.stringify(name ? { [name]: targetId, ...extra } : extra)
}

/** Tells somebody what another person did; the same deed is told once, one's own never. */
export const remind = ({ db, id, now }: Core, reminder: Reminder) => {
  const { isNew = false, ...given } = reminder
  const { userId, senderId, targetType, action, targetId } = given
  if (userId === senderId) return
  // Decisions reach everybody; likes and the like not from whom somebody wants to hear nothing.
  if (!isNew && hasBlocked(db, userId, senderId)) return
  const createTime = given.createTime ?? now()
  // What it says may have been corrected.
  const isKnown = !isNew && db.run(`update reminder set content = ? where userId = ? and senderId = ? and targetType = ?
    and action = ? and targetId = ?`, given.content, userId, senderId, targetType, action, targetId)
  if (isKnown) return
  db.insert('reminder', {
    reminderId: id(), list: listOf(targetType, action), targetCover: '', ...given, extra: idsOf(reminder), createTime,
    // The demo world's past has been read.
    isRead: Number(createTime < now() - DAY),
  })
}

export const reminders: Family = ({ api, db }) => {
  db.schema(`
    create table if not exists reminder (
      reminderId text primary key, userId text, list text, senderId text, targetType text, action text, targetId text,
      content text, targetCover text, extra text, isRead integer, createTime integer
    );
    create index if not exists reminderOf on reminder (userId, list);
  `)

  const unread = (userId: string, list: List) =>
    db.one<{ n: number }>('select count(*) n from reminder where userId = ? and list = ? and isRead = 0', userId, list)!.n

  api.on(messageApi.getInfoCount, ({ userId }) => ({
    fansRemindNoReadCount: unread(userId, 'fans'),
    commentRemindNoReadCount: unread(userId, 'comment'),
    noticeNoReadCount: unreadNotices(db, userId),
    remindNoReadCount: unread(userId, 'remind'),
  }))

  const lists = {
    fans: [messageApi.getFansList, messageApi.setFansRead],
    comment: [messageApi.getCommentList, messageApi.setCommentRead],
    remind: [messageApi.getRemindList, messageApi.setRemindRead],
  } as const
  for (const [list, [read, markRead]] of Object.entries(lists)) {
    api.on(read, ({ userId, body }) => {
      const rows = db.all<Row>(
        'select * from reminder where userId = ? and list = ? order by createTime desc, reminderId desc', userId, list)
      return paged(body, rows, ({ senderId, targetType, action, targetId, content, targetCover, extra, createTime }) => ({
        talkId: targetType === 'talk-group' ? targetId : '',
        senderId, targetType, action, targetId, content, targetCover, extra, createTime,
        nickname: findUser(db, senderId)?.nickname ?? 'Velmora小助手',
        relationship: relationship(db, userId, senderId),
      }))
    })
    api.on(markRead, ({ userId }) => {
      db.run('update reminder set isRead = 1 where userId = ? and list = ?', userId, list)
    })
  }
}
