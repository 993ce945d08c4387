// @vitest-environment jsdom
import { createHash } from 'node:crypto'
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { loading, showLoading, toast } from '@/runtime/overlays'
import { storage } from '@/platform/storage'
import { env } from './config'
import { http } from './http'
import { watchWindows } from './windows'

const { navigateTo, restartAt } = vi.hoisted(() => ({ navigateTo: vi.fn(), restartAt: vi.fn() }))
vi.mock('@/platform/installer', () => ({ restartAt }))
vi.mock('@/runtime', async () => ({
  ...(await import('@/runtime/overlays')),
  bus: (await import('@/runtime/bus')).bus,
  navigateTo,
  frontPage: { value: { key: 'page' } },
}))

const answer = (body: unknown, status = 200) =>
  vi.fn<typeof fetch>(async () => new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }))

const serve = (body: unknown, status?: number) => {
  const fetch = answer(body, status)
  vi.stubGlobal('fetch', fetch)
  return fetch
}

const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})

beforeEach(() => {
  for (const key of ['token', 'userInfo', 'rongToken']) storage.remove(key)
  toast.value = undefined
  loading.value = undefined
  logged.mockClear()
  navigateTo.mockClear()
})
afterEach(() => vi.unstubAllGlobals())

const digest = (text: string) => createHash('md5').update(text, 'utf8').digest('hex')

it.each([
  ['GET', () => http.get('/api/a/1'), undefined, ''],
  ['POST', () => http.post('/api/a/1'), '{}', '{}'],
  ['POST', () => http.post('/api/a/1', { b: '你好', a: undefined }), '{"b":"你好"}', '{"b":"你好"}'],
])('signs the text that a %s sends', async (method, call, sent, signed) => {
  const fetch = serve({ code: 200, data: 7 })
  storage.set('token', 'mine')
  expect(await call()).toBe(7)
  const [url, init] = fetch.mock.calls[0]!
  expect(url).toBe('/api/a/1')
  expect(init).toMatchObject({
    method,
    body: sent,
    headers: {
      TOKEN: 'mine',
      SIGN: digest(`${env['CHANNEL-ID']}${method}/api/a/1${signed}${env['Secret-Key']}`),
    },
  })
})

it('answers null also where the backend leaves it out', async () => {
  serve({ code: 200, msg: 'success' })
  expect(await http.get('/api/a')).toBeNull()
})

it('ends the session on code 401, without a word but with the mask gone', async () => {
  serve({ code: 401, msg: 'expired' })
  for (const key of ['token', 'userInfo', 'shareInfos', 'rongToken']) storage.set(key, 'x')
  showLoading()
  await expect(http.get('/api/a')).rejects.toMatchObject({ data: { code: 401 } })
  expect(['token', 'userInfo', 'shareInfos', 'rongToken'].map((key) => storage.get(key))).toEqual([
    undefined, undefined, undefined, 'x',
  ])
  expect([toast.value, loading.value]).toEqual([undefined, undefined])
  expect(navigateTo).toHaveBeenCalledExactlyOnceWith('/pages/login/index')
})

it.each([
  [{ code: 500, msg: '余额不足' }, 200, '余额不足'],
  ['<html>', 200, '服务器返回异常,请稍后重试'],
  [[1], 200, '服务器返回异常,请稍后重试'],
  ['', 502, '网关错误'],
  ['', 401, '网络连接失败'],
])('tells the person what went wrong: %j with status %i', async (body, status, text) => {
  serve(body, status)
  await expect(http.post('/api/a', {})).rejects.toBeTruthy()
  expect(toast.value?.title).toBe(text)
  expect(navigateTo).not.toHaveBeenCalled()
})

it('asks for one login however many requests a lost session refuses, and never ends the next session', async () => {
  const answers: (() => void)[] = []
  vi.stubGlobal('fetch', () =>
    new Promise((resolve) => answers.push(() => resolve(new Response(JSON.stringify({ code: 401 }))))))
  storage.set('token', 'old')
  const refused = Promise.allSettled(['/api/a', '/api/b', '/api/c'].map((path) => http.get(path)))
  answers[0]!()
  answers[1]!()
  await vi.waitFor(() => expect(navigateTo).toHaveBeenCalled())
  storage.set('token', 'new')
  answers[2]!()
  await refused
  expect(navigateTo).toHaveBeenCalledOnce()
  expect(storage.get('token')).toBe('new')
})

it('says nothing of a failure that nobody’s tap asked for', async () => {
  const silent = { custom: { silent: true } }
  showLoading()
  serve({ code: 500, msg: '没有此人' })
  await expect(http.get('/api/a', silent)).rejects.toBeTruthy()
  serve('', 502)
  await expect(http.get('/api/a', silent)).rejects.toBeTruthy()
  expect([toast.value, loading.value]).toEqual([undefined, expect.anything()])
})

it('says so when nothing answers', async () => {
  vi.stubGlobal('fetch', vi.fn(() => Promise.reject(new TypeError('failed'))))
  await expect(http.get('/api/a')).rejects.toEqual({ errMsg: 'failed' })
  expect(toast.value?.title).toBe('网络连接失败')
})

it('logs neither passwords nor tokens nor who is asked about', async () => {
  storage.set('token', 'secret-token')
  serve({ code: 500, msg: 'no' })
  await http.get('/api/pay-password/check-pay-password/135790').catch(() => {})
  await http.post('/api/sign-in/phone-code', { phone: '13800000001', verifyCode: '1234' }).catch(() => {})
  expect(logged.mock.calls).toEqual([
    ['GET', '/api/pay-password/check-pay-password', 500],
    ['POST', '/api/sign-in/phone-code', 500],
  ])
})

describe('when another window writes', () => {
  /** As another window does it: past what this one holds. */
  const write = (key: string, value?: unknown) => {
    if (value === undefined) localStorage.removeItem(`velmora:${key}`)
    else localStorage.setItem(`velmora:${key}`, JSON.stringify(value))
    dispatchEvent(new StorageEvent('storage'))
  }

  beforeAll(watchWindows)
  beforeEach(() => {
    vi.useFakeTimers()
    restartAt.mockClear()
    storage.set('token', 'a')
    storage.set('userInfo', { userId: '1', nickname: 'A' })
  })
  afterEach(() => {
    vi.runAllTimers()
    vi.useRealTimers()
  })

  it.each([
    ['somebody else’s session', () => ['token', 'b']],
    ['a sign-out', () => ['token', undefined]],
  ])('%s, nothing is sent any more, and the app starts again', async (_, change) => {
    const fetch = serve({ code: 200 })
    const [key, value] = change()
    write(key!, value)
    const settled = vi.fn()
    http.post('/api/party/join', {}).then(settled, settled)
    await vi.advanceTimersByTimeAsync(300)
    write('userInfo', { userId: '2' })
    await vi.advanceTimersByTimeAsync(300)
    expect(restartAt).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(300)
    expect(restartAt).toHaveBeenCalledExactlyOnceWith('/pages/index/index')
    expect([fetch.mock.calls, settled.mock.calls]).toEqual([[], []])
  })

  it('news of the same person, this one goes on as before', async () => {
    const fetch = serve({ code: 200 })
    write('userInfo', { userId: '1', nickname: 'B' })
    await http.get('/api/a')
    expect(fetch.mock.calls[0]![1]!.headers).toMatchObject({ TOKEN: 'a' })
    await vi.advanceTimersByTimeAsync(1000)
    expect(restartAt).not.toHaveBeenCalled()
  })
})

it('sends each text under a key of its own until it is granted', async () => {
  const keys: string[] = []
  const send = async (body: unknown, status?: number, content = '') => {
    const fetch = serve(body, status)
    await http.make('/api/a/create', { content }).catch(() => {})
    keys.push((JSON.parse(String(fetch.mock.calls[0]![1]!.body)) as { requestKey: string }).requestKey)
  }
  await send('', 504, '带伞')
  // The first may have been done: a refusal says nothing of that.
  await send({ code: 500 }, 200, '带伞')
  for (const content of ['带狗', '带伞', '带伞']) await send({ code: 200 }, 200, content)
  expect(keys.map((key) => keys.indexOf(key))).toEqual([0, 0, 2, 0, 4])
})
