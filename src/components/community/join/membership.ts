import { reactive, shallowRef } from 'vue'
import type { Id } from '@contracts/common'
import type { CommunityInfo, FeePackage } from '@contracts/community'
import type { FormDraft, FormItem, SignUpForm } from '@contracts/form'
import { communityApi } from '@/api/communityApi'
import { isRefusal } from '@/common/http'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { isOn } from '@/common/utils'
import { useLoginWord } from '@/components/login/word'
import { emptyDraft } from '@/components/form/draft'
import { formOf } from '@/components/pay/orders'
import { offeredPackages, type Membership } from '@/components/pay/rules'
import { isUnderWay } from '@/components/pay/turn'
import { toast } from '@/store/state'
import { inviteOnly, ownerStays, refusalOf, type Joinable } from './rules'
import { tellStanding } from './standing'

/** What is being paid for, as it stood when the sheet opened. */
interface Sale<Row> {
  buyType: 'join' | 'buy' | 'reNew'
  /** The page's own record of the community that is being joined. */
  row?: Row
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
  /** Why somebody can't join, where the page has rules of its own. */
  refuse?: (now: CommunityInfo) => string | Promise<string>
  /** After each join and application. Answering true, the page goes on by itself; else a popup tells of it. */
  joined?: (joined: Joined<Row>) => unknown
  /** The viewer has paid for more time, or has left: the page reads its record again. */
  changed?: (record: Joinable) => unknown
  /** The popup was confirmed. */
  confirmed?: (record: Joinable) => unknown
}

/**
 * The ways into a community, on to another term, and out, the same on every page that offers them: questions, payment
 * sheet, application and welcome. `MembershipSteps` shows them. Each tap goes by how the community stands then; the
 * record given to `join` tells afterwards how the viewer does, by its `role` and `applyJoin`.
 */
export const useMembership = <Row extends Joinable>({
  isShared, refuse = (now) => refusalOf(now, isShared), joined, changed, confirmed,
}: Options<Row> = {}) => {
  const { askWhether } = useNavigation()
  const isSignedIn = useLoginWord()
  const { send } = useSending()

  const form = reactive({ isOpen: false, items: [] as FormItem[], draft: emptyDraft() })
  const sheet = reactive({ isOpen: false })
  const sale = shallowRef<Sale<Row>>()
  const welcome = reactive({ isOpen: false })
  const welcomed = shallowRef<Joinable>()

  /** Whose questions were asked last, and what each community was answered: after a lost answer another try doesn't ask again. */
  let entrant: Row | undefined
  const answers = new Map<Id, SignUpForm>()
  const answersTo = ({ communityId }: Joinable) => answers.get(communityId)

  const openSheet = async (buyType: Sale<Row>['buyType'], record: Sale<Row>['record'], row?: Row) => {
    const packages = offeredPackages(await communityApi.getCommunityPrice(record.communityId))
    sale.value = { buyType, record, packages, row }
    sheet.isOpen = true
  }

  const openForm = async ({ communityId }: Joinable) => {
    form.items = await communityApi.getFormItem(communityId)
    form.isOpen = true
  }

  /** Whatever starts while a payment runs would be taken for what was paid. */
  const begin = (work: () => unknown) => {
    if (isUnderWay()) return void toast('正在支付，请稍候')
    void send(work)
  }

  /** How the viewer stands by now; the page and the lists below show it, too. */
  const readStanding = async (record: Row) => {
    const now = await communityApi.getCommunityInfo(record.communityId)
    record.role = now.role
    record.applyJoin = now.applyJoin
    tellStanding(now)
    return now
  }

  /** What came of a request to join, whatever its answer was, and whether there was one. */
  const settle = async (record: Row, isPaid: boolean, failure?: unknown) => {
    const now = await readStanding(record)
    const isWaiting = now.role === 'visitor'
    const isOutside = failure !== undefined && isWaiting && !isOn(now.applyJoin)
    // Nobody knows whether a lost request came to nothing: the next try sends the same answers.
    if (isOutside && !isRefusal(failure)) return
    answers.delete(now.communityId)
    if (isOutside) {
      // Its questions may have changed.
      if (isOn(now.formState) && !(await refuse(now))) await openForm(now)
      return
    }
    form.draft = emptyDraft()
    if (joined?.({ record, isPaid, isWaiting }) === true) return
    welcomed.value = { ...now, enableCheck: Number(isWaiting) }
    welcome.isOpen = true
  }

  const join = (record: Row) => {
    if (!isSignedIn()) return
    begin(async () => {
      const { communityId } = record
      if (entrant?.communityId !== communityId) form.draft = emptyDraft()
      entrant = record
      const now = await readStanding(record)
      const refusal = await refuse(now)
      if (refusal === inviteOnly) {
        return askWhether({ title: '加入规则', content: refusal, showCancel: false, confirmText: '我知道了' })
      }
      if (refusal) return toast(refusal)
      const given = answersTo(now)
      if (isOn(now.formState) && !given) return openForm(now)
      if (isOn(now.feeState)) return openSheet('join', now, record)
      const failure = await communityApi.joinComunity({ communityId, ...(isOn(now.formState) && { form: given }) })
        .then(() => undefined, (error: unknown) => error)
      await settle(record, false, failure)
    })
  }

  const fillForm = (draft: FormDraft) => {
    form.isOpen = false
    if (!entrant) return
    answers.set(entrant.communityId, formOf(draft))
    join(entrant)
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
    const { row, record } = sale.value
    if (row) return send(() => settle(row, true))
    changed?.(record)
  }

  /** Nothing was paid. */
  const refused = (failure: unknown) => {
    const row = sale.value?.row
    if (row) void send(() => settle(row, false, failure))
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

  return { form, sheet, sale, welcome, welcomed, answersTo, join, fillForm, buy, renew, paid, refused, quit, confirm }
}

export type MembershipFlow = Pick<
  ReturnType<typeof useMembership>,
  'form' | 'sheet' | 'sale' | 'welcome' | 'welcomed' | 'answersTo' | 'fillForm' | 'paid' | 'refused' | 'confirm'
>
