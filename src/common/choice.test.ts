import { expect, it } from 'vitest'
import { useChoice } from './choice'

it('keeps the order of the taps, also when rows come, go and all are taken', () => {
  let rows = ['1', '2', '3'].map((userId) => ({ userId }))
  const choice = useChoice(() => rows, ({ userId }) => userId, { most: 3 })
  ;['3', '1', '2', '1'].forEach(choice.toggle)
  expect([choice.ids, choice.isAll()]).toEqual([['3', '2'], false])
  choice.toggleAll()
  expect([choice.ids, choice.isAll()]).toEqual([['3', '2', '1'], true])
  rows = [{ userId: '4' }, ...rows.slice(1)]
  expect(choice.toggle('4')).toBe(false)
  expect(choice.rows()).toEqual([{ userId: '3' }, { userId: '2' }])
  choice.toggleAll()
  expect(choice.ids).toEqual(['3', '2', '1'])
  choice.toggle('1')
  choice.toggleAll()
  choice.toggleAll()
  expect(choice.ids).toEqual([])
})
