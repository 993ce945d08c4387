import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { connect } from '@/api/calls'
import { keepFile, uploadFile } from '@/platform/files'
import { getImageInfo, writeJpeg } from '@/platform/images'
import { showModal, showToast } from '@/runtime'
import { uploadImage, uploadImageAwait } from './upload'

vi.mock('@/runtime', () => ({ showModal: vi.fn(), showToast: vi.fn() }))
vi.mock('@/platform/images', async (original) => ({
  ...(await original<typeof import('@/platform/images')>()),
  getImageInfo: vi.fn(),
  writeJpeg: vi.fn(),
}))

const http = { get: vi.fn(), post: vi.fn(), make: vi.fn() }
connect(http)

const fetched = vi.fn<(url: string, init: { body: FormData }) => Promise<Response>>()
class Upload {
  static latest: Upload
  upload: { onprogress?: () => void } = {}
  status = 0
  responseText = ''
  onloadend!: () => void
  private url = ''
  open(_verb: string, url: string) {
    this.url = url
    Upload.latest = this
  }

  send(body: FormData) {
    const answer = async (response: Response) => {
      this.responseText = await response.text()
      this.status = response.status
    }
    void fetched(this.url, { body }).then(answer).catch(() => {}).finally(() => this.onloadend())
  }

  abort() {
    this.onloadend()
  }
}
const photo = new File(['photo'], 'photo.jpg', { type: 'image/jpeg' })
const sentForm = () => [...fetched.mock.calls[0]![1].body]
const lying = (orientation: 'up' | 'left') =>
  vi.mocked(getImageInfo).mockResolvedValue({ path: '', width: 2, height: 1, orientation })

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2025-04-30T08:15:02.123Z'), toFake: ['Date'] })
  vi.stubGlobal('XMLHttpRequest', Upload)
  vi.stubGlobal('fetch', async () => new Response(''))
  fetched.mockImplementation(async () => new Response(''))
  http.post.mockResolvedValue(undefined)
  lying('up')
})
afterEach(() => {
  vi.useRealTimers()
  vi.resetAllMocks()
})

test('an upright photo goes as it is, behind its signed policy, and is checked', async () => {
  await expect(uploadImageAwait(keepFile(photo).path, 'u1.png')).resolves.toBe('/local/oss/u1.png')
  expect(fetched.mock.calls[0]![0]).toBe('/local/oss/')
  expect(sentForm()).toEqual([
    ['key', 'u1.png'],
    [
      'policy',
      'eyJleHBpcmF0aW9uIjoiMzAyNC0wOC0zMVQwODoxNTowMi4xMjNaIiwiY29uZGl0aW9ucyI6W1siY29udGVudC1sZW5ndGgtcmFuZ2UiLDAsNTM2ODcwOTEyMF1dfQ==',
    ],
    ['OSSAccessKeyId', 'localaccesskeyid00000001'],
    ['signature', '4/FZrA2Rf6sFHXyJQfjR7qRWRrY='],
    ['success_action_status', '200'],
    ['file', photo],
  ])
  expect(http.post).toHaveBeenCalledWith('/api/upload/check', { url: '/local/oss/u1.png' })
})

test('a photo that lies on its side is sent as a turned copy; other files are never opened as pictures', async () => {
  lying('left')
  const copy = new File(['turned'], 'copy.jpg', { type: 'image/jpeg' })
  vi.mocked(writeJpeg).mockResolvedValue(keepFile(copy).path)
  await uploadImageAwait(keepFile(photo).path, 'a.png', '', null, 'no')
  expect(writeJpeg).toHaveBeenCalledWith(expect.objectContaining({ rotate: 270, quality: 80 }))
  expect(await (sentForm().at(-1)![1] as File).text()).toBe('turned')
  expect(http.post).not.toHaveBeenCalled()

  vi.mocked(getImageInfo).mockClear()
  await uploadImageAwait(keepFile(new File(['x'], 'a.mov', { type: 'video/quicktime' })).path, 'a.mov')
  await uploadImageAwait(keepFile(new File(['x'], 'a.xlsx')).path, 'a.xlsx')
  await uploadImageAwait('/static/mp4/cover.png', 'a.png')
  expect(getImageInfo).not.toHaveBeenCalled()
})

test('a failure reaches both the callback and the promise, and gives no address', async () => {
  const { path } = keepFile(photo)
  const success = vi.fn()
  const fail = vi.fn()
  const failing = (message: object) => expect(uploadImage(path, 'a.png', success, fail)).rejects.toMatchObject(message)

  fetched.mockResolvedValueOnce(new Response('<Error/>', { status: 403 }))
  await failing({ message: '上传错误:{"status":403,"body":"<Error/>"}' })
  expect(fetched).toHaveBeenCalledOnce()
  expect(showToast).toHaveBeenLastCalledWith('上传失败')
  fetched.mockRejectedValueOnce(0).mockRejectedValueOnce(0)
  await failing({ status: 0, wxaddinfo: '/local/oss/' })
  expect(showToast).toHaveBeenLastCalledWith('网络连接失败')
  http.post.mockRejectedValueOnce({ data: { msg: '违规' } })
  await failing({ data: { msg: '违规' } })

  expect(fail).toHaveBeenCalledTimes(3)
  expect(success).not.toHaveBeenCalled()
})

test('a lost answer is asked for again under the same key', async () => {
  fetched.mockRejectedValueOnce(0).mockResolvedValueOnce(new Response('', { status: 503 }))
  await expect(uploadImageAwait(keepFile(photo).path, 'a.png')).rejects.toMatchObject({ status: 503 })
  fetched.mockRejectedValueOnce(0)
  await expect(uploadImageAwait(keepFile(photo).path, 'a.png')).resolves.toBe('/local/oss/a.png')
  expect(new Set(fetched.mock.calls.map(([, { body }]) => body.get('key')))).toEqual(new Set(['a.png']))
})

test('an upload takes the time it needs, and so do those that wait for it, but not on a dead line', async () => {
  vi.useFakeTimers()
  fetched.mockReturnValue(new Promise(() => {}))
  const ended = vi.fn()
  const { path } = keepFile(photo)
  for (let times = 0; times < 2; times++) void uploadFile({ url: '/', path }).catch(ended)
  for (let times = 0; times < 5; times++) {
    await vi.advanceTimersByTimeAsync(20_000)
    Upload.latest.upload.onprogress!()
  }
  await vi.advanceTimersByTimeAsync(29_000)
  expect(ended).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(ended).toHaveBeenCalledTimes(2)
  expect(ended).toHaveBeenCalledWith(expect.objectContaining({ status: 0 }))
})

test('without a file there is a word, and no upload', async () => {
  await expect(uploadImageAwait('', 'a.png')).resolves.toBeUndefined()
  expect(showModal).toHaveBeenCalledWith({ title: '图片错误', content: '请重试', showCancel: false })
  expect(fetched).not.toHaveBeenCalled()
})
