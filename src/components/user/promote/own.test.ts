import { expect, it, vi } from 'vitest'
import { useOwn } from './own'

const person = vi.hoisted(() => ({ id: '' }))
vi.mock('@/common/session', () => ({ getUserId: () => person.id }))

it('shows nobody what belongs to the person before', async () => {
  const answers: ((money: { money: string }) => void)[] = []
  const { record, load } = useOwn(() => new Promise<{ money: string }>((resolve) => answers.push(resolve)))
  await load()
  expect(answers).toEqual([])

  person.id = 'a'
  const first = load()
  answers[0]!({ money: '1' })
  await first
  const late = load()
  expect(record.value).toEqual({ money: '1' })

  person.id = 'b'
  const second = load()
  expect(record.value).toEqual({})
  answers[1]!({ money: '2' })
  await late
  expect(record.value).toEqual({})
  answers[2]!({ money: '3' })
  await second
  expect(record.value).toEqual({ money: '3' })

  person.id = ''
  await load()
  expect(record.value).toEqual({})
})
