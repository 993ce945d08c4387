import { communityApi } from '@/api/communityApi'
import { settingApi } from '@/api/settingApi'
import type { Named } from '@contracts/common'
import { longest } from '@contracts/lengths'
import type { Family } from '../core'
import { missing, refuse } from '../refusal'
import { needed, text } from '../values'
import { people } from './people'

type Use = 'party' | 'community'

const communityTags = [
  ['主题', '户外 运动 桌游 读书 音乐 电影 美食 摄影 手作 公益'],
  ['氛围', '轻松 有深度 热闹 新人友好 一起学习'],
  ['成员', '同城 上班族 学生 自由职业 宝爸宝妈 独居青年'],
].map(([name, children]) => ({ name: name!, children: children!.split(' ').map((tag) => ({ name: tag, type: 'system' })) }))

/** Tags that people have made for their parties and communities. */
export const ownTags: Family = (core) => {
  const { api, db, seed } = core
  db.schema('create table if not exists ownTag (id text primary key, userId text, use text, name text, unique (userId, use, name))')

  const listed = (userId: string, use: Use) =>
    db.all<Named>('select id, name from ownTag where userId = ? and use = ? order by rowid', userId, use)

  const create = (userId: string, use: Use, given: unknown, id = core.id()) => {
    // A party keeps the names of its tags joined by ",".
    const name = needed(given, '请输入标签内容').replaceAll(',', '，')
    if ([...name].length > longest.tag) refuse(`标签最长${longest.tag}字符`)
    if (listed(userId, use).some((tag) => tag.name === name)) refuse('标签已存在')
    db.insert('ownTag', { id, userId, use, name })
  }

  const exists = (id: string) => db.one('select 1 from ownTag where id = ?', id)

  const remove = (userId: string, use: Use, given: unknown) => {
    const id = text(given)
    db.run('delete from ownTag where userId = ? and use = ? and id = ?', userId, use, id)
    if (exists(id)) missing('标签')
  }

  api.on(settingApi.getTagsCustomList, ({ userId }) => listed(userId, 'party'))
  api.on(settingApi.setTagsCustomCreate, { stands: exists }, ({ userId, body, newId }) => create(userId, 'party', body.name, newId()))
  api.on(settingApi.setTagsCustomDelete, ({ userId, body }) => remove(userId, 'party', body.id))

  api.on(communityApi.getCommunityTagsList, { open: true }, () => communityTags)
  api.on(communityApi.getCommunityTagsCustomList, ({ userId }) => listed(userId, 'community'))
  api.on(communityApi.setCommunityTagsCustomCreate, { stands: exists }, ({ userId, body, newId }) => create(userId, 'community', body.name, newId()))
  api.on(communityApi.setCommunityTagsCustomDelete, ({ userId, body }) => remove(userId, 'community', body.id))

  seed(() => {
    for (const { userId } of people.slice(0, 3)) {
      for (const name of ['带伞', '自备水杯']) create(userId, 'party', name)
      create(userId, 'community', '每周见')
    }
  })
}
