import { table } from '@/runtime/table'

export type Key = string | number

export interface NavItem {
  key: Key
  title: string
  type?: string
  sort?: string
  /** A word that stands small before the title. */
  tag?: string
  /** What waits behind it: a dot says so. */
  dot?: string
}

/** What a tap on a tab or a choice of order or budget asks the page to show. */
export interface Choice {
  index?: number
  key?: Key
  title?: string
  sort?: string
  /** Bounds of the budget as typed. */
  costMin?: string
  costMax?: string
  type?: string
}

/** A page's own item, or a choice in its place. */
export type Change<Item extends NavItem> = Partial<Item> & Choice

/** A number equals its text, and 0 also equals nothing; two texts must be the same. */
export const isSame = (one: Key, other: Key) =>
  one === other || (typeof one !== typeof other && Number(one) === Number(other))

export type Order = 'asc' | 'desc'
export const orders: { order: Order; text: string; title: string }[] = [
  { order: 'asc', text: '预算升序', title: '升序' },
  { order: 'desc', text: '预算降序', title: '降序' },
]

export const orderChoice = (order: Order): Choice => ({
  index: 2,
  key: 'cost',
  sort: order,
  title: orders.find((known) => known.order === order)?.title,
})

/** Bounds typed the wrong way round change places. */
export const sortBounds = (min: string, max: string): [string, string] =>
  min && max && Number(min) > Number(max) ? [max, min] : [min, max]

const budgetTabs = table<Choice>({
  lately: { index: 1, key: 'lately', title: '最新' },
  cost: { index: 2, key: 'cost', title: '预算' },
  city: { index: 3, key: 'city', title: '同城' },
})

/** The list of the tab in front, narrowed to a budget; other tabs know none. */
export const budgetChoice = (tab: Key, costMin: string, costMax: string, order?: Order): Choice => {
  const chosen = budgetTabs[tab]
  if (!chosen) return {}
  const choice = { ...chosen, costMax, costMin }
  return tab === 'cost' ? { ...choice, sort: order === 'asc' ? 'asc' : 'desc' } : choice
}
