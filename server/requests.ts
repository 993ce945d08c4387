import { requestApi } from '@/api/requestApi'
import type { Family } from './core'
import { settle } from './once'
import { text } from './values'

export const requests: Family = (core) => {
  const { api, db } = core
  db.schema(`
    create table if not exists request (userId text, key text, body text, made text, answer text, createTime integer, primary key (userId, key));
    create index if not exists requestAt on request (createTime);
  `)

  api.on(requestApi.settle, ({ userId, body }) => settle(core, userId, text(body.key, 100)))
}
