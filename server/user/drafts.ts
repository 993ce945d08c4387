import { userApi } from '@/api/userApi'
import type { Draft, DraftRow, DraftType } from '@contracts/user'
import { cover } from '../art'
import { categoryId } from '../config/categories'
import type { Family } from '../core'
import { missing, refuse } from '../refusal'
import { dayOf, needed, paged, text } from '../values'
import { people } from './people'

const types: DraftType[] = ['party-good', 'party-fast']

/** A party of 1,500 sessions, each with its ticket kinds. */
const MOST_TEXT = 5_000_000

const DAY = 86_400_000

/** Parties that somebody has begun to write, as the forms save them. */
const begun = (now: number): { name: string; type: DraftType; content: object }[] => {
  const at = (days: number, hour: number) => `${dayOf(now + days * DAY)} ${String(hour).padStart(2, '0')}:00:00`
  const shared = {
    multiSession: '0', totalSession: '1', price: '', categoryId: '', addressType: 'offline', website: '',
    longitude: '', latitude: '', address: '', streetNumber: '', formState: 0, formItem: '[]', privacy: 'public', enableCheck: '0',
    ticketTypeList: [], publicShowState: 1,
  }
  return [
    {
      name: '周末看日出',
      type: 'party-fast',
      content: {
        ...shared, partyType: 'fast', subject: '周末早起看日出,看完吃碗面', categoryId: categoryId('徒步'), resourceList: [cover('hiking', 3)],
        startTime: at(6, 5), endTime: at(6, 9), canPlayer: 6, describe: '凌晨五点集合,带一件外套。\n下山找家面馆,各付各的。',
      },
    },
    {
      name: '读书会第二期',
      type: 'party-good',
      content: {
        ...shared, partyType: 'good', subject: '读书会第二期 | 带一本想送出去的书', categoryId: categoryId('读书'), resourceList: [cover('coffee', 2)],
        startTime: at(12, 14), endTime: at(12, 17), canPlayer: '12', brightPoints: '交换一本书,也交换一个下午', comment: '', tag: '新手友好,安静',
        describe: '', describeHtml: '<p>每人三分钟介绍自己带来的书。</p><p>最后抽签交换,带一本回家。</p>',
      },
    },
  ]
}

/** Parties put aside while they were written. A person's drafts go by name, whatever their kind. */
export const drafts: Family = ({ api, db, id, now, seed }) => {
  db.schema(`create table if not exists draft (
    recordId text primary key, userId text, name text, type text, content text, updateTime integer, unique (userId, name)
  )`)

  const find = (userId: string, name: string) =>
    db.one<Draft>('select recordId, name, content from draft where userId = ? and name = ?', userId, name)

  const save = (userId: string, draft: { name: string; type: DraftType; content: string }, updateTime: number) => {
    const recordId = find(userId, draft.name)?.recordId ?? id()
    db.run('delete from draft where recordId = ?', recordId)
    db.insert('draft', { recordId, userId, ...draft, updateTime })
  }

  api.on(userApi.getDraftList, ({ userId, body }) => {
    const type = text(body.type)
    const rows = db.all<DraftRow>(
      `select recordId, name, type, updateTime from draft where userId = ? and (? = '' or type = ?)
        order by updateTime desc, recordId desc`, userId, type, type)
    return paged(body, rows)
  })

  api.on(userApi.setDraftCreate, ({ userId, body }) => {
    const name = needed(body.name, '请输入标题', 50)
    const type = types.find((known) => known === body.type) ?? refuse('没有这种草稿')
    save(userId, { name, type, content: text(body.content, MOST_TEXT) }, now())
  })

  api.on(userApi.getDraftDetail, ({ userId, params }) =>
    db.one<Draft>('select recordId, name, content from draft where userId = ? and recordId = ?', userId, params.id) ??
      missing('草稿'))

  api.on(userApi.setDraftDelete, ({ userId, body }) => {
    db.run('delete from draft where userId = ? and name = ?', userId, text(body.name))
  })

  api.on(userApi.getDraftTitleExists, ({ userId, body }) => (find(userId, text(body.name).trim()) ? 1 : 0))

  api.on(userApi.setDraftName, ({ userId, body }) => {
    // The forms take ten characters.
    const subject = [...text(body.content).trim()]
    for (let number = 1; ; number++) {
      const end = number > 1 || !subject.length ? String(number) : ''
      const name = (subject.length ? subject.slice(0, 10 - end.length).join('') : '草稿') + end
      if (!find(userId, name)) return name
    }
  })

  seed(() => {
    for (const { userId } of people) {
      begun(now()).forEach((draft, index) =>
        save(userId, { ...draft, content: JSON.stringify(draft.content) }, now() - (index + 1) * 1.3 * DAY))
    }
  })
}
