import { reactive, ref, shallowRef } from 'vue'
import type { Resource } from '@contracts/common'
import type { DynamicInfo } from '@contracts/dynamic'
import { longest } from '@contracts/lengths'
import { communityApi } from '@/api/communityApi'
import { dynamicApi } from '@/api/dynamicApi'
import { useSending } from '@/common/sending'
import { isNil } from '@/common/utils'
import { getUserInfo, toast } from '@/store/state'
import type { Answered, Thread } from './thread'

/** A comment being written, which outlives its sheet until it has been sent. */
export const useCommenting = (post: () => DynamicInfo | null | undefined, thread: Thread) => {
  const isOpen = ref(false)
  const draft = reactive({ content: '', resourceList: [] as Resource[] })
  /** Nothing while the post itself is commented on. */
  const answered = shallowRef<Answered>()
  const { isSending, send } = useSending()

  const open = (target?: Answered) => {
    answered.value = target
    isOpen.value = true
  }

  const mayComment = async (communityId: string | null) => {
    if (!communityId) return true
    const { member, state } = await communityApi.getCommentAuth(communityId)
    if (Number(member) === 0) toast('请先加入该社群')
    else if (Number(state) === 0) toast('您暂无该权限')
    else return true
    return false
  }

  const write = async ({ dynamicId, communityId }: DynamicInfo, target?: Answered) => {
    const written = { content: draft.content, resourceList: [...draft.resourceList] }
    if (target && written.content.length > longest.reply) return toast(`评论最多${longest.reply}字`)
    if (!(await mayComment(communityId))) return
    if (target) {
      const { commentId, replyId = '' } = target
      await dynamicApi.setReply({ commentId, replyId, ...written })
      void thread.readReplies(commentId)
    } else {
      await dynamicApi.setComment({ dynamicId, ...written })
      void thread.comments.refresh()
    }
    // What was typed since then is the next comment.
    if (draft.content === written.content) Object.assign(draft, { content: '', resourceList: [] })
  }

  const submit = () => {
    const record = post()
    if (!record || isSending.value) return
    if (!getUserInfo()) return toast('请先登录')
    if (isNil(draft.content)) return toast('评论不能为空')
    isOpen.value = false
    const target = answered.value
    void send(() => write(record, target))
  }

  return { isOpen, draft, answered, isSending, open, submit }
}
