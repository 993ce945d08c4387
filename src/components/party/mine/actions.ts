import { reactive, shallowRef } from 'vue'
import type { Id } from '@contracts/common'
import type { JoinPrivacy, MyPartyInfo, PinTuanInfo } from '@contracts/party'
import { partyApi } from '@/api/partyApi'
import { now } from '@/common/clock'
import { useLeft } from '@/common/left'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { queryParams } from '@/common/utils'
import type { Pager } from '@/components/list'
import { useTimers } from '@/runtime'
import { getUserInfo, toast } from '@/store/state'
import type { Action } from './controls'

interface Place {
  pager: Pager<MyPartyInfo>
  /** The sessions of one party; their dialogs say less. */
  isWithin?: boolean
  /** Whether a row stays, with its new state, when it was closed, finished or cancelled. */
  keeps?: () => boolean
  /** Opens the sessions of a row. */
  openSessions?: (row: MyPartyInfo) => void
  afterGroup: () => void
}

const notice = '经检测,当前组局中已有成员报名,请在组局开始前'

/**
 * What can be done from a card of one's own parties. Dialogs stay open long and lists are read again meanwhile,
 * so a row is found anew by its record when something has happened to it.
 */
export const useRecordActions = ({ pager, isWithin = false, keeps = () => false, openSessions, afterGroup }: Place) => {
  const { go, askWhether } = useNavigation()
  const { isSending, send } = useSending({ refused: pager.renew })
  const timers = useTimers()
  const left = useLeft()

  /** The row whose audience is being chosen, or which is being left. */
  const popup = reactive({ privacy: false, quit: false })
  const chosen = shallowRef<MyPartyInfo>()
  const sharing = reactive({ isOpen: false, group: undefined as PinTuanInfo | undefined })

  const later = (joinId: Id, change: (row: MyPartyInfo) => void, delay = 200) =>
    timers.after(delay, () => {
      const row = pager.find(joinId)
      if (row) change(row)
    })
  const removeLater = (joinId: Id) => timers.after(200, () => pager.remove(joinId))
  /** The row takes its new state where the list shows all states. */
  const settle = (joinId: Id, state: Partial<MyPartyInfo>, delay?: number) =>
    later(joinId, (row) => (keeps() ? Object.assign(row, state) : pager.remove(joinId)), delay)

  const openPopup = (name: keyof typeof popup) => (row: MyPartyInfo) => {
    chosen.value = row
    popup[name] = true
  }

  const savePrivacy = (joinPrivacy: JoinPrivacy) =>
    send(async () => {
      const { joinId } = chosen.value!
      try {
        await partyApi.setSessionPrivacy({ joinId, privacy: joinPrivacy })
      } catch (error) {
        if (isWithin) popup.privacy = false
        throw error
      }
      popup.privacy = false
      toast('设置成功')
      later(joinId, (row) => (row.joinPrivacy = joinPrivacy))
    })

  const quit = (reasonId: Id, reason: string) =>
    send(async () => {
      if (!reasonId) return toast('请选择退出原因')
      popup.quit = false
      const content = '退出需要得到局主的审核,请在提交后查看审核信息'
      if (!(await askWhether({ title: '确认退出当前局', content }))) return
      await partyApi.setSessionQuit({ joinId: chosen.value!.joinId, reasonId, reason })
      toast('提交成功,等待审核')
    })

  const close = async ({ joinId, sessionId, joinPlayer, unHandleNum, price }: MyPartyInfo) => {
    const title = '关闭组局'
    if (joinPlayer > 0 || unHandleNum > 0) {
      const content = Number(price) > 0
        ? `${notice}24小时与成员协调退票,超出时限范围,将无法关闭组局.`
        : `${notice}与成员协调退出组局,超出时限范围,将无法关闭组局.`
      return askWhether({ title, content, showCancel: false, confirmText: '我知道了' })
    }
    if (!(await askWhether({ title, content: '关闭组局后将即时生效,生效后对应组局不可用.' }))) return
    await partyApi.setSessionClose({ sessionId, reasonId: '', reason: '' })
    toast('关闭成功')
    settle(joinId, { sessionState: '-2', sessionStateDesc: '局主取消', cancelTime: now() }, 100)
  }

  const finish = async ({ joinId, sessionId }: MyPartyInfo) => {
    const content = isWithin
      ? '组局完成,若当前局涉及售票收益,则收益将在5-10分钟内到账,可在[我的-我的钱包] 查询到账明细'
      : '确认后,成员已缴纳押金将在1个工作日内退还至账户余额中'
    if (!(await askWhether({ title: '确认完成当前局', content }))) return
    await partyApi.setSessionConfirm({ id: sessionId })
    toast('设置成功')
    const state = { sessionState: '1', sessionStateDesc: '完成' }
    if (isWithin) settle(joinId, state)
    else later(joinId, (row) => Object.assign(row, state))
  }

  const cancelJoin = async ({ joinId }: MyPartyInfo) => {
    const question = isWithin
      ? { title: '确认取消吗' }
      : { title: '确认取消报名', content: '取消后,可在当前局满员/开始前,再次申请报名' }
    if (!(await askWhether(question))) return
    await partyApi.setCancelJoin({ id: joinId })
    toast('取消成功')
    settle(joinId, { joinState: '-2', joinStateDesc: '取消报名' })
  }

  const remove = async ({ joinId }: MyPartyInfo) => {
    if (!(await askWhether({ title: '确认删除记录吗', content: '删除后记录无法恢复,是否确认删除?' }))) return
    await partyApi.setDeleteRecord({ id: joinId })
    toast('删除成功')
    removeLater(joinId)
  }

  const cancelGroup = async ({ group }: MyPartyInfo) => {
    if (!group || !(await askWhether({ title: '取消拼团', content: '取消后动作不可撤回，是否确认取消拼团？' }))) return
    await partyApi.setCancelGroup({ id: group.groupId })
    toast('取消成功')
    afterGroup()
  }

  const shareGroup = async (row: MyPartyInfo) => {
    if (!row.group) return
    sharing.group = await partyApi.getGroupDetail(row.group.groupId)
    sharing.isOpen = true
  }

  const invite = (row: MyPartyInfo) => {
    left.set('shareMessage', row)
    const { inviteCode } = getUserInfo() || {}
    void go.navigateTo('/pages/user/siteShare/index', queryParams({ type: 1, inviteCode }))
  }

  const openSession = (route: string) => ({ partyId, sessionId }: MyPartyInfo) =>
    void go.navigateTo(route, queryParams({ partyId, sessionId }))

  const inTurn = (work: (row: MyPartyInfo) => unknown) => (row: MyPartyInfo) => void send(() => work(row))

  const actions: Record<Action | 'open' | 'privacy', (row: MyPartyInfo) => void> = {
    open: ({ sessionId }) => void go.navigateTo('/pages/party/index', queryParams({ sessionId })),
    privacy: openPopup('privacy'),
    quit: openPopup('quit'),
    sessions: (row) => openSessions?.(row),
    members: openSession('/pages/user/party/member'),
    rate: openSession('/pages/comment/creat/index'),
    invite,
    close: inTurn(close),
    finish: inTurn(finish),
    cancelJoin: inTurn(cancelJoin),
    remove: inTurn(remove),
    cancelGroup: inTurn(cancelGroup),
    shareGroup: inTurn(shareGroup),
  }

  return reactive({
    isSending, popup, chosen, sharing, isWithin, savePrivacy, quit,
    act: (action: keyof typeof actions, row: MyPartyInfo) => actions[action](row),
  })
}

export type RecordActions = ReturnType<typeof useRecordActions>
