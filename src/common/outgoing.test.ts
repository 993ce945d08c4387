import { expect, it, vi } from 'vitest'
import { ConversationType } from '@contracts/chat'
import { bus } from '@/runtime'
import { rong } from './im'
import { sendTo, sendWaiting, unsent } from './outgoing'
import { SQLite } from './sqlite'

const owner = vi.hoisted(() => ({ userId: '7', nickname: '阿澈', avatar: 'me.jpg' }))
vi.mock('./session', () => ({ getUserInfo: () => owner, getUserId: () => owner.userId }))
vi.mock('./im', () => ({
  File: { upload: async () => ({ downloadUrl: '/files/photo.jpg' }) },
  rong: { sendCustomizedMsg: vi.fn(async (message: object) => ({ ...message, sentTime: 1 })) },
}))

it('a photo goes out, and stands as sent in its chat and the list, while the database is still busy with it', async () => {
  vi.spyOn(SQLite, 'executeSQL').mockResolvedValue([])
  await sendWaiting()
  const busy = new Promise<never>(() => {})
  vi.spyOn(SQLite, 'setUnsent').mockReturnValue(busy)
  vi.spyOn(SQLite, 'setCreateMessages').mockReturnValue(busy)
  const told = vi.fn()
  bus.on('messagePage_Info', told)
  void sendTo({ type: ConversationType.PRIVATE, id: '8' }, { messageType: 'RC:ImgMsg', content: {} }, 'data:image/png;base64,AAAA')
  expect(unsent.value).toHaveLength(1)
  await vi.waitFor(() => expect(unsent.value).toHaveLength(0))
  expect(rong.sendCustomizedMsg).toHaveBeenCalledOnce()
  expect(told).toHaveBeenCalledOnce()
})
