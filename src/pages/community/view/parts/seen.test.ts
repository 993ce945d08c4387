import { expect, it } from 'vitest'
import type { CommunityInfo } from '@contracts/community'
import { storage } from '@/platform/storage'
import { keepSeen } from './seen'

it('keeps what a stranger looked at, repeats too, and lets the oldest go before storage is full', () => {
  const look = (communityId: string, describeHtml = '') => keepSeen({ communityId, describeHtml } as CommunityInfo)
  const seen = () => storage.get<CommunityInfo[]>('communityLists')?.map(({ communityId }) => communityId)

  for (const communityId of ['1', '2', '2']) look(communityId)
  expect(seen()).toEqual(['1', '2', '2'])
  look('3', 'x'.repeat(299_900))
  expect(seen()).toEqual(['2', '3'])
})
