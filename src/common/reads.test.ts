/*
 * Checks that reads and removals are stored until the chat service has accepted them, and are told
 * again later. The mocked world holds the connection, the storage and the time of the latest
 * message. Both tests share it, so the first one ends by emptying the storage through repeatReads
 * and going offline again.
 */
import { expect, it, vi } from 'vitest'
import type { ChatMessage } from '@contracts/chat'
import { rong } from './im'
import { isRemoved, markRead, removeConversation, repeatReads } from './reads'

const world = vi.hoisted(() => ({ isOnline: false, kept: undefined as unknown, latest: 100 }))

vi.mock('./session', () => ({ getUserId: () => '7' }))
vi.mock('./sqlite', () => ({ SQLite: { executeSQL: async () => [{ until: world.latest }] } }))
vi.mock('./im', () => ({ rong: { setCancelUserRead: vi.fn(async () => world.isOnline), setDeleteChat: vi.fn(async () => world.isOnline || Promise.reject(false)), setTabBarBadge: vi.fn() } }))
vi.mock('@/platform/storage', () => ({ storage: { get: () => world.kept, set: (_: string, value: unknown) => (world.kept = value) } }))
vi.mock('@/runtime', () => import('@/runtime/bus'))

it('notes what was read or removed before it tells, and leaves out what comes once more of it', async () => {
  // This call never gets its answer, so the removal must have been stored before it was made.
  vi.mocked(rong.setDeleteChat).mockReturnValueOnce(new Promise(() => {}))
  void removeConversation(1, '8')
  await vi.waitFor(() => expect(rong.setDeleteChat).toHaveBeenCalled())
  const message = { ownerId: '7', type: 1, targetId: '8', sentTime: 100 } as ChatMessage
  expect(isRemoved(message)).toBe(true)
  for (const other of [{ sentTime: 101 }, { targetId: '9' }, { type: 3 }]) expect(isRemoved({ ...message, ...other })).toBe(false)

  world.isOnline = true
  await repeatReads()
  expect(isRemoved(message)).toBe(false)
  world.isOnline = false
  vi.clearAllMocks()
})

it('tells later what was read or removed without a connection, up to what was seen', async () => {
  await markRead(1, '8')
  await markRead(3, 'g')
  await removeConversation(1, '8')
  world.latest = 200
  // Replaces the first read of '8' and goes to the end of the list, now up to 200; the removal
  // keeps its 100.
  await markRead(1, '8')
  await repeatReads()
  world.isOnline = true
  // Drops the offline attempts, so that the calls below are those made online.
  vi.mocked(rong.setCancelUserRead).mockClear()
  vi.mocked(rong.setDeleteChat).mockClear()
  await repeatReads()
  await repeatReads()
  expect(vi.mocked(rong.setCancelUserRead).mock.calls).toEqual([['g', 3, 100], ['8', 1, 200]])
  expect(vi.mocked(rong.setDeleteChat).mock.calls).toEqual([['8', 1, 100]])
})
