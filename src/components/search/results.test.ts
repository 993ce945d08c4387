/*
 * Checks that search results belong to the text typed last, even when answers arrive out of order,
 * and that a failed or emptied search leaves no old rows. The reader is a mock whose answers the
 * test releases by hand.
 */
import { expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { useResults } from './results'

/**
 * A timer fires only after the promise callbacks already queued have run.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

it('shows what the latest text finds, and asks nothing without one', async () => {
  const text = ref('')
  const answers = new Map<string, (rows: { id: string }[]) => void>()
  const read = vi.fn((asked: string) => new Promise<{ list: { id: string }[]; total: number; pages: number }>((resolve, reject) => {
    if (asked === 'offline') reject('offline')
    answers.set(asked, (list) => resolve({ list, total: list.length, pages: 1 }))
  }))
  const found = useResults(text, read, { key: 'id' })
  const type = async (typed: string) => {
    text.value = typed
    // The watcher on the text runs before the next tick resolves, so each typed text is asked for
    // separately.
    await nextTick()
  }

  await type('a')
  await type('ab')
  answers.get('ab')!([{ id: 'new' }])
  // The older request answers last and must not replace the newer rows.
  answers.get('a')!([{ id: 'old' }])
  await settled()
  expect(found.rows).toEqual([{ id: 'new' }])

  await type('offline')
  await settled()
  expect(found).toMatchObject({ rows: [], error: 'offline' })

  await type('')
  await settled()
  expect(found).toMatchObject({ rows: [], error: undefined, finished: true })
  // The calls are for "a", "ab" and "offline"; the emptied text adds none.
  expect(read).toHaveBeenCalledTimes(3)
})
