import { nextTick, ref } from 'vue'
import { partyDetailApi } from '@/api/partyDetailApi'
import { publishApi } from '@/api/publishApi'
import { userApi } from '@/api/userApi'
import { reportFault } from '@/common/faults'
import { useNavigation } from '@/common/navigation'
import { useSending } from '@/common/sending'
import { isNil } from '@/common/utils'
import { useAsking } from '../../asking'
import { newId } from '@/platform/socket'
import { bus, onBackPress, showToast, useTimers, withLoading } from '@/runtime'
import { toast } from '@/store/state'
import type { PartyParam } from '@contracts/party'
import { useHandOver } from './handOver'
import { lacksSeats, missingToPublish, missingToShow, payloadOf, previewOf, ticketCount } from './record'
import { dropKey, keepKey } from './sentDrafts'
import type { OpenForm } from './usePartyForm'

/** What an open form's buttons do: publish it, show it, put it aside as a draft, leave it. */
export const usePublishing = ({ record, form, draft, filled, renew, isUpdate, keep, finish, categories, category, opening }: OpenForm) => {
  const { go, askEither, askWhether } = useNavigation()
  const { isSending, send, leave } = useSending()
  const { after } = useTimers()
  const handOver = useHandOver()
  const { partyId = '' } = opening
  const ask = useAsking()
  const refuse = (missing: string) => {
    ask(missing)
    return toast(missing)
  }

  /** Fields tell of their text when they are left. */
  const takeFields = async () => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    await nextTick()
  }

  // Publishing

  /** The party that this form has made. What failed after that goes on with it, as it was corrected. */
  let created = ''

  const isSure = async (sent: PartyParam) => {
    if (sent.privacy === 'private' && sent.communityId && sent.publicShowState) {
      const content = "当前活动隐私状态为'私密',私密活动将不在大厅等公域模块呈现,是否确认创建?"
      if (!(await askWhether({ title: '操作提示', content }))) return false
    }
    return askWhether({ title: isUpdate ? '确认修改' : '确认创建', content: '请确保信息准确无误' })
  }

  const update = async (sent: PartyParam) => {
    await withLoading('', () => partyDetailApi.setSessionUpdate({ ...sent, partyId }))
    finish()
    void toast('修改成功')
    await leave(() => go.navigateBack())
  }

  const showParty = (words: string) => {
    finish()
    void toast(words)
    return leave(() => go.redirectTo('/pages/party/index', `partyId=${created}`))
  }

  const create = async (sent: PartyParam) => {
    const requestKey = (form.value.requestKey ||= newId())
    // An app that is killed before the answer goes on with this party.
    keep()
    if (draft.value && !created) keepKey(draft.value.name, requestKey)
    await withLoading('', async () => {
      created = (await publishApi.setPartyCreate({ ...sent, requestKey })).partyId
      dropKey(requestKey)
      bus.emit('community-PageInfo', { init: 'update' })
      if (!sent.publicShowState) return
      // One post tells of a party, however often its form is opened.
      await publishApi.setDynamicCreate({
        requestKey: created, type: 'forward', targetType: 'party', targetId: created, categoryName: 'dynamic', resourceList: [],
        title: '', content: '', address: '', latitude: '', longitude: '',
      })
    })
    await showParty('发布成功')
  }

  const publish = () =>
    send(async () => {
      await renew()
      const missing = missingToPublish(form.value)
      if (missing) return refuse(missing)
      if (lacksSeats(form.value)) {
        const content = `经检测,您设置的场次中,票种最大为${ticketCount(form.value)}，您设置的席位不得小于该票种数`
        return askWhether({ title: '席位设置', content, showCancel: false, confirmText: '我知道了' })
      }
      if (!categories.data) await categories.load()
      const sent = payloadOf(filled())
      if (!created && !(await isSure(sent))) return
      await (isUpdate ? update(sent) : create(sent))
    })

  // Showing it

  const preview = async () => {
    await takeFields()
    const missing = missingToShow(form.value)
    if (missing) return refuse(missing)
    handOver.set('party_preview', previewOf(filled(), category.value?.name ?? ''))
    return go.navigateTo('/pages/publish/preview/index')
  }

  // Drafts

  const draftTitle = ref('')
  const isNaming = ref(false)
  /** Its answer can get lost: the same name again means the same draft. */
  let savedName = ''
  const askName = () => after(500, () => (isNaming.value = true))

  const save = () =>
    send(async () => {
      isNaming.value = false
      const name = draft.value?.name ?? draftTitle.value.trim()
      if (isNil(name)) {
        void showToast({ title: '请输入标题', mask: true })
        return askName()
      }
      if (!draft.value && name !== savedName && Number(await userApi.getDraftTitleExists({ name }))) {
        void showToast({ title: '命名重复,请重新命名', mask: true })
        return askName()
      }
      savedName = name
      const content = JSON.stringify(previewOf(filled(), category.value?.name ?? ''))
      await userApi.setDraftCreate({ name, content, sysCreate: 0, type: `party-${form.value.partyType}` })
      keepKey(name, form.value.requestKey)
      finish()
      void toast('保存成功')
      await leave(() => go.navigateBack())
    })

  const beginDraft = (firstName = draftTitle.value) => {
    if (draft.value) return save()
    draftTitle.value = savedName || firstName
    isNaming.value = true
    if (savedName) return
    userApi.setDraftName({ content: form.value.subject }).then((proposed) => {
      // Whoever types a name keeps it.
      if (draftTitle.value === firstName) draftTitle.value = proposed
    }, reportFault)
  }

  const question = { title: '是否保存草稿?' }
  const openDraft = async () => {
    await takeFields()
    if (await askWhether(question)) await beginDraft()
  }

  /** Without an answer the form stays. */
  const goBack = async () => {
    await takeFields()
    const answer = await askEither(question)
    if (answer === 'left') {
      finish()
      after(100, () => go.navigateBack())
    }
    if (answer === 'right') await beginDraft(form.value.partyType === 'fast' ? '草稿A' : undefined)
  }
  onBackPress((source) => {
    // The party stands, though not all that was to follow has come about.
    if (created && !isSending.value) {
      void send(() => showParty('活动已发布'))
      return true
    }
    if (source === 'system' || !record.data) return false
    if (isSending.value) return true
    void goBack()
    return true
  })

  return { isSending, isUpdate, publish, preview, draftTitle, isNaming, save, openDraft }
}
