// @vitest-environment jsdom
import { defineComponent } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { mounted } from '@/components/mounted'
import { usePage } from '@/runtime'
import type { Page } from '@/runtime/page'
import { useAwaited, useRecord, useRecordForm } from './record'
import { getUserId } from './session'

vi.mock('./session', () => ({ getUserId: vi.fn(() => 'me') }))

interface Profile { name: string; price: number | string; tags: string[] }
let stored: Profile
const read = vi.fn(async () => stored)

const open = async () => {
  let page!: Page
  let opened!: ReturnType<typeof useRecordForm<Profile>>
  await mounted(defineComponent(() => {
    page = usePage()
    opened = useRecordForm<Profile>(read)
    return () => null
  }))
  await vi.waitFor(() => expect(opened.record.data).toBeDefined())
  const showTo = async (userId: string) => {
    vi.mocked(getUserId).mockReturnValue(userId)
    page.run('show')
    await vi.waitFor(() => expect(opened.record.loading).toBe(false))
  }
  return { ...opened, showTo }
}

beforeEach(() => {
  stored = { name: 'A', price: 30, tags: ['x'] }
  vi.mocked(getUserId).mockReturnValue('me')
  read.mockClear()
})

test('keeps what the person has changed, and is saved whole with what others have saved since', async () => {
  const { record, form, changes, latest } = await open()
  form.price = '30'
  expect(changes()).toEqual({})
  form.name = 'Z'
  expect(changes()).toEqual({ name: 'Z' })
  // It may have been saved without an answer.
  form.name = 'A'
  expect(changes()).toEqual({ name: 'A' })
  form.tags.push('y')
  stored = { name: 'B', price: 40, tags: ['z'] }
  await record.load()
  expect(form).toEqual({ name: 'A', price: 40, tags: ['x', 'y'] })
  expect(changes()).toEqual({ name: 'A', tags: ['x', 'y'] })
  stored = { name: 'C', price: 50, tags: [] }
  expect(await latest()).toEqual({ name: 'A', price: 50, tags: ['x', 'y'] })
  // What others have emptied is left out of an answer, and the form shows only what its page has read.
  stored = { name: 'C' } as Profile
  expect(await latest()).toEqual({ name: 'A', tags: ['x', 'y'] })
  expect(form.price).toBe(40)
})

test('what a stranger has read is read again for whoever signs in, and nothing else', async () => {
  const own = await open()
  await own.showTo('')
  await own.showTo('me')
  expect(read).toHaveBeenCalledTimes(1)
  await own.showTo('')
  await own.record.load()
  await own.showTo('me')
  expect(read).toHaveBeenCalledTimes(3)
})

test('what stands below waits for a record that is late, and not for an answer that is lost', async () => {
  let coming!: ReturnType<typeof useAwaited>
  let own!: ReturnType<typeof useRecord>
  let answer = (_: object) => {}
  await mounted(defineComponent(() => {
    own = useRecord(() => new Promise((resolve) => (answer = resolve)))
    coming = useAwaited(own, useRecord(() => new Promise(() => {})))
    return () => null
  }))
  expect(coming.value).toBe(own)
  answer({})
  await vi.waitFor(() => expect(coming.value).not.toBe(own))
  expect(coming.value).toBeDefined()
  await vi.waitFor(() => expect(coming.value).toBeUndefined(), 3000)
})
