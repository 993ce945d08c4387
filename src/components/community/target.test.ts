// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import type { CommunityInfo, CommunityRow } from '@contracts/community'
import { communityApi } from '@/api/communityApi'
import { go } from '@/common/navigation'
import { mounted } from '../mounted'
import { useTarget } from './target'

/**
 * The role is `member`, so `choose` goes straight to its own checks and never enters the joining
 * flow.
 */
const member = { communityId: '3', name: '拼图社', role: 'member', memberState: 1 } as CommunityInfo

/**
 * Only an accepted choice is registered, so the number of these calls tells whether it went
 * through.
 */
const register = vi.spyOn(communityApi, 'setCommunityRegister')

beforeEach(() => {
  register.mockReset().mockResolvedValue()
  vi.spyOn(go, 'navigateBack').mockReturnValue()
})

// The columns are `memberState`, the publishing right and whether the choice is taken. In the last
// row the right is 1, so only the `-3` can be what refuses.
it.each([
  ['takes the choice of a member who may publish there', 1, 1, true],
  ['refuses where only managers publish, before anything is written', 1, 0, false],
  ['refuses who joined today, where that counts', 1, 2, false],
  ['refuses whose membership has run out', '-3', 1, false],
])('%s', async (_, memberState, right, isTaken) => {
  vi.spyOn(communityApi, 'getCommunityInfo').mockResolvedValue({ ...member, memberState })
  vi.spyOn(communityApi, 'getPublishAuth').mockResolvedValue(right)
  let choose: ReturnType<typeof useTarget>['choose']
  // `useTarget` has to run inside a component's setup; `choose` is carried out of it, and the
  // component renders nothing.
  await mounted({ setup: () => ((choose = useTarget().choose), () => null) })
  await choose!(member as CommunityRow)
  expect(register).toHaveBeenCalledTimes(isTaken ? 1 : 0)
})
