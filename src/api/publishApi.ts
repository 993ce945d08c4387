/*
 * Binds the endpoints for creating parties, talks, dynamics and communities, and for the
 * categories and cover images to pick from. The four create calls share one helper, `publish`, and
 * all but the dynamic's declare the new id in their answer.
 */
import type { Id, NamedGroup } from '@contracts/common'
import type { CommunityParam } from '@contracts/community'
import type { CoverImage, PartyCategory } from '@contracts/config'
import type { DynamicParam } from '@contracts/dynamic'
import type { TalkParam } from '@contracts/message'
import type { PartyParam } from '@contracts/party'
import { get, getBy, outside, publish } from './calls'

/**
 * `inputtips` is the one entry without a fixed path: its address is put together from the
 * `mapWebUrl` and `mapWebKey` handed to the callback.
 */
export const publishApi = {
  getCategoryList: get<PartyCategory[]>('/api/configure/category-list'),
  getCategoryGalleryRandom: getBy<CoverImage[]>('/api/configure/category-gallery-random/'),
  getCategoryGalleryList: getBy<NamedGroup<CoverImage>[]>('/api/configure/category-gallery-list/'),
  setPartyCreate: publish<PartyParam, { partyId: Id }>('/api/v3/party/create'),
  setTalkCreate: publish<TalkParam, { talkId: Id; userId: Id }>('/api/talk-group/create'),
  inputtips: outside(({ mapWebUrl, mapWebKey }) => `${mapWebUrl}/v3/assistant/inputtips?parameters&key=${mapWebKey}`),
  setDynamicCreate: publish<DynamicParam>('/api/dynamic/create'),
  setCommunityCreate: publish<CommunityParam, { communityId: Id }>('/api/community/create'),
}
