import { settingApi } from '@/api/settingApi'
import { longest } from '@contracts/lengths'
import type { Family } from '../core'
import { picturesOf } from '../resources'
import { needed } from '../values'

/** What people want to tell the makers of the app. */
export const feedback: Family = ({ api, db, id, now }) => {
  db.schema(`create table if not exists feedback (
    feedbackId text primary key, userId text, content text, resourceList text, createTime integer
  )`)

  api.on(settingApi.setFeedback, ({ userId, body }) => {
    const content = needed(body.content, '请填写建议内容', longest.note)
    const resourceList = JSON.stringify(picturesOf(body.resourceList))
    db.insert('feedback', { feedbackId: id(), userId, content, resourceList, createTime: now() })
  })
}
