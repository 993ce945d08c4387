import { expect, it, vi } from 'vitest'
import type { LocalMessage } from '@contracts/chat'
import { useConversations } from './conversations'

vi.mock('@/common/outgoing', () => ({ unsent: { value: [] }, sendWaiting: async () => {} }))
vi.mock('@/common/reads', () => ({}))
vi.mock('@/common/names', () => ({}))
vi.mock('@/common/im', () => ({ rong: {} }))
vi.mock('@/common/sqlite', () => ({ SQLite: {} }))
vi.mock('@/common/session', () => ({ getUserId: () => 'me' }))

const message = (toId: string, sentTime: number, more: Partial<LocalMessage> = {}) =>
  ({ type: 1, toId, toName: toId, toAvatar: '', messageType: 'RC:TxtMsg', content: `at ${sentTime}`, sentTime, ...more }) as LocalMessage

it('puts each message to its place, and leaves the other rows as they are', () => {
  const { rows, setMsgList } = useConversations()
  const inGroup = { type: 3, groupId: 'g', groupName: 'a group' }
  for (const record of [message('a', 1), message('b', 2), message('c', 3, inGroup)]) setMsgList(record)
  const [group, b] = rows.value
  expect(group).toMatchObject({ name: 'a group', target: 'g' })

  setMsgList(message('a', 9, { toName: '' }))
  expect(rows.value.map(({ name }) => name)).toEqual(['a', 'a group', 'b'])
  expect(rows.value[0]).toMatchObject({ content: 'at 9', readCount: 2 })
  expect(rows.value.slice(1).every((row, place) => row === [group, b][place])).toBe(true)

  // One that a broken line has delayed, and a notice without words.
  setMsgList(message('a', 5))
  setMsgList(message('c', 10, { ...inGroup, messageType: 'RC:GrpNtf', content: '' }))
  expect(rows.value.map(({ content }) => content)).toEqual(['at 9', 'at 3', 'at 2'])
})
