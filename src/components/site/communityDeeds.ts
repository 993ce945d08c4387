/*
 * Lists the deeds by which a community is pinned, recommended, hidden or removed within a site.
 * Each deed joins its words, first for doing and second for undoing, with the request to send and,
 * where needed, what follows on it.
 */
import type { CurationState, SiteCommunity } from '@contracts/site'
import type { Id } from '@contracts/common'
import { siteApi } from '@/api/siteApi'
import type { Deed } from '@/components/manage/deeds'
import { bus } from '@/runtime'

/**
 * Reaches whoever listens for this event on the bus; nothing is awaited.
 */
const tellHome = () => bus.emit('site-PageInfo', { init: 'update' })

/** What a site's owner may do with one of its communities. */
export const communityDeeds = (siteId: Id, { communityId }: SiteCommunity, removed: () => void): Deed<CurationState>[] => {
  const pair = { siteId, communityId }
  return [
    {
      flag: 'top',
      labels: ['置顶', '取消置顶'],
      questions: ['是否确认设置置顶', '是否取消置顶'],
      confirms: ['确认置顶', '确认取消'],
      words: ['设置成功', '取消成功'],
      // `setManageTop` pins other things too, so the community is named once more as the target.
      act: () => siteApi.setManageTop({ ...pair, targetId: communityId, targetType: 'community' }),
      done: tellHome,
    },
    {
      flag: 'recommend',
      labels: ['推荐', '取消推荐'],
      questions: ['是否确认推荐该项活动', '是否取消推荐'],
      confirms: ['确认推荐', '确认取消'],
      words: ['推荐成功', '取消成功'],
      act: () => siteApi.setCommunityRecommend(pair),
      done: tellHome,
    },
    {
      flag: 'hidden',
      labels: ['遮蔽', '取消遮蔽'],
      questions: ['是否确认遮蔽该项文章', '是否取消遮蔽'],
      confirms: ['确认遮蔽', '确认取消'],
      words: ['遮蔽成功', '取消成功'],
      // Hiding has no `done`, so unlike the other deeds it sends no event to the home.
      act: () => siteApi.setCommunityHidden(pair),
    },
    {
      labels: ['移出站点', ''],
      questions: ['是否确认移出站点', ''],
      confirms: ['确认移出', ''],
      words: ['移出成功', ''],
      // Without a `flag` there is no state to turn back, which is why the second words are empty.
      act: () => siteApi.setRemoveSite(pair),
      done: () => {
        tellHome()
        removed()
      },
    },
  ]
}
