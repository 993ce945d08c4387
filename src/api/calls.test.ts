import { expect, it, vi } from 'vitest'
import { connect, type Endpoint } from './calls'
import { communityApi } from './communityApi'
import { loginApi } from './loginApi'
import { partyDetailApi } from './partyDetailApi'
import { publishApi } from './publishApi'
import { settingApi } from './settingApi'
import { userApi } from './userApi'

const asked: unknown[][] = []
const note = (verb: string) => async (path: string, body?: object) => void asked.push(body ? [verb, path, body] : [verb, path]) as never
connect({ get: note('GET'), post: note('POST'), make: note('POST') }, { mapWebUrl: 'https://map.example', mapWebKey: 'key' })

it('asks as the backend wants each kind of endpoint', async () => {
  await userApi.getUserAvatarList('5,6')
  await partyDetailApi.getAvatar('5/7')
  await communityApi.getCardUserInfo('7', '5')
  await settingApi.setUserUpdateBaseInfo({ nickname: '小满' }, 'nickname')
  await loginApi.loginOut()
  expect(asked).toEqual([
    ['GET', '/api/user/batch-avatar-info/5,6'],
    ['GET', '/api/user/community-avatar-info/5/7'],
    ['GET', '/api/community/member-card/info/7/5'],
    ['POST', '/api/user-update/nickname', { nickname: '小满' }],
    ['POST', '/api/user/logout'],
  ])
})

it('keeps the session from outside services', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response())
  asked.length = 0
  await publishApi.inputtips()
  await communityApi.getPlatformLinkInfo('https://elsewhere.example/page')
  expect(fetched.mock.calls).toEqual([
    ['https://map.example/v3/assistant/inputtips?parameters&key=key', undefined],
    ['https://elsewhere.example/page', { method: 'POST' }],
  ])
  expect(asked).toEqual([])
})

it('gives each address one line, which other names refer to', () => {
  const modules = import.meta.glob<Record<string, object>>('./*Api.ts', { eager: true })
  const lines = new Set(Object.values(modules).flatMap((module) => Object.values(Object.values(module)[0]!) as Partial<Endpoint>[]))
  const addresses = [...lines].filter(({ path }) => path).map(({ verb, path }) => `${verb} ${path}`)
  expect(addresses.length).toBeGreaterThan(400)
  expect(addresses).toEqual([...new Set(addresses)])
})
