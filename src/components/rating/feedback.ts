/*
 * Sends feedback about the session and users named in the page's query, then reports success and
 * leaves the page. Without both ids it complains at setup and again on each submit, and nothing is
 * stored.
 */
import type { Resource } from '@contracts/common'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { usePage } from '@/runtime'
import { toast } from '@/store/state'

interface Feedback {
  content: string
  resourceList: Resource[]
}

/** For the pages around the feedback box: sends it about the people that the page was opened for. */
export const useFeedback = (store: (given: Feedback & { sessionId: string; targetUserId: string }) => Promise<void>) => {
  const { sessionId, userIds } = usePage().query
  const { go } = useNavigation()
  const { isSending, send, leave } = useSending()
  const isComplete = Boolean(sessionId && userIds)
  if (!isComplete) void toast('参数错误')

  const submit = (given: Feedback) =>
    send(async () => {
      if (!sessionId || !userIds) return toast('参数错误')
      // If storing throws, neither the success message nor the way back is reached.
      await store({ ...given, sessionId, targetUserId: userIds })
      void toast('提交成功')
      await leave(() => go.navigateBack())
    })
  // Callers get an empty `userIds` when either id is missing, even if the users are known.
  return { userIds: isComplete ? userIds : '', isSending, submit }
}
