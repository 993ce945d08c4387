import { computed, markRaw, ref, shallowRef, watch } from 'vue'
import { publishApi } from '@/api/publishApi'
import { onAnswer } from '@/common/answers'
import { reportFault } from '@/common/faults'
import { followChanges, useRecord } from '@/common/record'
import { useFormCopy } from '@/common/recovery'
import { getImageInfo } from '@/platform/images'
import { getPages, onShow, onUnload, usePage, useTimers } from '@/runtime'
import { toast } from '@/store/state'
import type { CommunityInfo } from '@contracts/community'
import type { CoverImage } from '@contracts/config'
import type { PartyType, TimeSlot } from '@contracts/party'
import type { Draft } from '@contracts/user'
import type { LocationRecord } from '../../map/places'
import { useHandOver, type FormAnswers } from './handOver'
import { enter, load, type Opening } from './loading'
import { copyOf, emptyForm, type PartyForm } from './record'
import { writeShort } from './shortText'

type FormAnswer = { [Init in keyof FormAnswers]: { init: Init; data: FormAnswers[Init] } }[keyof FormAnswers]

/** A schedule is only ever replaced: following each of 1,500 sessions would make every letter typed wait. */
const whole = (slots: TimeSlot[]) => markRaw(slots)

/** An open party form: what it holds, what its pages answer, and the copy that outlives a crash. */
export const usePartyForm = (partyType: PartyType) => {
  const page = usePage()
  const { after, clear } = useTimers()
  const handOver = useHandOver()
  const opening: Opening = page.query
  const copy = useFormCopy(page, `party-${partyType}`)

  const form = ref<PartyForm>(emptyForm(partyType))
  const draft = shallowRef<Draft>()
  const community = shallowRef<CommunityInfo>()

  let tellReady = () => {}
  const ready = new Promise<void>((resolve) => (tellReady = resolve))
  const isUpdate = opening.type === 'sessionUpdate'
  /** The party as it was read, where the form changes one. */
  let stored: PartyForm | undefined
  const changesIn = followChanges()
  const record = useRecord(
    async () => {
      const kept = await copy.take()
      isChanged ||= !!kept
      const loaded = await load(partyType, opening, kept)
      if (isUpdate) stored = copyOf(kept ? (await load(partyType, opening)).form : loaded.form)
      return loaded
    },
    (loaded) => {
      form.value = { ...loaded.form, timeSlotList: whole(loaded.form.timeSlotList) }
      draft.value = loaded.draft
      community.value = loaded.community
      if (opening.communityId && !loaded.community && !loaded.form.communityId) void toast('管理员暂未开放发布权限')
      opened = writeShort(form.value)
      tellReady()
    },
  )

  /** Takes over what has been saved in another window since; what was changed here stays. */
  const renew = async () => {
    if (!stored) return
    const latest = (await load(partyType, opening)).form
    const next = { ...latest, ...changesIn(stored, form.value) }
    form.value = { ...next, timeSlotList: whole(next.timeSlotList) }
    stored = copyOf(latest)
  }

  const choose = (chosen?: CommunityInfo) => {
    community.value = chosen
    enter(form.value, chosen)
  }

  // What its pages answer. After a reload an answer can come before the form is there.

  const change = (apply: (form: PartyForm) => void) => void ready.then(() => apply(form.value))

  onAnswer<FormAnswer>(partyType === 'good' ? 'publish_good' : 'publish_FastParty', (answer) =>
    change((form) => {
      if (answer.init === 'promote') form.promote = copyOf(answer.data)
      if (answer.init === 'formItem') {
        form.formState = answer.data.formState
        if (String(form.formState) === '1') form.formItem = copyOf(answer.data.formItem ?? [])
      }
      if (answer.init === 'ticketType') {
        form.ticketTypeList = copyOf(answer.data)
        handOver.set('partyDataInfo', form)
      }
    }))
  onAnswer<CoverImage[]>('updateImg', (covers) => change((form) => (form.resourceList = copyOf(covers))))
  onAnswer<{ name: string }[]>('tagsList', (tags) => change((form) => (form.tag = tags.map(({ name }) => name).join(','))))
  const takeSlots = (slots: TimeSlot[]) =>
    change((form) => {
      form.timeSlotList = whole(slots)
      handOver.set('partyDataInfo', form)
    })
  onAnswer<TimeSlot[]>('timeSlotList', takeSlots)
  onAnswer<{ init: string; data: TimeSlot[] }>('sessionPriceSettingPublish', ({ init, data }) => {
    if (init !== 'update') return
    takeSlots(data)
    handOver.set('multiSesssionTime_Info', data)
  })
  const place = partyType === 'good' ? 'pulishAddress-info' : 'pulishFastAddress-info'
  onAnswer<{ init: string; data: LocationRecord }>(place, ({ init, data }) => {
    if (init !== 'address') return
    change((form) => {
      const { addressText, longitude, latitude } = data
      Object.assign(form, { address: addressText, longitude, latitude })
    })
  })

  // The copy

  /** The introduction while its editor is open. */
  const writing = ref('')
  /** What the form held when it was opened. */
  let opened = ''
  let isChanged = false
  let isOver = false
  let timer: ReturnType<typeof after>
  const keep = () => {
    clear(timer)
    if (isOver || !record.data) return
    const now = writeShort(writing.value ? { ...form.value, describeHtml: writing.value } : form.value)
    isChanged ||= now !== opened
    if (isChanged) copy.keep(now)
  }
  watch([form, writing], () => {
    clear(timer)
    timer = after(300, keep)
  }, { deep: true })
  // Before the storage writes down what this window has left.
  addEventListener('pagehide', keep, true)
  // A form that lay above it was the one to be offered after a crash.
  onShow(keep)

  /** From now on nothing of it is kept. */
  const finish = () => {
    isOver = true
    copy.drop()
  }
  onUnload(() => {
    removeEventListener('pagehide', keep, true)
    // Drawn anew later, as for another person, it is still open.
    if (getPages().includes(page)) return keep()
    finish()
  })

  // What it needs besides

  const categories = useRecord(() => publishApi.getCategoryList())
  /** The first category counts until another is chosen. */
  const category = computed(() => {
    const list = categories.data ?? []
    return list.find(({ id }) => String(id) === String(form.value.categoryId)) ?? list[0]
  })

  /** The quick form takes the platform's pictures of a category until the host has others. */
  const fillCovers = async (categoryId: string) => {
    if (partyType === 'good') return
    let shown = form.value.resourceList
    const show = (covers: CoverImage[]) => {
      if (form.value.resourceList !== shown || category.value?.id !== categoryId) return
      const isUntouched = writeShort(form.value) === opened
      form.value.resourceList = covers
      shown = form.value.resourceList
      if (isUntouched) opened = writeShort(form.value)
    }
    const covers = await publishApi.getCategoryGalleryRandom(categoryId)
    show(covers)
    show(await Promise.all(covers.map(async (cover) => {
      const size = await getImageInfo(cover.url).catch(() => undefined)
      return { ...cover, scaling: size && `${size.width},${size.height}` }
    })))
  }
  const chooseCategory = (place: number) => {
    const id = categories.data?.[place]?.id
    if (!id) return
    form.value.categoryId = id
    fillCovers(id).catch(reportFault)
  }
  watch(() => record.data && category.value, (first) => {
    const { categoryId, resourceList } = form.value
    if (first && !categoryId && !resourceList.length) fillCovers(first.id).catch(reportFault)
  })

  /** With the category that is shown as chosen. */
  const filled = (): PartyForm => ({ ...form.value, categoryId: form.value.categoryId || (category.value?.id ?? '') })

  return { record, form, writing, draft, community, choose, keep, finish, categories, category, chooseCategory, filled, renew, isUpdate, opening }
}

export type OpenForm = ReturnType<typeof usePartyForm>
