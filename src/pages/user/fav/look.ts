/*
 * Works out how one row of the favourites looks and where it leads. The row's sourceType decides
 * each time, while the details come mostly from sourceInfo, whose filled ids depend on that type.
 */
import type { CollectType, FavouriteRow } from '@contracts/user'
import { overflowText } from '@/common/filters'
import { queryParams } from '@/common/utils'
import { forwardMark } from '@/components/dynamic/forwardMark'
import { wordsOf } from '@/components/dynamic/post'
import { KEYMAP } from '@/store/state'

export const kinds: Record<CollectType, string> = { 'party': '活动', 'talk-group': '群聊', 'dynamic': '动态', 'article': '文章' }

export const titleOf = ({ sourceType, subject, content, contentType, sourceInfo }: FavouriteRow) => {
  // Parties and group chats are titled by their subject, cut by overflowText; they return here, so
  // contentType matters only for the other types.
  if (sourceType === 'party' || sourceType === 'talk-group') return overflowText(subject, 20)
  if (contentType !== 'forward') return sourceType === 'article' ? subject : wordsOf(content)
  // A forward is titled by its own words followed by a mark for what it passes on; without a mark,
  // the words are left out too.
  const mark = forwardMark(sourceInfo.targetType)
  return mark && wordsOf(content) + mark
}

/** Parties and wishes always have one. */
export const pictureOf = ({ sourceType, sourceInfo }: FavouriteRow) => {
  if (sourceType === 'talk-group') return sourceInfo.avatar || KEYMAP.default.image
  const first = sourceInfo.resourceList?.[0]?.url
  // Posts and articles without a picture give an empty string, not the default image.
  return first || (sourceType === 'party' ? KEYMAP.default.image : '')
}

/** Where a favourite leads: route and query. */
export const targetOf = ({ sourceType, sourceInfo }: FavouriteRow): [route: string, query: string] | undefined => {
  const { partyId, talkId, dynamicId } = sourceInfo
  switch (sourceType) {
    case 'party':
      return ['/pages/party/index', queryParams({ partyId })]
    case 'talk-group':
      // The talk's id travels under the name groupId.
      return ['/pages/partyWish/view', queryParams({ groupId: talkId })]
    case 'dynamic':
    case 'article':
      return ['/pages/dynamic/index', queryParams({ dynamicId })]
    default:
      return undefined
  }
}
