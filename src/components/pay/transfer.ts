import { useNavigation } from '@/common/navigation'
import { getUserId } from '@/common/session'
import { newId } from '@/platform/socket'
import { withLoading } from '@/runtime'
import { toast } from '@/store/state'
import { moneyMoved } from './outside'
import { isPaying, takeTurn } from './turn'
import { findUnsettled, forget, isAnswered, remember, settle } from './unsettled'

/**
 * The one way in which money is moved: `begin` runs the steps from the tap on, once it is known how the last transfer
 * ended; `transfer` sends. An answer that got lost is looked up, so that one wish is never done twice, and the next one
 * never taken for it. `what` names it in the person's words.
 */
export const useTransfer = (what: string) => {
  const { go, showModal } = useNavigation()

  const tell = (title: string, content: string) =>
    showModal({ title, content, showCancel: false, confirmText: '知道了' }).catch(() => {})

  const tellUnknown = (lost: string) =>
    showModal({
      title: `${lost}结果未知`,
      content: `没有收到${lost}结果。请先在钱包的资金明细中确认是否已扣款，再决定是否重新${lost}。`,
      cancelText: '知道了',
      confirmText: '查看钱包',
    }).then(
      () => go.navigateTo('/pages/user/wallet/index'),
      () => {},
    )

  /** The last one that was sent from here. */
  let sent = ''

  /**
   * `found` shows that the last one went through, which the person has just heard, and is told whether it was sent from
   * here; nothing else is sent then.
   */
  const begin = async (steps: () => Promise<unknown>, found?: (isOwn: boolean) => unknown) => {
    if (isPaying.value) return toast('正在支付，请稍候')
    await takeTurn(async () => {
      const last = findUnsettled()
      if (!last) return steps()
      const outcome = await withLoading('', () => settle(last)).catch(() => undefined)
      if (outcome === undefined) return void tellUnknown(last.what)
      if (!outcome) return steps()
      moneyMoved()
      await tell(`上一笔${last.what}已成功`, `本次没有扣款。如有需要，请重新${what}。`)
      await found?.(last.key === sent)
    })
  }

  const transfer = async <Answer>(send: (requestKey: string) => Promise<Answer>) => {
    const own = { key: newId(), userId: getUserId(), what }
    sent = own.key
    remember(own)
    try {
      const answer = await withLoading('', () => send(own.key))
      forget(own)
      return answer
    } catch (error) {
      // What no backend has written says nothing of the money.
      if (isAnswered(error)) {
        forget(own)
        throw error
      }
      const outcome = await withLoading('', () => settle(own)).catch(() => undefined)
      if (outcome) return outcome.answer as Answer
      if (outcome === undefined) void tellUnknown(what)
      else void tell(`${what}未完成`, `没有查到这笔${what}。可以重新${what}，不会重复扣款。`)
      throw error
    }
  }

  return { begin, transfer }
}
