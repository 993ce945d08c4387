import { settingApi } from '@/api/settingApi'
import { table } from '@/runtime/table'
import type { Family } from '../core'
import type { Database } from '../database'
import { refuse } from '../refusal'
import { text } from '../values'

/** What a person can be told of, or not. */
export const rules = [
  'like', 'collect', 'forward', 'follow', 'comment-or-reply', 'party', 'month-end', 'week-end', 'day1', 'hour1', 'minute5',
] as const
export type Rule = (typeof rules)[number]

const byAction = table<Rule>({
  like: 'like', collect: 'collect', forward: 'forward', question: 'comment-or-reply', reply: 'comment-or-reply', comment: 'comment-or-reply',
})

/** Which rule a notice falls under; some can't be turned off. */
export const ruleOf = (targetType: string, action: string): Rule | undefined => {
  if (targetType === 'schedule') return rules.find((rule) => rule === action)
  if (targetType === 'user' && action === 'follow') return 'follow'
  if (byAction[action]) return byAction[action]
  return targetType === 'party' || targetType === 'party-session' ? 'party' : undefined
}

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
