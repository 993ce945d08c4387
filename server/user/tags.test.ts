import { expect, it } from 'vitest'
import type { Named } from '@contracts/common'
import { as, serve } from '../testing'
import { people } from './people'

const [ann, bob] = people.slice(3).map(({ userId }) => userId)

it("keeps a person's own tags, apart for parties and communities, and lets only them delete one", async () => {
  const { core } = serve()
  const [one, other] = [as(core, ann), as(core, bob)]
  await one.post('/api/user/custom-tag/create', { name: '雨,也去' })
  const [tag, ...others] = (await one.get('/api/user/custom-tag/list')).data as Named[]
  expect([tag, others]).toEqual([{ id: expect.stringMatching(/^\d+$/), name: '雨，也去' }, []])
  expect((await one.get('/api/community/tag/custom-list')).data).toEqual([])

  for (const name of ['雨，也去', ' ', '一二三四五六七八九十']) {
    expect([name, (await one.post('/api/user/custom-tag/create', { name })).code]).toEqual([name, 500])
  }
  expect((await other.post('/api/user/custom-tag/delete', tag)).code).toBe(404)
  expect((await one.post('/api/community/tag/custom-delete', tag)).code).toBe(404)
  await one.post('/api/user/custom-tag/delete', tag)
  expect((await one.get('/api/user/custom-tag/list')).data).toEqual([])
})
