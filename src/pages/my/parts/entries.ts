import type { PartyBadge } from '@contracts/party'
import type { UserCounts } from '@contracts/user'
import type { MyIconName } from '@/components/my/icons'

interface Entry {
  label: string
  route: string
  query?: Record<string, string | number>
  /** Also for whoever isn't signed in. */
  isOpen?: boolean
}

interface Sign extends Entry {
  icon: MyIconName
}

export const counters: (Entry & { count: keyof UserCounts })[] = [
  { count: 'mutualFollowNum', label: '互相关注', route: '/pages/user/mutualFollowList/index', query: { type: 'follow' } },
  { count: 'followNum', label: '关注', route: '/pages/user/followFansList/index', query: { type: 'follow' } },
  { count: 'fansNum', label: '粉丝', route: '/pages/user/fanList/index', query: { type: 'fans' } },
  { count: 'collectNum', label: '收藏', route: '/pages/user/fav/index' },
  { count: 'browsePartyNum', label: '足迹', route: '/pages/user/browse/index' },
]

export const allParties: Entry = { label: '全部', route: '/pages/user/party/index' }

/** `dot` names the count that asks for attention. */
export const parties: (Sign & { dot?: keyof PartyBadge })[] = [
  { icon: 'clock', label: '未开始', route: allParties.route, query: { state: 0 }, dot: 'notHandle' },
  { icon: 'play', label: '进行中', route: allParties.route, query: { state: 1 } },
  { icon: 'done', label: '已完成', route: allParties.route, query: { state: 2 } },
  { icon: 'cancelled', label: '已取消', route: allParties.route, query: { state: 3 } },
  { icon: 'star', label: '评价', route: allParties.route, query: { state: 4 }, dot: 'notRecommend' },
]

export const own: Sign[] = [
  { icon: 'post', label: '我的动态', route: '/pages/user/dynamic/index' },
  { icon: 'people', label: '我的社群', route: '/pages/user/community/index' },
]

export const benefits: Entry = { label: '查看权益', route: '/pages/user/zorviCard/benefits', isOpen: true }

export const tools: Sign[] = [
  { icon: 'ticket', label: '我的票券', route: '/pages/user/ticket/index' },
  { icon: 'settle', label: '验票结算', route: '/pages/user/master/index' },
  { icon: 'wallet', label: '我的钱包', route: '/pages/user/wallet/index' },
  { icon: 'gift', label: '邀请有礼', route: '/pages/user/promote/index' },
  { icon: 'pelbo', label: 'Pelbo主页', route: '/pages/user/pelbo/index' },
  { icon: 'calendar', label: '我的日程', route: '/pages/user/schedule/plan/index' },
  { icon: 'rank', label: '达人排名', route: '/pages/user/rankList/index' },
  { icon: 'place', label: '附近的人', route: '/pages/discover/nearby/index', isOpen: true },
  { icon: 'talk', label: '聊天室', route: '/pages/partyWish/list/index' },
  { icon: 'draft', label: '草稿箱', route: '/pages/user/draft/index' },
]

export type { Entry }
