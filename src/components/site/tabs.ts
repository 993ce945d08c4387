const named = (titles: Record<string, string>) => Object.entries(titles).map(([key, title]) => ({ key, title }))

/** The tabs of a site's home with the smaller ones below them, and which of these is in front at first. */
export const siteTabs = () => [
  { key: 0, title: '动态', selectType: 'comment', subList: named({ recommend: '推荐', lately: '最新', comment: '回复', article: '文章' }) },
  {
    key: 1, title: '活动', selectType: 'lately',
    subList: named({ recommend: '推荐', lately: '即将开始', distance: '距离', online: '线上', history: '回顾' }),
  },
]
