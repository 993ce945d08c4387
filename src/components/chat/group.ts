import { computed, shallowRef } from 'vue'
import type { LocalMessage } from '@contracts/chat'
import type { Id } from '@contracts/common'
import type { GroupChatInfo } from '@contracts/message'
import { messageApi } from '@/api/messageApi'
import { reportFault } from '@/common/faults'
import { isFinal } from '@/common/http'
import { useEvent } from '@/runtime'

/** A group's record as its chat needs it. Until it has come, nothing is refused. */
export const useGroup = (getId: () => Id) => {
  const groupInfo = shallowRef<GroupChatInfo>()
  /** Why not even its record is for this person. */
  const closed = shallowRef('')

  const load = async () => {
    const id = getId()
    try {
      const found = await messageApi.getGroupInfo(id)
      if (id !== getId()) return
      groupInfo.value = found
      closed.value = ''
    } catch (error) {
      if (id === getId() && isFinal(error)) closed.value = error.data.msg ?? ''
      reportFault(error)
    }
  }

  // Somebody came or went, or the group is no more.
  useEvent<{ data?: Partial<LocalMessage> }>('groupPage_Info', ({ data }) => {
    if (data?.messageType === 'RC:GrpNtf' && String(data.groupId) === getId()) void load()
  })

  const refusal = computed(() => {
    if (closed.value) return closed.value
    if (Number(groupInfo.value?.state) === -2) return '该群组已解散'
    return groupInfo.value && Number(groupInfo.value.member) === 0 ? '您当前不在此群组' : ''
  })
  /** Told above the messages as well. */
  const tip = computed(() => closed.value || (refusal.value && [-2, 1].includes(Number(groupInfo.value?.state)) ? refusal.value : ''))

  return { groupInfo, load, refusal, tip }
}
