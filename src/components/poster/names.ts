import { communityApi } from '@/api/communityApi'

/** The name on a person's member card in the record's community; none outside communities, or without a card. */
export const cardName = async ({ communityId, userId }: { communityId?: string | null; userId: string }) =>
  communityId ? (await communityApi.getCardUserInfo(communityId, userId))?.nickname : undefined
