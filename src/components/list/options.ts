/** What every list shows and does unless its page says otherwise. */
export const listOptions = {
  /** Distances in px. */
  down: {
    textInOffset: '下拉刷新',
    textOutOffset: '释放更新',
    textLoading: '加载中 ...',
    offset: 80,
  },
  up: {
    textLoading: '加载中 ...',
    textNoMore: '已经全部加载完毕',
    offset: 40,
  },
  /** Appears after this many px; its place and width are in layout units. */
  toTop: { offset: 1000, right: 20, bottom: 120, width: 72 },
  empty: { icon: '/static/img/common/empty/logo.png', tip: '这里什么都没有~' },
  network: { icon: '/static/img/network/no_network.png', tip: '重新加载' },
}
