/*
 * Checks that the links given out by the configuration and by communities lead somewhere a
 * stranger can go. The first test compares them with the app's own routes, the second follows the
 * server's redirects.
 */
import { expect, it } from 'vitest'
import type { CommunityInfo } from '@contracts/community'
import type { ConfigParams } from '@contracts/config'
import { routes } from '@/routes'
import { communities } from '../community/seed'
import { as, serve } from '../testing'

it('every link that is shared opens for a stranger', async () => {
  const { core } = serve()
  const params = (await as(core).get('/api/configure/param-list')).data as ConfigParams
  // Picks the links to pages by name; fees, rates and the download addresses stay out.
  const links = Object.entries(params).filter(([name]) => /h5\.url$|^promote\..*url$/.test(name))
  // Were the pattern to match nothing, the loop below would pass without checking anything.
  expect(links.length).toBeGreaterThan(8)
  // The name is compared too, only so that a failure tells which link it was.
  for (const [name, link] of links) expect([name, routes[new URL(link).pathname]?.isOpen]).toEqual([name, true])
})

it("a community's own address leads to it, an unknown one to the app", async () => {
  const { core } = serve()
  const { communityId } = communities[0]!
  const { website } = (await as(core).get(`/api/home-page/community/info/${communityId}`)).data as CommunityInfo
  // An absolute address stays as it is, while 'nobody' takes the place of the last part of the
  // community's own path.
  const lead = async (address: string) => (await core.http.inject(new URL(address, website).pathname)).headers.location
  expect(await lead(website)).toBe(`/pages/community/index?communityId=${communityId}`)
  expect(await lead('nobody')).toBe('/')
})
