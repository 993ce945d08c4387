import type { PartyBadge } from '@contracts/party'
import { table } from '@/runtime/table'

/** The states by which one's own parties are chosen, in the order of the menus. */
const states = [
  { name: '全部', state: '' },
  { name: '未开始', state: 0 },
  { name: '进行中', state: 1 },
  { name: '已完成', state: 2 },
  { name: '已取消', state: 3 },
  { name: '待评价', state: 4 },
]

export const stateAt = (position: number) => states[position]?.state ?? ''

/** The menu of states, with dots where something waits for the viewer. */
export const stateMenu = (chosen: number, badge: Partial<PartyBadge> = {}) => {
  const handle = Number(badge.notHandle) > 0
  const rate = Number(badge.notRecommend) > 0
  const dots = table<boolean>({ 全部: handle || rate, 未开始: handle, 待评价: rate })
  return { chosen, hasDot: handle || rate, options: states.map(({ name }) => ({ name, hasDot: dots[name] })) }
}

/** The position that an address asks for; what the menu doesn't have is "all". */
export const positionOf = (value: string | undefined, offset = 0) => {
  const position = value ? Number(value) + offset : 0
  return states[position] ? position : 0
}
