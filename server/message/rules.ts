import { settingApi } from '@/api/settingApi'
import type { Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { text } from '../values'

/** What a person can be told of, or not. */
export const rules = [
  'like', 'collect', 'forward', 'follow', 'comment-or-reply', 'party', 'month-end', 'week-end', 'day1', 'hour1', 'minute5',
] as const
export type Rule = (typeof rules)[number]

/** All are on until somebody turns one off. */
export const wantsNotice = (db: Database, userId: string, ruleId: Rule) =>
  !db.one('select 1 from silenced where userId = ? and ruleId = ?', userId, ruleId)

export const notificationRules: Family = ({ api, db }) => {
  db.schema('create table if not exists silenced (userId text, ruleId text, primary key (userId, ruleId))')

  api.on(settingApi.getNotifyRules, ({ userId }) =>
    rules.map((ruleId) => ({ ruleId, state: Number(wantsNotice(db, userId, ruleId)) })))

  api.on(settingApi.flipNotifyRule, ({ userId, body }) => {
    const ruleId = rules.find((known) => known === text(body.ruleId)) ?? refuse('没有这项通知')
    if (!db.run('delete from silenced where userId = ? and ruleId = ?', userId, ruleId)) db.insert('silenced', { userId, ruleId })
  })
}
