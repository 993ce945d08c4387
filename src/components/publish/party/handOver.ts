import { watch } from 'vue'
import { getPages, onUnload, usePage } from '@/runtime'
import { tell } from '@/common/answers'
import { isPartyForm } from '@/common/recovery'
import { storage } from '@/platform/storage'
import type { Id } from '@contracts/common'
import type { CoverImage } from '@contracts/config'
import type { FormItem } from '@contracts/form'
import type { PromoteSettings, TicketType, TimeSlot } from '@contracts/party'
import type { AuthState } from '@contracts/user'
import type { Tag } from '../tags/choice'
import type { PartyForm, PartyPreview } from './record'
import { readShort, writeShort } from './shortText'

/** What a party form and the pages it opens leave for each other. It lasts as long as the form and its window. */
interface HandOver {
  /** The form, for its ticket kinds. */
  partyDataInfo: PartyForm
  /** The schedule as the page of session prices has it. */
  timeSlotList: { index: number; data: TimeSlot[]; userAuthInfo: Partial<AuthState> }
  multiSesssionTime_Info: TimeSlot[]
  multiSesssionTime_Info_new: TimeSlot[]
  /** Sessions chosen to get the same kinds: their slot's place in the schedule, and theirs in the slot. */
  ticketMoreSelect: { index: number; i: number }[]
  ticketData: TicketType
  global_FormItem: FormItem[]
  /** The question being written, and its place among them; -1 for a new one. */
  question: Pick<FormItem, 'name' | 'tips'> & { place: number }
  chosenTags: Tag[]
  /** The form, for its promotion. */
  partyPromote: PartyForm
  /** Who is a promoter already. */
  memberLists: Id[]
  /** The covers while more are being chosen. */
  categoryImgList: CoverImage[]
  party_preview: PartyPreview
}
type Key = keyof HandOver

const keys: Key[] = [
  'partyDataInfo', 'timeSlotList', 'multiSesssionTime_Info', 'multiSesssionTime_Info_new', 'ticketMoreSelect', 'ticketData',
  'global_FormItem', 'question', 'chosenTags', 'partyPromote', 'memberLists', 'categoryImgList', 'party_preview',
]
storage.keepInWindow(...keys)

export const handOver = {
  /** A copy: what is changed in it counts once it is set again. */
  get: <Name extends Key>(key: Name) => {
    const text = storage.get<string>(key)
    return text ? (readShort(text) as HandOver[Name]) : undefined
  },
  set: <Name extends Key>(key: Name, value: HandOver[Name]) => storage.set(key, writeShort(value)),
  remove: (key: Key) => storage.remove(key),
  clear: () => [...keys, 'selectedComunity'].forEach(storage.remove),
}

/** A reload finds what this page holds; once the page is left, nobody does. */
export const useKept = <Name extends Key>(key: Name, value: () => HandOver[Name] | undefined) => {
  const page = usePage()
  watch(value, (held) => (held ? handOver.set(key, held) : handOver.remove(key)), { deep: true })
  onUnload(() => {
    if (!getPages().includes(page)) handOver.remove(key)
  })
}

/** The party form that a page belongs to: the nearest one below. */
export const formBelow = () => getPages().findLast(isPartyForm)

/** What the pages of a form change in it, by their word for it. */
export interface FormAnswers {
  ticketType: TicketType[]
  formItem: { formState: '0' | '1'; formItem?: FormItem[] }
  promote: PromoteSettings
}

/** The names under which each form listens. A page serves both and tells both. */
export const answerFor = <Init extends keyof FormAnswers>(init: Init, data: FormAnswers[Init]) => ({
  publish_FastParty: { init, data },
  publish_good: { init, data },
})

/** Changes the form below while the page stays open. A page that closes with its answer uses `useAnswer`. */
export const tellForm = <Init extends keyof FormAnswers>(init: Init, data: FormAnswers[Init]) =>
  tell(formBelow(), answerFor(init, data))

/** Gives the form below its schedule. */
export const tellSlots = (slots: TimeSlot[]) => tell(formBelow(), { timeSlotList: slots })
