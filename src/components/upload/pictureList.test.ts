// @vitest-environment jsdom
import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { uploadPicture } from '@/common/pickers'
import { releaseFile } from '@/platform/files'
import { pickImages } from '@/platform/images'
import { loading } from '@/runtime/overlays'
import { pressBack } from '@/runtime'
import { usePictureList } from './pictureList'

const askWhether = vi.hoisted(() => vi.fn())
vi.mock('@/common/navigation', () => ({ useNavigation: () => ({ askWhether }) }))
vi.mock('@/common/pickers', () => ({ uploadPicture: vi.fn() }))
vi.mock('@/common/utils', () => {
  const allow = async () => 1
  return { getCamera: allow, getReadPhoto: allow, getWritePhoto: allow }
})
vi.mock('@/platform/files', () => ({ releaseFile: vi.fn(), mayPass: (error: Error) => error.message === 'offline' }))
vi.mock('@/platform/images', () => ({ pickImages: vi.fn() }))

const running = new Map<string, (outcome: string) => void>()
const end = async (path: string, outcome: 'well' | 'refused' | 'offline' = 'well') => {
  await vi.waitFor(() => expect(running.has(path)).toBe(true))
  running.get(path)!(outcome)
  running.delete(path)
  await new Promise((resolve) => setTimeout(resolve))
}
const record = (name: string) => ({ name, scaling: '3,2', url: `/oss/${name}`, type: 'image' })

beforeEach(() => {
  vi.clearAllMocks()
  running.clear()
  vi.mocked(uploadPicture).mockImplementation(
    (path) =>
      new Promise((resolve, reject) => {
        const { type: _, ...resource } = record(path)
        running.set(path, (outcome) => (outcome === 'well' ? resolve(resource) : reject(new Error(outcome))))
      }),
  )
})

const listOf = async (...names: string[]) => {
  const scope = effectScope()
  const list = scope.run(() => usePictureList(9))!
  vi.mocked(pickImages).mockResolvedValue(names.map((path, place) => ({ path, name: path, type: '', size: 1, place })))
  await list.pick()
  const states = () => list.pictures.value.map(({ path, state }) => `${path} ${state}`)
  return { ...list, scope, states }
}

test('they go up one after another, and sending waits for them', async () => {
  const { finish, states } = await listOf('a', 'b', 'c')
  await end('a')
  expect([...running.keys()]).toEqual(['b'])
  expect(states()).toEqual(['a done', 'b uploading', 'c uploading'])
  const sent = finish()
  expect(loading.value?.title).toContain('1/3')
  await end('b')
  expect(loading.value?.title).toContain('2/3')
  await end('c')
  expect(await sent).toEqual(['a', 'b', 'c'].map(record))
  expect(loading.value).toBeUndefined()
})

test('a failed one is marked while the others stay, and is tried again on its own or before sending', async () => {
  const { finish, pictures, retry, states } = await listOf('a', 'b')
  await end('a', 'refused')
  await end('b')
  expect(states()).toEqual(['a failed', 'b done'])

  retry(pictures.value[0]!)
  expect(states()).toEqual(['a uploading', 'b done'])
  await end('a', 'refused')

  askWhether.mockResolvedValueOnce(false)
  expect(await finish()).toBeUndefined()
  expect(states()).toEqual(['a failed', 'b done'])

  askWhether.mockResolvedValueOnce(true)
  const sent = finish()
  await end('a')
  expect(await sent).toEqual(['a', 'b'].map(record))
  expect(uploadPicture).toHaveBeenCalledTimes(4)
})

test('a dead line is waited for once, and each can be tried again', async () => {
  const { pictures, retry, states } = await listOf('a', 'b', 'c')
  await end('a')
  await end('b', 'offline')
  expect(states()).toEqual(['a done', 'b failed', 'c failed'])
  retry(pictures.value[2]!)
  await end('c')
  expect(states()).toEqual(['a done', 'b failed', 'c done'])
})

test('the way back ends the waiting and not the uploads; a removed picture is not sent', async () => {
  const { finish, pictures, remove } = await listOf('a', 'b')
  const stopped = finish()
  pressBack('system')
  expect(await stopped).toBeUndefined()
  expect(loading.value).toBeUndefined()

  remove(pictures.value[0]!)
  expect(releaseFile).not.toHaveBeenCalled()
  await end('a')
  expect(releaseFile).toHaveBeenCalledWith('a')
  await end('b')
  expect(await finish()).toEqual([record('b')])
})

test('who has left the form sends nothing', async () => {
  const { finish, scope } = await listOf('a')
  const sent = finish()
  scope.stop()
  expect(await sent).toBeUndefined()
  expect(loading.value).toBeUndefined()
})
