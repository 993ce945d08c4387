import { settingApi } from '@/api/settingApi'
import { userApi } from '@/api/userApi'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { missing, refuse } from '../refusal'
import { paged, text } from '../values'
import { people } from './people'
import { brief, fansNum, findUser } from './user'

/** Whether one person has the other on their blacklist: what that other sends them doesn't arrive. */
export const hasBlocked = (db: Database, userId: string, otherId: string) =>
  !!db.one('select 1 from block where userId = ? and targetId = ?', userId, otherId)

interface Complaint {
  complaintId: string
  /** Where it happened, if at a party. */
  sessionId: string
  content: string
  /** As JSON. */
  resourceList: string
}

/** Somebody reports a person, or what a person has made. */
export const complain = ({ db, id, now }: Core, userId: string, targetId: string, given: Partial<Complaint> = {}) =>
  db.insert('complaint', { complaintId: id(), userId, targetId, createTime: now(), ...given })

/** Whom a person wants to hear nothing of. */
export const blocks: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists block (
      userId text, targetId text, createTime integer, primary key (userId, targetId)
    );
    create table if not exists complaint (
      complaintId text primary key, userId text, targetId text, createTime integer,
      sessionId text default '', content text default '', resourceList text default '[]'
    );
  `)

  const other = (userId: string, given: unknown) => {
    const { userId: target } = findUser(db, text(given)) ?? missing('用户')
    return target === userId ? refuse('不能对自己操作') : target
  }

  api.on(userApi.getUserIsBlack, { open: true }, ({ userId, params }) => ({
    otherBlack: hasBlocked(db, userId, params.id) ? '1' : '0',
    meBlack: hasBlocked(db, params.id, userId) ? '1' : '0',
  }))

  api.on(userApi.setUserCreateBlack, ({ userId, body }) => {
    const target = other(userId, body.id)
    db.run('insert or ignore into block values (?, ?, ?)', userId, target, now())
    db.run('delete from follow where userId = ? and targetId = ?', target, userId)
  })

  api.on(userApi.setUserRemoveBlack, ({ userId, body }) => {
    db.run('delete from block where userId = ? and targetId = ?', userId, text(body.id))
  })

  api.on(settingApi.getBlackList, ({ userId, body }) => {
    const rows = db.all<{ targetId: string }>(
      'select targetId from block where userId = ? order by createTime desc, targetId', userId)
    return paged(body, rows, ({ targetId }) => {
      const user = findUser(db, targetId) ?? missing('用户')
      return { ...brief(user, now()), tag: user.tag, fansNum: fansNum(db, targetId) }
    })
  })

  api.on(userApi.setUserCreateReport, ({ userId, body }) => {
    complain(core, userId, other(userId, body.userId))
  })

  /** Some have had enough of the last resident. */
  core.seed(() => {
    const target = people.at(-1)!.userId
    for (const { userId } of people.slice(1, 6)) {
      db.insert('block', { userId, targetId: target, createTime: now() - 86_400_000 })
      db.run('delete from follow where userId = ? and targetId = ?', target, userId)
    }
  })
}
