import type { Flag } from '@contracts/common'
import { useRecord } from '@/common/record'
import { useRowSending, useSending } from '@/common/sending'
import { turn } from '@/common/toggle'
import { isOn } from '@/common/utils'
import { communityApi } from '@/api/communityApi'
import { bus, usePage, withLoading } from '@/runtime'
import { toast } from '@/store/state'
import type { Pager } from '../list'

/** The community whose settings page this is, with what says that none was named. */
export const useCommunity = () => {
  const { query } = usePage()
  const communityId = query.communityId ?? ''
  if (!communityId) void toast(Object.keys(query).length ? '参数错误.' : '参数错误')
  const community = useRecord(async () => (communityId ? communityApi.getCommunityInfo(communityId) : null))
  const isManage = () => ['quanzhu', 'admin'].includes(community.data?.role ?? '')
  return { communityId, community, isManage }
}

interface Options<Row> {
  keyOf: (row: Row) => string
  isManage: () => boolean
  /** The community's tab that shows these rows. */
  tab: number
  save: (order: { row: Row; weight: number }[]) => Promise<unknown>
  /** Turns it over and answers what holds then. */
  display: (row: Row) => Promise<Flag>
}

/** Managers put what a community shows into order, and show or hide it. */
export const useArranging = <Row extends { displayState: Flag }>(pager: Pager<Row>, { keyOf, isManage, tab, save, display }: Options<Row>) => {
  const { send } = useSending()
  const rows = useRowSending()
  const tellHome = () => bus.emit('community-PageInfo', { init: 'listUpdate', data: { tabKey: tab, key: tab } })

  const order = (list: Row[]) => send(async () => {
    pager.rows = list
    await withLoading('', () => save(list.map((row, index) => ({ row, weight: index + 1 }))))
    tellHome()
    await toast('设置成功')
    await pager.renew()
  })

  const confirm = ({ list }: { list: Row[] }) => (isManage() ? order(list) : toast('无权限!'))
  const setTop = (row: Row) => order([row, ...pager.rows.filter((other) => other !== row)])

  const checkboxChange = (row: Row) => rows.send(keyOf(row), async () => {
    const isWanted = !isOn(row.displayState)
    await turn(isWanted, async () => (await pager.ask(keyOf(row)))?.displayState, () => display(row))
    tellHome()
    void toast('设置成功')
    // An order that was saved meanwhile has brought the rows anew.
    const shown = pager.find(keyOf(row))
    if (shown) shown.displayState = Number(isWanted)
  })

  return { keyOf, confirm, setTop, checkboxChange }
}

