/*
 * Chooses two lists in turn before either has answered. The one given up comes first and must not
 * be shown.
 */
import { expect, it } from 'vitest'
import { usePager } from './pager'
import { useReplaced } from './replaced'

it('keeps what is shown until the list chosen last has come', async () => {
  const answers: Record<string, () => void> = {}
  const list = (kind: string) => ({
    kind,
    pager: usePager<string>(() => new Promise((resolve) => (answers[kind] = () => resolve({ list: [kind] })))),
  })
  const [first, second, third] = [list('first'), list('second'), list('third')]
  const { shown, replace } = useReplaced(first)
  const waiting = [replace(second), replace(third)]
  answers.second!()
  await waiting[0]
  expect(shown.value.kind).toBe('first')
  answers.third!()
  await waiting[1]
  expect([shown.value.kind, shown.value.pager.rows]).toEqual(['third', ['third']])
})
