import { reactive, shallowRef } from 'vue'
import type { Id } from '@contracts/common'
import type { CommunityInfo, FeePackage } from '@contracts/community'
import type { FormDraft, FormItem, SignUpForm } from '@contracts/form'
import { communityApi } from '@/api/communityApi'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { isOn } from '@/common/utils'
import { useLoginWord } from '@/components/login/word'
import { emptyDraft } from '@/components/form/draft'
import { formOf } from '@/components/pay/orders'
import { offeredPackages, type Membership } from '@/components/pay/rules'
import { isPaying } from '@/components/pay/turn'
import { toast } from '@/store/state'
import { inviteOnly, ownerStays, refusalOf, type Joinable } from './rules'
import { tellStanding } from './standing'

/** What is being paid for, as it stood when the sheet opened. */
interface Sale {
  buyType: 'join' | 'buy' | 'reNew'
  record: Joinable & Membership
  packages: FeePackage[]
}

export interface Joined<Row> {
  record: Row
  isPaid: boolean
  /** A manager decides yet. */
  isWaiting: boolean
}

interface Options<Row> {
  /** The page was opened from a card that somebody shared. */
  isShared?: boolean
  /** After each join and application. Answering true, the page goes on by itself; else a popup tells of it. */
  joined?: (joined: Joined<Row>) => unknown
  /** The viewer has paid for more time, or has left: the page reads its record again. */
  changed?: (record: Joinable) => unknown
  /** The popup was confirmed. */
  confirmed?: (record: Joinable) => unknown
}

/**
 * The ways into a community, on to another term, and out, the same on every page that offers them: questions, payment
 * sheet, application and welcome. `MembershipSteps` shows them. A record given to `join` tells afterwards how the
 * viewer stands: its `role` is "member", or its `applyJoin` 1 while a manager decides.
 */
export const useMembership = <Row extends Joinable>({ isShared, joined, changed, confirmed }: Options<Row> = {}) => {
  const { showModal, askWhether } = useNavigation()
  const isSignedIn = useLoginWord()
  const { send } = useSending()

  const form = reactive({ isOpen: false, items: [] as FormItem[], draft: emptyDraft() })
  const sheet = reactive({ isOpen: false })
  const sale = shallowRef<Sale>()
  const welcome = reactive({ isOpen: false })
  const welcomed = shallowRef<Joinable>()

  /** Who is on the way in, and what each community was answered: another try doesn't ask again. */
  let entrant: Row | undefined
  const answers = new Map<Id, SignUpForm>()
  const answersTo = ({ communityId }: Joinable) => answers.get(communityId)

  const take = (record: Row, isPaid: boolean) => {
    const isWaiting = isOn(record.enableCheck)
    if (isWaiting) record.applyJoin = 1
    else record.role = 'member'
    tellStanding(record)
    if (joined?.({ record, isPaid, isWaiting }) === true) return
    welcomed.value = { ...record }
    welcome.isOpen = true
  }

  const openSheet = async (buyType: Sale['buyType'], record: Sale['record']) => {
    const packages = offeredPackages(await communityApi.getCommunityPrice(record.communityId))
    sale.value = { buyType, record, packages }
    sheet.isOpen = true
  }

  /** Whatever starts while a payment runs would be taken for what was paid. */
  const begin = (work: () => unknown) => {
    if (!isPaying.value) void send(work)
  }

  const enter = (record: Row) => begin(async () => {
    const { communityId } = record
    if (entrant?.communityId !== communityId) form.draft = emptyDraft()
    entrant = record
    const given = answersTo(record)
    if (isOn(record.formState) && !given) {
      form.items = await communityApi.getFormItem(communityId)
      form.isOpen = true
      return
    }
    if (isOn(record.feeState)) return openSheet('join', record)
    await communityApi.joinComunity({ communityId, ...(isOn(record.formState) && { form: given }) })
    take(record, false)
  })

  const join = (record: Row) => {
    if (!isSignedIn()) return
    const refusal = refusalOf(record, isShared)
    if (refusal === inviteOnly) {
      void showModal({ title: '加入规则', content: refusal, showCancel: false, confirmText: '我知道了' }).catch(() => {})
    } else if (refusal) void toast(refusal)
    else enter(record)
  }

  const fillForm = (draft: FormDraft) => {
    form.isOpen = false
    if (!entrant) return
    answers.set(entrant.communityId, formOf(draft))
    enter(entrant)
  }

  const buy = (record: CommunityInfo) => begin(() => openSheet('buy', record))

  /** A renewal costs what the record says: it is read anew. */
  const renew = (record: CommunityInfo) => begin(async () => {
    const fresh = await communityApi.getCommunityInfo(record.communityId)
    await openSheet(fresh.feeDuration === 'free' ? 'buy' : 'reNew', fresh)
  })

  const paid = () => {
    sheet.isOpen = false
    if (!sale.value) return
    if (sale.value.buyType === 'join' && entrant) take(entrant, true)
    else changed?.(sale.value.record)
  }

  const quit = (record: Joinable) => {
    if (record.role === 'quanzhu') return toast(ownerStays)
    return send(async () => {
      const content = '请谨慎操作,该动作无法撤回,是否确认退出该社群?'
      if (!(await askWhether({ title: '退出社群', content }))) return
      await communityApi.quitComunity({ id: record.communityId })
      tellStanding({ communityId: record.communityId, role: 'visitor', applyJoin: 0 })
      void toast('退出成功')
      await changed?.(record)
    })
  }

  const confirm = () => {
    if (welcomed.value) confirmed?.(welcomed.value)
  }

  return { form, sheet, sale, welcome, welcomed, answersTo, join, enter, fillForm, buy, renew, paid, quit, confirm }
}

export type MembershipFlow = Pick<
  ReturnType<typeof useMembership>,
  'form' | 'sheet' | 'sale' | 'welcome' | 'welcomed' | 'answersTo' | 'fillForm' | 'paid' | 'confirm'
>
