import { computed, reactive, ref } from 'vue'
import { myApi } from '@/api/myApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import { reportFault } from '@/common/faults'
import { useNavigation } from '@/common/navigation'
import { isNil, isOn, money } from '@/common/utils'
import { emptyDraft } from '@/components/form/draft'
import { formOf } from '@/components/pay/orders'
import { useTransfer } from '@/components/pay/transfer'
import { isPaying } from '@/components/pay/turn'
import { isAnswered } from '@/components/pay/unsettled'
import { useTimers } from '@/runtime'
import { toast, userWalletInfo } from '@/store/state'
import type { Money } from '@contracts/common'
import type { FormItem, SignUpForm } from '@contracts/form'
import type { PartyInfo } from '@contracts/party'
import type { Keyed } from '@contracts/wallet'

/** What somebody signs up for. It is fixed when the sign-up begins: what was shown is what is charged. */
export interface Order<Answer> {
  /** In yuan. */
  price: Money
  /** What a free sign-up asks all the same: whether the account is known, or a whole payment. */
  freeNeeds?: 'account' | 'payment'
  send: (terms: Keyed & { form: SignUpForm; price: Money }) => Promise<Answer>
  /** Whether the page still stands at this one, where it offers several. */
  isChosen?: () => boolean
  /** Shows how things stand by now, after a sign-up that failed. */
  reload: () => unknown
  /** The seat is taken; until this ends, nothing else can be sent. */
  done: (answer: Answer) => unknown
}

/**
 * The way to a seat, the same on every page that sells one: the party's form, the account, the phone, the
 * pay password, the balance, the password prompt, the request. `start` begins it from the page's own first
 * step; it runs again once the form is filled. `JoinSteps` shows the form and the prompt.
 */
export const useJoining = (start: () => unknown, { lowBalance = '余额不足' } = {}) => {
  const { go, showModal } = useNavigation()
  const timers = useTimers()
  const isUnderWay = ref(false)
  /** Also while a payment runs elsewhere. */
  const isBusy = computed(() => isUnderWay.value || isPaying.value)
  const form = reactive({ isOpen: false, isFilled: false, items: [] as FormItem[], draft: emptyDraft() })
  const prompt = reactive({ isOpen: false, amount: '0' as Money })
  let pay: (() => Promise<unknown>) | undefined
  /** The last sign-up, whose answer may be found only at the next tap. */
  let last: { isChosen: () => boolean; finish(answer: unknown): unknown }
  const { begin, isClear, transfer } = useTransfer('报名', () => last.isChosen())
  const found = (isOwn: boolean, answer: unknown) => isOwn && last.finish(answer)

  /** Runs the steps after a tap. Further taps do nothing until these have stopped. */
  const attempt = async (steps: () => Promise<unknown>) => {
    if (isUnderWay.value) return
    if (isPaying.value) return toast('正在支付，请稍候')
    isUnderWay.value = true
    try {
      if (await isClear(found)) await steps()
    } catch (error) {
      reportFault(error)
    } finally {
      isUnderWay.value = false
    }
  }

  /** Whether the party has all the answers it wants; if not, its form opens. */
  const hasForm = async ({ partyId, formState }: Pick<PartyInfo, 'partyId' | 'formState'>) => {
    if (!isOn(formState) || form.isFilled) return true
    form.items = await partyDetailApi.getFormItem(partyId)
    form.isOpen = true
    return false
  }

  const fillForm = () => {
    form.isOpen = false
    form.isFilled = true
    void start()
  }

  const signUp = async <Answer>({ price, send, isChosen = () => true, reload, done }: Order<Answer>) => {
    const finish = (answer: Answer) => {
      Object.assign(form, { draft: emptyDraft(), isFilled: false })
      return done(answer)
    }
    last = { isChosen, finish }
    let answer: Answer
    try {
      const terms = { form: formOf(form.draft), price }
      answer = await transfer((requestKey) => send({ ...terms, requestKey }), money(price).lte(0))
    } catch (error) {
      // The questions may have changed: the next tap shows them, with what was answered.
      if (isAnswered(error)) form.isFilled = false
      return reload()
    }
    await finish(answer)
  }

  const checkout = async <Answer>(order: Order<Answer>) => {
    const { price, freeNeeds } = order
    const submit = () => begin(() => signUp(order), found)
    const isFree = money(price).lte(0)
    if (isFree && !freeNeeds) return submit()

    const account = await myApi.getUserAccountInfo()
    if (!account) return go.navigateTo('/pages/login/index')
    if (isFree && freeNeeds === 'account') return submit()
    if (isNil(account.phone)) {
      timers.after(100, () => void go.navigateTo('/pages/my/setting/account/bindMobile'))
      return
    }
    if (!isOn(account.setPayPassword)) return go.navigateTo('/pages/my/setting/account/setPay/verify')

    const { cashMoney } = await userWalletInfo()
    if (money(cashMoney).lt(money(price))) {
      await showModal({ title: lowBalance, cancelText: '取消报名', confirmText: '去充值' })
      return go.navigateTo('/pages/user/wallet/recharge/index')
    }
    pay = submit
    Object.assign(prompt, { isOpen: true, amount: price })
  }

  /** The pay password was right. It pays for one order, once. */
  const setPayOk = () => {
    const submit = pay
    pay = undefined
    if (submit) void attempt(submit)
  }

  return reactive({ isBusy, form, prompt, attempt, hasForm, fillForm, checkout, setPayOk })
}

export type Joining = ReturnType<typeof useJoining>
