/*
 * Checks object keys, picture picking and video upload with the platform's pickers, the
 * permissions and the upload itself replaced by mocks. Before each test the mocks are set to the
 * good case: permissions granted, two pictures picked, uploads answered with an address built from
 * the key. A test then overrides just the answers it is about, and the mocks are reset afterwards
 * so that nothing carries over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { keepFile } from '@/platform/files'
import { getImageInfo, pickImages, pickVideo } from '@/platform/images'
import { hideLoading, showLoading, showModal } from '@/runtime'
import { actionUploadVideo, chooseImage, getImgName, getName } from './pickers'
import { uploadImageAwait } from './upload'
import { getCamera, getWritePhoto, goSetting } from './utils/permissions'

vi.mock('./session', () => ({ getUserId: () => '42' }))
// orSayFailed hands its promise straight back, so a rejection reaches the test unchanged.
vi.mock('./upload', () => ({ uploadImageAwait: vi.fn(), orSayFailed: <T>(work: T) => work }))
vi.mock('./utils/permissions', () => ({
  getReadPhoto: async () => 1,
  getWritePhoto: vi.fn(),
  getCamera: vi.fn(),
  goSetting: vi.fn(),
}))
vi.mock('@/platform/images', () => ({ getImageInfo: vi.fn(), pickImages: vi.fn(), pickVideo: vi.fn() }))
vi.mock('@/runtime', () => ({ hideLoading: vi.fn(), showLoading: vi.fn(), showModal: vi.fn() }))

const upload = vi.mocked(uploadImageAwait)

beforeEach(() => {
  vi.mocked(getWritePhoto).mockResolvedValue(1)
  vi.mocked(getCamera).mockResolvedValue(1)
  vi.mocked(getImageInfo).mockResolvedValue({ path: '', width: 30, height: 20, orientation: 'up' })
  // Builds new files on each call, since the code under test releases a path once its upload has
  // ended.
  vi.mocked(pickImages).mockImplementation(async () => ['a.jpg', 'b.jpg'].map((name, place) => ({ ...keepFile(new File([], name)), place })))
  upload.mockImplementation(async (_, key) => `/local/oss/${key}`)
})
afterEach(() => void vi.resetAllMocks())

test('object keys', () => {
  expect(getName()).toMatch(/^42-\d{13}-[a-zA-Z0-9]{10}\.png$/)
  expect(getName('mp4')).toMatch(/\.mp4$/)
  // The key ends at the extension, so "?w=100" falls away.
  expect(getImgName('https://files.example.com/42-1-a.jpeg?w=100')).toBe('42-1-a.jpeg')
  expect(getImgName('/local/oss/42-1-a.png')).toBe('42-1-a.png')
})

test('picked pictures come back uploaded, with their sizes', async () => {
  const records = await chooseImage(1, 3)
  expect(pickImages).toHaveBeenCalledWith({ source: 'album', count: 3 })
  expect(records).toHaveLength(2)
  for (const record of records!) expect(record).toMatchObject({ scaling: '30,20', url: `/local/oss/${record.name}` })
})

test('a failed upload rejects only when the others have ended', async () => {
  let finish: (url: string) => void = () => {}
  upload.mockRejectedValueOnce(new Error('refused'))
  // The first upload fails at once, while this second one stays open until finish is called.
  upload.mockReturnValueOnce(new Promise((resolve) => (finish = resolve)))
  const settled = vi.fn()
  const choosing = chooseImage(0, 2)
  choosing.then(settled, settled)
  await vi.waitFor(() => expect(upload).toHaveBeenCalledTimes(2))
  // A timer runs after the pending promise callbacks, so a rejection that didn't wait for the
  // second upload would have reached settled by now.
  await new Promise((resolve) => setTimeout(resolve))
  expect(settled).not.toHaveBeenCalled()
  finish('/b')
  await expect(choosing).rejects.toThrow('refused')
})

test('a refused permission is explained, and nothing is picked', async () => {
  vi.mocked(getCamera).mockResolvedValue(0)
  vi.mocked(showModal).mockResolvedValue(true)
  await expect(chooseImage(1)).resolves.toBeUndefined()
  expect(showModal).toHaveBeenCalledWith({
    content: '请允许获取摄像头权限,更好的体验Velmora',
    confirmText: '去设置',
  })
  expect(goSetting).toHaveBeenCalledOnce()
  expect(pickImages).not.toHaveBeenCalled()
})

test('a video keeps its extension; its mask goes only when the upload fails', async () => {
  vi.mocked(pickVideo).mockImplementation(async () => keepFile(new File([], 'Party.MOV')))
  await expect(actionUploadVideo()).resolves.toMatchObject({
    name: expect.stringMatching(/\.mov$/),
    scaling: '1:1',
    type: 'video',
  })
  expect(showLoading).toHaveBeenCalledOnce()
  expect(hideLoading).not.toHaveBeenCalled()

  upload.mockRejectedValueOnce(new Error('refused'))
  await expect(actionUploadVideo()).rejects.toThrow('refused')
  // The count covers both runs, so the one call belongs to the failed upload.
  expect(hideLoading).toHaveBeenCalledOnce()
})
