import type { DynamicInfo } from '@contracts/dynamic'
import { useNavigation } from '@/common/navigation'
import { queryParams } from '@/common/utils'

let opened: DynamicInfo | undefined

/** Opens a post's page, which shows the record of its card until it has read its own. */
export const useOpenPost = () => {
  const { go } = useNavigation()
  return (post: DynamicInfo) => {
    opened = post
    return go.navigateTo('/pages/dynamic/index', queryParams({ dynamicId: encodeURIComponent(post.dynamicId) }))
  }
}

/** For the page: what the card knew of this post. */
export const takeOpened = (dynamicId: string) => {
  const post = opened?.dynamicId === dynamicId ? { ...opened } : undefined
  opened = undefined
  return post
}
