import type { NavItem } from '@/components/tabs/tabs'

export interface HomeTab extends NavItem {
  key: 0 | 1 | 2 | 3 | 4 | 5
  /** The smaller tabs below it, and which of them is chosen. */
  list: (NavItem & { key: string })[]
  selectType: string
}

const tab = (key: HomeTab['key'], title: string, selectType = '', list: Record<string, string> = {}): HomeTab =>
  ({ key, title, selectType, list: Object.entries(list).map(([name, word]) => ({ key: name, title: word })) })

export const homeTabs = (): HomeTab[] => [
  tab(0, '大厅', 'comment', { recommend: '推荐', lately: '最新', comment: '回复', article: '文章' }),
  tab(1, '群聊', 'lately', { lately: '最新', city: '同城' }),
  tab(2, '活动', 'lately', { recommend: '推荐', lately: '即将开始', distance: '同城', online: '线上', history: '回顾' }),
  tab(3, '橱窗'),
  tab(4, '会员'),
  tab(5, '简介'),
]

/** Selects what an address or another page names; anything else is the hall. */
export const tabOf = (tabs: HomeTab[], tabKey: unknown, type?: string) => {
  const chosen = tabs.find(({ key }) => key === Number(tabKey)) ?? tabs[0]!
  if (type && chosen.list.some(({ key }) => key === type)) chosen.selectType = type
  return chosen.key
}
