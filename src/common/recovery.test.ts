import { beforeEach, expect, it, vi } from 'vitest'
import { storage } from '@/platform/storage'
import type * as Runtime from '@/runtime'
import { Page } from '@/runtime/page'
import { abandonedForm, useFormCopy } from './recovery'

const pages: Page[] = []
vi.mock('@/runtime', async (load) => ({ ...(await load<typeof Runtime>()), getPages: () => pages }))
const held: { name: string }[] = []
vi.stubGlobal('navigator', { locks: { request: async (name: string) => held.push({ name }), query: async () => ({ held }) } })
vi.stubGlobal('addEventListener', () => {})

const open = (query = '', key = 'p1') => useFormCopy(new Page(key, `/pages/publish/good/index${query}`, {}), 'party-good')
/** As another run of the app has left it. */
const leave = (more: object = {}) =>
  storage.set('global_draft', { name: '', content: '{"subject":"汤"}', sysCreate: 0, type: 'party-good', userId: 'ann', query: '', launch: 'before', ...more })

beforeEach(() => {
  storage.keepOnly([])
  storage.set('userInfo', { userId: 'ann' })
})

it('gives what was left to the form that is opened in the same way', async () => {
  leave()
  expect(await open('?partyId=7').take()).toBeUndefined()
  expect(await abandonedForm()).toBeDefined()
  expect(await open().take()).toContain('汤')
  // It has an owner now: neither offered again nor filled into a second form.
  expect(await abandonedForm()).toBeUndefined()
  expect(await open('', 'p2').take()).toBeUndefined()
  expect(await open().take()).toContain('汤')
})

it('leaves alone what is somebody else’s, or still open in another window', async () => {
  leave({ userId: 'bob' })
  expect([await abandonedForm(), await open().take()]).toEqual([undefined, undefined])
  held.push({ name: 'party-form before' })
  leave()
  expect([await abandonedForm(), await open().take()]).toEqual([undefined, undefined])
  open().drop()
  expect(storage.get('global_draft')).toBeDefined()
})

it('gives each of two open forms its own back', async () => {
  open('', 'p1').keep('汤')
  open('', 'p2').keep('面')
  expect([await open('', 'p1').take(), await open('', 'p2').take()]).toEqual(['汤', '面'])
})

it('after a reload leaves what was written into a form below to that one', async () => {
  const below = new Page('p1', '/pages/publish/good/index', {})
  pages.push(below)
  leave({ page: 'p1' })
  expect(await open('', 'p2').take()).toBeUndefined()
  expect(await useFormCopy(below, 'party-good').take()).toContain('汤')
})
