// @vitest-environment jsdom
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { uploadImageAwait } from '@/common/upload'
import { keepPictures, type PickedFile } from '@/platform/images'
import { pressBack } from '@/runtime'
import { loading } from '@/runtime/overlays'
import { usePictures } from './pictures'

vi.mock('@/common/navigation', () => ({ askWhether: vi.fn() }))
vi.mock('@/common/pickers', () => ({ getName: () => 'a.png' }))
vi.mock('@/common/upload', () => ({ uploadImageAwait: vi.fn() }))
vi.mock('@/common/utils', () => ({ getCamera: vi.fn(), getReadPhoto: vi.fn(), getWritePhoto: vi.fn() }))
vi.mock('@/platform/images', () => ({ getImageInfo: async (path: string) => ({ path }), keepPictures: vi.fn() }))

it('pictures pasted while others go up lie under one mask until the last of them, and Back stops them', async () => {
  let arrive = (_url: string) => {}
  vi.mocked(uploadImageAwait).mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  const picture: PickedFile = { path: 'blob:a', name: '', type: '', size: 1, place: 0 }
  // The second ones take long to look at.
  vi.mocked(keepPictures).mockResolvedValueOnce([picture]).mockReturnValueOnce(new Promise(() => {}))
  const upload = effectScope().run(usePictures)!
  const take = vi.fn()
  const [first, second] = [upload({ files: [], take }), upload({ files: [], take })]
  await vi.waitFor(() => expect(uploadImageAwait).toHaveBeenCalled())
  expect(keepPictures).toHaveBeenCalledOnce()

  arrive('/oss/a.png')
  expect(await first).toBe(true)
  expect(take).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(keepPictures).toHaveBeenCalledTimes(2))
  expect(loading.value).toBeDefined()
  pressBack('system')
  expect(await second).toBe(false)
  expect(loading.value).toBeUndefined()
})
