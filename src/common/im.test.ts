import { beforeEach, describe, expect, it, vi } from 'vitest'
import { removeTabBarBadge, setTabBarBadge, showToast } from '@/runtime'
import { File, rong } from './im'

const service = vi.hoisted(() => ({
  token: undefined as { token: string; userId: string } | undefined,
  newToken: vi.fn(async () => 'new'),
  userId: '7',
  connect: vi.fn(async () => ({ userId: '7' })),
  changeUser: vi.fn(async () => ({ userId: '8' })),
  disconnect: vi.fn(),
  conversations: vi.fn(),
  history: vi.fn(),
  totalUnread: vi.fn(),
  unread: vi.fn(),
  fileToken: async () => ({ token: 't', bos: '/second', path: '/a.mp3', bosToken: 'b', bosDate: 'd' }),
  fileUrl: vi.fn(async (_type: number, { hash, uploaded }: { hash?: string; uploaded: { downloadUrl?: string } }) => ({
    downloadUrl: hash ? `/first/${hash}` : uploaded.downloadUrl,
  })),
  uploads: [] as string[],
  isFirstStoreDown: false,
}))

vi.mock('@/platform/im', () => ({ ImClient: vi.fn(function () { return service }), RongIMLib: { FileType: { FILE: 1 } } }))
vi.mock('@/platform/storage', () => ({
  storage: { get: () => service.token, set: (_: string, token: never) => (service.token = token), remove: () => (service.token = undefined) },
}))
vi.mock('@/api/loginApi', () => ({ loginApi: { getUserRongToken: service.newToken } }))
vi.mock('./session', () => ({ getUserId: () => service.userId }))
vi.mock('@/runtime', () => ({ showToast: vi.fn(), setTabBarBadge: vi.fn(), removeTabBarBadge: vi.fn() }))
vi.mock('@/platform/files', () => ({
  uploadFile: async ({ url }: { url: string }) => {
    service.uploads.push(url)
    return url.startsWith('/second') || !service.isFirstStoreDown
      ? { status: 200, body: '{"hash":"h","name":"a.mp3"}' }
      : { status: 500, body: '' }
  },
}))

const lost = { code: 30001 }

beforeEach(async () => {
  vi.clearAllMocks()
  service.token = { token: 't', userId: '7' }
  service.connect.mockResolvedValue({ userId: '7' })
  rong.init({ token: 't' })
  await vi.waitFor(() => expect(service.connect).toHaveBeenCalled())
  service.connect.mockClear()
})

describe('the chat client', () => {
  it('has one client at a time, and none without a token', () => {
    service.disconnect.mockClear()
    rong.init({ token: 'next' })
    expect(service.disconnect).toHaveBeenCalledOnce()
    expect(rong.init({})).toBe(false)
  })

  it('reconnects once when the connection is gone', async () => {
    service.conversations.mockRejectedValueOnce(lost).mockResolvedValueOnce([])
    expect(await rong.getChatList()).toEqual([])
    expect(service.connect).toHaveBeenCalledOnce()

    service.conversations.mockRejectedValueOnce(lost).mockRejectedValueOnce({ code: 1 })
    await expect(rong.getChatList()).rejects.toEqual({ code: 1 })

    vi.spyOn(console, 'warn').mockImplementation(() => {})
    service.conversations.mockRejectedValueOnce(lost)
    service.connect.mockRejectedValueOnce({ code: 31004 })
    await expect(rong.getChatList()).rejects.toBe(lost)
    expect(service.conversations).toHaveBeenCalledTimes(5)
  })

  it('lists every conversation, however many there are', async () => {
    const all = Array.from({ length: 500 }, (_, targetId) => ({ type: 1, targetId }))
    service.conversations.mockImplementation(async (count: number) => all.slice(0, count))
    expect(await rong.getChatList()).toHaveLength(500)
    service.conversations.mockReset()
  })

  it.each([
    ['never came', undefined],
    ['is that of somebody before', { token: 'old', userId: '6' }],
  ])('asks once for a token that %s, as soon as chat is wanted', async (_, token) => {
    service.token = token
    service.newToken.mockRejectedValueOnce(new Error('no answer'))
    await expect(rong.getChatList()).rejects.toBeUndefined()
    expect(service.conversations).not.toHaveBeenCalled()
    service.conversations.mockResolvedValue([])
    await Promise.all([rong.getChatList(), rong.getChatList()])
    expect(service.newToken).toHaveBeenCalledTimes(2)
    expect(service.connect).toHaveBeenCalledExactlyOnceWith('new')
    expect(service.token).toEqual({ token: 'new', userId: '7' })
  })

  it('asks for another where the service refuses the stored one', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    service.connect.mockRejectedValueOnce({ code: 31004 })
    rong.init({ token: 't' })
    await vi.waitFor(() => expect(service.token).toBeUndefined())
    service.conversations.mockResolvedValue([])
    await rong.getChatList()
    expect(service.connect).toHaveBeenLastCalledWith('new')
  })

  it('tells a person who is not in the group', async () => {
    service.history.mockRejectedValue({ code: 22406 })
    await expect(rong.getUserChatList('g', 3)).rejects.toEqual({ code: 22406 })
    expect(showToast).toHaveBeenCalledWith('您当前不在此群组.')
  })

  it.each([[1, '1'], [99, '99'], [250, '99']])('shows %i unread as "%s" on the message tab', async (count, text) => {
    service.totalUnread.mockResolvedValue(count)
    await rong.setTabBarBadge()
    expect(setTabBarBadge).toHaveBeenCalledWith({ index: 2, text })
  })

  it('takes the badge down at 0, and leaves it where the count is unknown', async () => {
    service.totalUnread.mockResolvedValueOnce(0).mockRejectedValueOnce(lost)
    await rong.setTabBarBadge()
    await rong.setTabBarBadge()
    expect(removeTabBarBadge).toHaveBeenCalledExactlyOnceWith({ index: 2 })
    expect(setTabBarBadge).not.toHaveBeenCalled()
  })

  it('takes it down when the session has ended, though the service still counts', async () => {
    service.totalUnread.mockResolvedValue(9)
    service.userId = ''
    await rong.setTabBarBadge()
    service.userId = '7'
    expect(removeTabBarBadge).toHaveBeenCalledOnce()
  })

  it('counts anew for the next person', async () => {
    service.totalUnread.mockResolvedValueOnce(0)
    await rong.setChangeUser('next')
    expect(service.changeUser).toHaveBeenCalledWith('next')
    expect(removeTabBarBadge).toHaveBeenCalledOnce()
  })

  it('counts only the first system conversation', async () => {
    const row = (type: number, unreadMessageCount: number) => ({ type, targetId: '1', unreadMessageCount })
    for (const [list, count] of [[[], 0], [[row(1, 5)], 0], [[row(6, 5)], 1], [[row(6, 0), row(6, 2)], 0]] as const) {
      service.conversations.mockResolvedValueOnce(list)
      expect(await rong.getSystemCancelRead()).toBe(count)
    }
    expect(await rong.getUserRead('', 1)).toBe(0)
    expect(service.unread).not.toHaveBeenCalled()
  })

  it('uploads to the second store when the first refuses', async () => {
    const file = { path: 'blob:1', name: 'a.mp3' }
    expect(await File.upload(file)).toEqual({ downloadUrl: '/first/h' })
    service.isFirstStoreDown = true
    expect(await File.upload(file)).toEqual({ downloadUrl: '/second/a.mp3' })
    expect(service.uploads).toEqual(['/local/im/files', '/local/im/files', '/second/a.mp3'])
  })
})
