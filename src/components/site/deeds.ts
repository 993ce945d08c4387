/*
 * Reads how a post, a party or a chat room is curated within a site, and lists the deeds that
 * change this. `kind` decides what differs between them: the request, the words of the questions
 * and which deeds are offered. `readState` and `deedsOn` take the same item, so a caller can
 * describe it once for both.
 */
import type { Id } from '@contracts/common'
import type { CurationState } from '@contracts/site'
import { siteApi } from '@/api/siteApi'
import { siteJoinApi } from '@/api/siteJoinApi'
import type { Deed } from '@/components/manage/deeds'
import { bus } from '@/runtime'

export type Kind = 'dynamic' | 'party' | 'talk'

interface Item {
  kind: Kind
  siteId: Id
  communityId: Id
  targetId: Id
  userId: Id
  /**
   * Looked at only for kind 'dynamic', when pinning.
   */
  isArticle?: boolean
}

/**
 * The functions are taken off their objects, so they must work without `this`. All three are used
 * for the state they answer with, whatever their names say.
 */
const readers = { dynamic: siteApi.getDynamicState, party: siteApi.setPartyState, talk: siteJoinApi.getTalkSite }

export const readState = ({ kind, siteId, targetId, userId }: Item) => readers[kind]({ siteId, targetId, userId })

const tellHome = () => bus.emit('site-PageInfo', { init: 'update' })

const pinQuestions = { dynamic: '是否确认设置置顶', party: '是否确认置顶该项活动', talk: '是否确认置顶该心愿' }
const hideQuestions = { dynamic: '是否确认遮蔽该项文章', party: '是否确认遮蔽该项活动', talk: '是否确认遮蔽该心愿' }
const cancels = '确认取消'

export const deedsOn = ({ kind, siteId, communityId, targetId, isArticle }: Item, hidden: () => void): Deed<CurationState>[] => {
  const place = { siteId, communityId }

  const top: Deed<CurationState> = {
    flag: 'top',
    labels: ['置顶', '取消置顶'],
    questions: [pinQuestions[kind], '是否取消置顶'],
    confirms: ['确认置顶', cancels],
    words: ['置顶成功', '取消成功'],
    // A 'dynamic' is pinned as 'article' or 'post'; 'party' and 'talk' go out under their own
    // names.
    act: () => siteApi.setManageTop({ ...place, targetId, targetType: kind === 'dynamic' ? (isArticle ? 'article' : 'post') : kind }),
    done: tellHome,
  }
  const recommend: Deed<CurationState> = {
    flag: 'recommend',
    labels: ['推荐', '取消推荐'],
    questions: ['是否确认推荐该项活动', '是否取消推荐'],
    confirms: ['确认推荐', cancels],
    words: ['推荐成功', '取消成功'],
    // A room never gets here, as the list below leaves this deed out for it. So what isn't a party
    // is a post.
    act: () => (kind === 'party'
      ? siteApi.setPartyRecommend({ ...place, partyId: targetId })
      : siteApi.setDynamicRecommend({ ...place, dynamicId: targetId })),
    done: tellHome,
  }
  const hide: Deed<CurationState> = {
    flag: 'hidden',
    labels: ['遮蔽', '取消遮蔽'],
    questions: [hideQuestions[kind], '是否取消遮蔽'],
    confirms: ['确认遮蔽', cancels],
    words: ['遮蔽成功', '取消成功'],
    // The requests are wrapped in functions so that only the one for `kind` is sent; plain calls
    // in this object would send all three.
    act: () =>
      ({
        dynamic: () => siteApi.setDynamicHidden({ ...place, dynamicId: targetId }),
        party: () => siteApi.setPartyHidden({ ...place, partyId: targetId }),
        talk: () => siteApi.setPartyWishHidden({ ...place, talkId: targetId }),
      })[kind](),
    // The home hears only of rooms, the caller of each kind.
    done: () => {
      if (kind === 'talk') tellHome()
      hidden()
    },
  }
  return kind === 'talk' ? [top, hide] : [top, recommend, hide]
}
