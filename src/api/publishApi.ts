import type { Id, NamedGroup } from '@contracts/common'
import type { CommunityParam } from '@contracts/community'
import type { CoverImage, PartyCategory } from '@contracts/config'
import type { DynamicParam } from '@contracts/dynamic'
import type { TalkParam } from '@contracts/message'
import type { PartyParam } from '@contracts/party'
import { get, getBy, make, outside } from './calls'

export const publishApi = {
  getCategoryList: get<PartyCategory[]>('/api/configure/category-list'),
  getCategoryGalleryRandom: getBy<CoverImage[]>('/api/configure/category-gallery-random/'),
  getCategoryGalleryList: getBy<NamedGroup<CoverImage>[]>('/api/configure/category-gallery-list/'),
  setPartyCreate: make<PartyParam, { partyId: Id }>('/api/v3/party/create', { lasts: true }),
  setTalkCreate: make<TalkParam, { talkId: Id; userId: Id }>('/api/talk-group/create'),
  inputtips: outside(({ mapWebUrl, mapWebKey }) => `${mapWebUrl}/v3/assistant/inputtips?parameters&key=${mapWebKey}`),
  setDynamicCreate: make<DynamicParam>('/api/dynamic/create', { of: ['targetId'] }),
  setCommunityCreate: make<CommunityParam, { communityId: Id }>('/api/community/create'),
}
