import { expect, it, vi } from 'vitest'
import { messageApi } from '@/api/messageApi'
import { myApi } from '@/api/myApi'
import { SQLite } from '@/common/sqlite'
import { keyOf, personOf, recentContacts } from './contacts'

const row = (toId: string, type: string, more = {}) =>
  ({ toId, type, groupId: type === '3' ? toId : '', userId: 'me', toName: `name ${toId}`, toAvatar: '', messageType: 'RC:TxtMsg', ...more })

it('lists conversations to the end, also after a group that is gone', async () => {
  vi.spyOn(SQLite, 'executeSQL').mockResolvedValue([
    row('g1', '3'), row('g2', '3'), row('silent', '1', { messageType: 'QVT:Message_NoCounted' }), row('p1', '1'),
    row('p2', '1', { toName: '' }),
  ])
  vi.spyOn(messageApi, 'getGroupInfo').mockImplementation((id) =>
    id === 'g1' ? Promise.reject(new Error('gone')) : Promise.resolve({ name: 'new name' } as never))
  vi.spyOn(myApi, 'getUserInfo').mockResolvedValue({ nickname: 'somebody new' } as never)
  const all = await recentContacts(true)
  expect(all.map(({ groupName, nickname }) => groupName ?? nickname)).toEqual(['name g1', 'new name', 'name p1', 'somebody new'])
  expect((await recentContacts(false)).map(personOf)).toEqual(['p1', 'p2'])
})

it('knows people and groups again in each list, and never takes one for the other', () => {
  expect([
    row('7', '1'), { userId: '7' }, row('7', '3'), { groupId: '7', name: 'seven' },
  ].map(keyOf)).toEqual(['7', '7', 'group 7', 'group 7'])
})
