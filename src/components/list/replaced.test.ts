import { expect, it } from 'vitest'
import { usePager } from './pager'
import { useReplaced } from './replaced'

it('keeps what is shown until the list chosen last has come', async () => {
  const answers = new Map<string, () => void>()
  let kind = 'first'
  const { shown, replace } = useReplaced(() => {
    const own = kind
    return { kind: own, pager: usePager<string>(() => new Promise((resolve) => answers.set(own, () => resolve({ list: [own] })))) }
  })
  kind = 'second'
  const second = replace()
  kind = 'third'
  const third = replace()
  answers.get('second')!()
  await second
  expect(shown.value.kind).toBe('first')
  answers.get('third')!()
  await third
  expect([shown.value.kind, shown.value.pager.rows]).toEqual(['third', ['third']])
})
