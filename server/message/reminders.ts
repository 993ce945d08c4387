import { messageApi } from '@/api/messageApi'
import type { Core, Family } from '../core'
import { relationship, findUser } from '../user/user'
import { paged } from '../values'

/** The three lists of the message tab that tell what others did. */
type List = 'fans' | 'comment' | 'remind'

export interface Reminder {
  /** Whom it tells. */
  userId: string
  senderId: string
  targetType: string
  action: string
  targetId: string
  content: string
  targetCover?: string
  /** Further ids that its page needs. */
  extra?: Record<string, string>
  createTime?: number
  /** A new deed each time, such as an application made again. */
  isNew?: boolean
}

type Row = Omit<Required<Reminder>, 'extra' | 'isNew'> & { extra: string }

/** Tells somebody what another person did; the same deed is told once, one's own never. */
export const remind = ({ db, id, now }: Core, { extra = {}, isNew = false, ...given }: Reminder, list: List = 'remind') => {
  const { userId, senderId, targetType, action, targetId } = given
  if (userId === senderId) return
  const known = !isNew && db.one(`select 1 from reminder where userId = ? and senderId = ? and targetType = ? and action = ?
    and targetId = ?`, userId, senderId, targetType, action, targetId)
  if (known) return
  const row = { targetCover: '', ...given, extra: JSON.stringify(extra) }
  db.insert('reminder', { reminderId: id(), list, isRead: 0, createTime: now(), ...row })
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
    noticeNoReadCount: 0,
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
        senderId, targetType, action, targetId, content, targetCover, extra, createTime,
        nickname: findUser(db, senderId)?.nickname ?? '',
        relationship: relationship(db, userId, senderId),
      }))
    })
    api.on(markRead, ({ userId }) => {
      db.run('update reminder set isRead = 1 where userId = ? and list = ?', userId, list)
    })
  }
}
