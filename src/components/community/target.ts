import type { Id } from '@contracts/common'
import type { CommunityInfo, CommunityRow } from '@contracts/community'
import { communityApi } from '@/api/communityApi'
import { leftBy } from '@/common/left'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { isOn } from '@/common/utils'
import { getPages, usePage } from '@/runtime'
import { toast } from '@/store/state'
import { useMembership } from './join/membership'

/** A community as somebody may publish into it; nothing where they can't. */
export const readTarget = async (communityId: Id): Promise<CommunityInfo | undefined> => {
  const target = await communityApi.getDraftId(communityId)
  return target ? { ...(await communityApi.getCommunityInfo(communityId)), shareState: target.shareState } : undefined
}

/**
 * Chooses the community into which something is published. A member may choose any of theirs; whoever is none joins on
 * the way, where that takes no decision of others. The form, so many `steps` below, finds its record.
 */
export const useTarget = (steps = 1) => {
  const { go } = useNavigation()
  const { isSending, send, leave } = useSending()
  const page = usePage()
  const form = getPages()[getPages().indexOf(page) - steps]

  const accept = async (community: CommunityInfo) => {
    // Whoever has left meanwhile chose nothing.
    if (!page.view.visible) return
    if (form) leftBy(form).set('selectedComunity', community)
    await communityApi.setCommunityRegister({ id: community.communityId })
    void toast('选择成功')
    await leave(() => go.navigateBack(steps), 300)
  }

  /** What would be refused once all is written. */
  const refusePublishing = async (communityId: Id) => {
    const right = Number(await communityApi.getPublishAuth(communityId))
    if (right === 0) return '管理员暂未开放发布权限'
    return right === 2 ? '需加入24小时后\r\n选择该社群' : ''
  }

  const refuse = async ({ communityId, privacy, joinState, applyJoin, enableCheck }: CommunityInfo) => {
    const closed = await refusePublishing(communityId)
    if (closed) return closed
    if (privacy !== 'public') return '您还没有加入该社群'
    if (Number(joinState) !== 1) return '该社群不允许加入新成员'
    if (isOn(applyJoin)) return '申请加入消息正在审核中'
    return isOn(enableCheck) ? '您还没有加入该社群' : ''
  }

  const flow = useMembership<CommunityRow>({
    refuse,
    joined: ({ record, isWaiting }) => {
      // Its managers may have begun to decide who joins.
      if (isWaiting) void toast('申请加入消息正在审核中')
      else void choose(record)
      return true
    },
  })

  const choose = (row: CommunityRow) => send(async () => {
    const community = await communityApi.getCommunityInfo(row.communityId)
    if (community.role === 'visitor') return flow.join(row)
    const closed = String(community.memberState) === '-3' ? '请先续费' : await refusePublishing(row.communityId)
    return closed ? toast(closed) : accept(community)
  })

  return { flow, isSending, choose }
}
