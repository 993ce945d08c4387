import { expect, it, vi } from 'vitest'
import { SQLite } from '@/common/sqlite'
import { keyOf, personOf, recentContacts } from './contacts'

const row = (toId: string, type: string, more = {}) =>
  ({ toId, type, groupId: type === '3' ? toId : '', userId: 'me', toName: `name ${toId}`, toAvatar: '', messageType: 'RC:TxtMsg', ...more })

it('lists conversations to the end, also of groups, as this device knows them', async () => {
  vi.spyOn(SQLite, 'executeSQL').mockResolvedValue([
    row('g1', '3'), row('silent', '1', { messageType: 'QVT:Message_NoCounted' }), row('p1', '1'),
  ])
  const all = await recentContacts(true)
  expect(all.map(({ groupName, nickname }) => groupName ?? nickname)).toEqual(['name g1', 'name p1'])
  expect((await recentContacts(false)).map(personOf)).toEqual(['p1'])
})

it('knows people and groups again in each list, and never takes one for the other', () => {
  expect([
    row('7', '1'), { userId: '7' }, row('7', '3'), { groupId: '7', name: 'seven' },
  ].map(keyOf)).toEqual(['7', '7', 'group 7', 'group 7'])
})
