import { isOn } from '@/common/utils'
import type { MyPartyInfo } from '@contracts/party'

export type Action =
  | 'shareGroup' | 'cancelGroup' | 'sessions' | 'invite' | 'members' | 'rate'
  | 'close' | 'finish' | 'cancelJoin' | 'quit' | 'remove'

export interface Control {
  action: Action
  text: string
  icon?: string
  hasDot?: boolean
  badge?: string
}

const open = '2'
const started = '3'
const ended = '1'
const closed = '-2'
const grouping = '-10'

const states = ({ sessionState, joinState }: MyPartyInfo) => ({ session: String(sessionState), join: String(joinState) })

export const isGrouping = (row: MyPartyInfo) => states(row).join === grouping

/** Stands for all of the viewer's sessions of a party; the pages of one party list them singly. */
export const isSeries = ({ multiSession }: MyPartyInfo, isWithin: boolean) => isOn(multiSession) && !isWithin

/** What the viewer can do around the party. */
export const leftControls = (row: MyPartyInfo, isWithin: boolean): Control[] => {
  const { session, join } = states(row)
  const controls: Control[] = []
  if (isSeries(row, isWithin)) controls.push({ action: 'sessions', text: `${row.totalJoinRecord}场 >` })
  if (Number(join) <= 0) return controls
  const icon = '/static/img/my/icon_member.png'
  if (session === open) controls.push({ action: 'invite', text: '邀请', icon: '/static/img/my/icon_share.png' })
  if (session === open || session === started) controls.push({ action: 'members', text: '成员', icon, hasDot: row.unHandleNum > 0 })
  if (session === ended) controls.push({ action: 'members', text: '成员', icon, badge: String(row.commentAllMember) === '0' ? '评价' : '' })
  if (String(row.commentState) === '0' && ![closed, open, started].includes(session)) {
    controls.push({ action: 'rate', text: '对局评价' })
  }
  return controls
}

/** What changes the viewer's own record. */
export const rightControls = (row: MyPartyInfo, isWithin: boolean): Control[] => {
  const { session, join } = states(row)
  const remove: Control = { action: 'remove', text: '删除记录' }
  if (row.role === 'master') {
    if (isSeries(row, isWithin)) return [{ action: 'sessions', text: '多场次管理 >' }]
    if (session === open) return [{ action: 'close', text: '关闭' }]
    if (session === started) return [{ action: 'finish', text: '完成' }]
    return session === ended || session === closed ? [remove] : []
  }
  if (join === grouping) return [{ action: 'cancelGroup', text: '关闭' }]
  if (Number(join) < 0 || Number(session) < 0 || (isWithin && session === ended)) return [remove]
  if (join === '0') return [{ action: 'cancelJoin', text: '取消报名' }]
  return join === '1' && session === open && !Number(row.price) ? [{ action: 'quit', text: '申请退出' }] : []
}
