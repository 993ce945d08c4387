/*
 * Checks the api modules against endpoints.json, which lists a verb and path for each method name.
 * One generated test per module calls its methods with placeholder ids and compares what reaches
 * the mocked http object. The methods that use fetch directly are skipped there and have their own
 * test below.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { http } from '@/common/http'
import { communityApi } from './communityApi'
import { configApi } from './configApi'
import { discoverApi } from './discoverApi'
import { dynamicApi } from './dynamicApi'
import endpoints from './endpoints.json'
import { forwardApi } from './forwardApi'
import { indexApi } from './indexApi'
import { loginApi } from './loginApi'
import { messageApi } from './messageApi'
import { myApi } from './myApi'
import { partyApi } from './partyApi'
import { partyDetailApi } from './partyDetailApi'
import { publishApi } from './publishApi'
import { settingApi } from './settingApi'
import { siteApi } from './siteApi'
import { siteJoinApi } from './siteJoinApi'
import { smsCodeApi } from './smsCodeApi'
import { uploadApi } from './uploadApi'
import { userApi } from './userApi'

// Vitest hoists this above the imports, so the api modules already receive the fake http when they
// load.
vi.mock('@/common/http', () => ({ http: { get: vi.fn(), post: vi.fn() } }))
const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response())
// Clearing drops the recorded calls but keeps the stubbed fetch answer.
afterEach(() => void vi.clearAllMocks())

type Method = (...values: unknown[]) => unknown

/**
 * The keys double as lookup names in endpoints.json, so they must match its top-level keys.
 */
const modules = {
  loginApi,
  smsCodeApi,
  settingApi,
  configApi,
  uploadApi,
  forwardApi,
  myApi,
  userApi,
  partyApi,
  partyDetailApi,
  publishApi,
  communityApi,
  siteJoinApi,
  siteApi,
  messageApi,
  dynamicApi,
  discoverApi,
  indexApi,
}

/**
 * These POST methods take no body, so the path must be the sole argument that reaches http.
 */
const bodiless = ['loginOut', 'getSendPayPassword', 'setUserBrowseEmpty', 'setPelboActive']
const outside = ['inputtips', 'getPlatformLinkInfo']

it.each(Object.entries(modules))('%s asks for its endpoints', (name, module) => {
  const expected: Record<string, string> = endpoints[name as keyof typeof endpoints]
  // Fails both for a method without an entry and for an entry without a method, so a rename must
  // be made in both places.
  expect(Object.keys(module).sort()).toEqual(Object.keys(expected).sort())

  for (const [method, endpoint] of Object.entries(expected)) {
    if (outside.includes(method)) continue
    // afterEach runs only between tests; without this, calls[0] would still belong to the first
    // method of the loop.
    vi.clearAllMocks()
    // An entry of the form "GET /api/x/{id}" gives the verb GET, the value "id" and the expected
    // path "/api/x/id".
    const [verb, template = ''] = endpoint.split(' ')
    const ids = template.match(/\{\w+\}/g) ?? []
    const path = template.replace(/[{}]/g, '')
    const values = ids.map((id) => id.slice(1, -1))
    // This one is given both of its ids as one value.
    const given = method === 'getAvatar' ? [values.join('/')] : values
    // The result is not awaited, so a method must reach http before it returns.
    const call = (module as unknown as Record<string, Method>)[method]!

    if (verb === 'GET') {
      call(...given)
      // Only the path is compared, leaving further arguments unchecked; the method name is there
      // to identify a failure.
      expect([method, ...vi.mocked(http.get).mock.calls[0]!.slice(0, 1)]).toEqual([method, path])
      expect(http.post).not.toHaveBeenCalled()
    } else {
      const body = bodiless.includes(method) ? [] : [{ method }]
      call(...body, ...given)
      // Here the whole argument list counts, so an extra argument fails.
      expect([method, ...vi.mocked(http.post).mock.calls[0]!]).toEqual([method, path, ...body])
      expect(http.get).not.toHaveBeenCalled()
    }
  }
})

it('keeps the session from outside services', async () => {
  await publishApi.inputtips()
  await communityApi.getPlatformLinkInfo('https://elsewhere.example/page')

  // The exact options matter: added headers or credentials would break the match.
  expect(fetched.mock.calls).toEqual([
    [endpoints.publishApi.inputtips.split(' ')[1], undefined],
    ['https://elsewhere.example/page', { method: 'POST' }],
  ])
  expect(http.get).not.toHaveBeenCalled()
  expect(http.post).not.toHaveBeenCalled()
})
