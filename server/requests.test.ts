import { expect, it } from 'vitest'
import { as, serve } from './testing'

const host = '13800000002'
const resourceList = [{ url: '/local/art/hiking/1.jpg', scaling: '4,3' }]
const day = (ahead: number) => new Date(Date.now() + ahead * 86_400_000).toLocaleDateString('sv')
const party = {
  subject: '起跑', describe: '慢慢跑', address: '龙井路', addressType: 'offline', categoryId: '2', resourceList, partyType: 'fast', multiSession: '0',
  startTime: `${day(2)} 19:00:00`, endTime: `${day(2)} 21:00:00`, privacy: 'public', formState: '0', formItem: '[]', enableCheck: '0', canPlayer: '',
  ticketTypeList: [], timeSlotList: [],
}

/** Everything that a person makes: an answer lost is one thing, a correction takes its place, and meant twice is two. */
it.each([
  ['party', '/api/v3/party/create', party, 'subject'],
  ['talk', '/api/talk-group/create', { subject: '去看海', resourceList }, 'subject'],
  ['community', '/api/community/create', { name: '跑步', avatar: '/a.jpg', websiteSuffix: 'running', resourceList, tag: '跑步' }, 'name'],
  ['dynamic', '/api/dynamic/create', { type: 'text', categoryName: 'dynamic', content: '晨跑' }, 'content'],
  ['feedback', '/api/feed-back/create', { content: '希望可以按天气找活动', resourceList: [] }, 'content'],
])('makes one %s of one request, however often it is sent', async (table, path, body, field) => {
  const { core } = serve()
  const { userId } = core.db.one<{ userId: string }>('select userId from user where phone = ?', host)!
  const mine = as(core, userId)
  const names = () => core.db.all<Record<string, string>>(`select * from ${table}`).map((row) => row[field])
  const before = names().length
  const send = async (requestKey: string, change = {}) => {
    const { code, msg, data } = await mine.post(path, { ...body, ...change, requestKey })
    expect([code, msg]).toEqual([200, 'success'])
    return data
  }
  const first = await send('a')
  expect(await send('a')).toEqual(first)
  expect(names()).toHaveLength(before + 1)
  expect(await send('a', { [field]: '改过的内容' })).toEqual(first)
  expect(names()).toHaveLength(before + 1)
  expect(names()).toContain('改过的内容')
  await send('b', { websiteSuffix: '' })
  expect(names()).toHaveLength(before + 2)
})

it('answers a key only to whom it belongs, and does a refused request once it is right', async () => {
  const { core } = serve()
  const people = core.db.all<{ userId: string }>('select userId from user order by userId limit 2')
  const [one, other] = people.map(({ userId }) => as(core, userId))
  const send = (who: typeof one, content: string) => who!.post('/api/feed-back/create', { content, resourceList: [], requestKey: 'a' })
  expect(await send(one, '')).toMatchObject({ code: 500 })
  await send(one, '一')
  await send(other, '二')
  expect(core.db.all('select content from feedback order by content')).toEqual([{ content: '一' }, { content: '二' }])
})
