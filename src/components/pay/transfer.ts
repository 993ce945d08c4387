import { watch } from 'vue'
import { now } from '@/common/clock'
import { unreachable } from '@/common/faults'
import { go, showModal, type DialogOptions } from '@/common/navigation'
import { getUserId } from '@/common/session'
import { newId } from '@/platform/socket'
import { showToast, usePage, withLoading } from '@/runtime'
import { toast } from '@/store/state'
import { moneyMoved } from './outside'
import { isPaying, takeTurn } from './turn'
import { findUnsettled, forget, isAnswered, remember, settle, type Unsettled } from './unsettled'

/** What has become of money is told to its owner wherever they are by now, and to nobody else. */
const tell = async ({ userId }: Unsettled, options: DialogOptions) =>
  getUserId() === userId && showModal(options).then(() => true, () => false)

/** For good where nobody will ever know. */
const tellUnknown = async (lost: Unsettled, isForGood: boolean) => {
  const { what, isFree } = lost
  if (isFree) void toast(unreachable)
  const isCurious = !isFree && (await tell(lost, {
    title: `${what}结果未知`,
    content: `没有收到${what}结果。请先在钱包的资金明细中确认是否已扣款，再决定是否重新${what}。`,
    cancelText: '知道了',
    confirmText: '查看钱包',
  }))
  if (isForGood) forget(lost)
  if (isCurious) void go.navigateTo('/pages/user/wallet/index')
}

/**
 * The one way in which money is moved: `begin` runs the steps from the tap on, once it is known how the last transfer
 * ended; `transfer` sends. An answer that got lost is looked up, so that one wish is never done twice, and the next one
 * never taken for it. `what` names it in the person's words. `isSameWish` is for what can be had only once: the tap
 * asks for the last one from here again, and the page tells of it as if it had just been answered.
 */
export const useTransfer = (what: string, isSameWish = () => false) => {
  const { view } = usePage()

  /** The last one that was sent from here. */
  let sent = ''
  /** On other pages its person may have given back what it bought. */
  let hasStayed = false
  watch(() => view.visible, () => (hasStayed = false), { flush: 'sync' })

  /**
   * `found` shows that the last one went through, which the person has just heard. It is told whether that was sent from
   * here, and what it was answered; nothing else is sent then.
   */
  const begin = async (steps: () => unknown, found?: (isOwn: boolean, answer: unknown) => unknown) => {
    if (isPaying.value) return toast('正在支付，请稍候')
    await takeTurn(async () => {
      const last = findUnsettled()
      if (!last) return steps()
      const outcome = await withLoading('', () => settle(last)).catch(() => undefined)
      if (outcome === undefined || outcome === 'untold') return void tellUnknown(last, !!outcome)
      // Whoever has left meanwhile wants nothing more of this page.
      if (!outcome) return view.visible && steps()
      moneyMoved()
      const isOwn = last.key === sent
      const isHeard = (isOwn && hasStayed && isSameWish()) || (await tell(last, {
        title: `上一笔${last.what}已成功`, content: `本次没有扣款。如有需要，请重新${what}。`, showCancel: false, confirmText: '知道了',
      }))
      if (!isHeard) return
      forget(last)
      await found?.(isOwn, outcome.answer)
    })
  }

  /** The same for steps that take no turn yet: whether they may begin. */
  const isClear = async (found?: Parameters<typeof begin>[1]) => {
    let isFree = !findUnsettled()
    if (!isFree) await begin(() => (isFree = true), found)
    return isFree
  }

  const transfer = async <Answer>(send: (requestKey: string) => Promise<Answer>, isFree = false) => {
    const own: Unsettled = { key: newId(), userId: getUserId(), what, isFree, time: now() }
    sent = own.key
    hasStayed = view.visible
    remember(own)
    /** The page tells what came of it, unless it was left. Where its person has gone, it waits for them. */
    const done = async (answer: Answer) => {
      if (getUserId() !== own.userId) throw new Error('another person is here')
      if (!view.visible) await showToast(`${what}已完成`)
      forget(own)
      return answer
    }
    let answer: Answer
    try {
      answer = await withLoading('', () => send(own.key))
    } catch (error) {
      // What no backend has written says nothing of the money.
      if (isAnswered(error)) {
        forget(own)
        throw error
      }
      const outcome = await withLoading('', () => settle(own)).catch(() => undefined)
      if (outcome === undefined || outcome === 'untold') void tellUnknown(own, !!outcome)
      else if (outcome) return done(outcome.answer as Answer)
      else if (!isFree) {
        void tell(own, {
          title: `${what}未完成`, content: `没有查到这笔${what}。可以重新${what}，不会重复扣款。`, showCancel: false, confirmText: '知道了',
        })
      }
      throw error
    }
    return done(answer)
  }

  return { begin, isClear, transfer }
}
