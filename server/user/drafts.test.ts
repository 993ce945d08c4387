import { expect, it } from 'vitest'
import type { PageResult } from '@contracts/common'
import type { DraftRow, UserInfo } from '@contracts/user'
import { as, serve } from '../testing'
import { people } from './people'

const [, { userId: ann }, { userId: bob }] = people as [never, ...{ userId: string }[]] & typeof people

it("keeps a person's drafts by name: one saved again stays the same draft", async () => {
  const { core } = serve()
  core.db.run('delete from draft')
  const [one, other] = [as(core, ann), as(core, bob)]
  const rows = async (type = '') =>
    ((await one.post('/api/user/drafts/list', { pageNum: 1, pageSize: 10, type })).data as PageResult<DraftRow>).list
  const save = (name: string, type: string, content = '{}') => one.post('/api/user/drafts/create', { name, type, content, sysCreate: 0 })
  const exists = async (name: string) => (await one.post('/api/user/drafts/name-exists', { name })).data

  core.setClock(1_800_000_000_000)
  await save('爬山', 'party-fast')
  await save('喝茶', 'party-good')
  const { recordId } = (await rows('party-fast'))[0]
  core.setClock(1_800_000_060_000)
  await save('爬山', 'party-fast', '{"subject":"去爬山"}')
  expect((await rows()).map(({ name }) => name)).toEqual(['爬山', '喝茶'])
  expect((await one.get(`/api/user/drafts/info/${recordId}`)).data).toMatchObject({ name: '爬山', content: '{"subject":"去爬山"}' })

  expect([await exists('爬山'), await exists('喝茶'), await exists(''), await exists('读书')]).toEqual([1, 1, 0, 0])
  expect((await one.post('/api/user/drafts/create-name', { content: '爬山' })).data).toBe('爬山2')
  expect((await save('爬山', 'party')).code).toBe(500)
  // 1,500 sessions with their tickets.
  expect((await save('喝茶', 'party-good', 'x'.repeat(2_000_000))).code).toBe(200)

  expect((await other.get(`/api/user/drafts/info/${recordId}`)).code).toBe(404)
  await other.post('/api/user/drafts/delete', { name: '爬山' })
  expect(await exists('爬山')).toBe(1)
  await one.post('/api/user/drafts/delete', { name: '爬山' })
  expect((await rows()).map(({ name }) => name)).toEqual(['喝茶'])
})

it('writes the names of chosen tags itself, and lets everybody take off what they have', async () => {
  const { core } = serve()
  expect(core.db.all("select 1 from user where tag <> '' and length(tag) - length(replace(tag, ',', '')) <> length(tagId) - length(replace(tagId, ',', ''))")).toEqual([])
  const me = as(core, ann)
  const own = async () => (await me.get('/api/user/base-info')).data as UserInfo
  const [first, second] = (await own()).tagId.split(',')
  await me.post('/api/user-update/tag', { tagId: `${second},${first},${second},x`, tag: '骗子' })
  expect(await own()).toMatchObject({ tagId: `${second},${first}`, tag: expect.not.stringContaining('骗子') })
  const eleven = Array.from({ length: 9 }, (_, index) => `10${index}`).concat('200', '201').join(',')
  expect((await me.post('/api/user-update/tag', { tagId: eleven })).msg).toBe('最多不能超过10个')
  await me.post('/api/user-update/tag', { tagId: '', tag: '' })
  expect(await own()).toMatchObject({ tagId: '', tag: '' })
})
