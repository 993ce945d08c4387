import { getPages, usePage, type Page } from '@/runtime'
import { tell } from '@/common/answers'
import { useLeft } from '@/common/left'
import type { Id } from '@contracts/common'
import type { CoverImage } from '@contracts/config'
import type { FormItem } from '@contracts/form'
import type { PromoteSettings, TicketType, TimeSlot } from '@contracts/party'
import type { AuthState } from '@contracts/user'
import { everySession, sellIn } from './kinds'
import type { PartyForm, PartyPreview } from './record'
import { readShort, writeShort } from './shortText'

/** What a form and the pages it opens leave for each other. */
interface HandOver {
  /** The form, for its ticket kinds. */
  partyDataInfo: PartyForm
  /** The schedule as the page of session prices has it. */
  timeSlotList: { index: number; data: TimeSlot[]; userAuthInfo: Partial<AuthState> }
  multiSesssionTime_Info: TimeSlot[]
  multiSesssionTime_Info_new: TimeSlot[]
  /** Sessions chosen to get the same kinds: their slot's place in the schedule, and theirs in the slot. */
  ticketMoreSelect: { index: number; i: number }[]
  global_FormItem: FormItem[]
  /** The form, for its promotion. */
  partyPromote: PartyForm
  /** Who is a promoter already. */
  memberLists: Id[]
  /** The covers while more are being chosen. */
  categoryImgList: CoverImage[]
  party_preview: PartyPreview
}

const isStep = ({ route }: Page) =>
  /^\/pages\/(publish\/(ticketType|formItem|tags|promote|imgAdd|gallery|cutter|preview)|party\/setting\/session)\//.test(route)

/** The form that a page belongs to: itself, or the one that has opened it. */
const formOf = (page: Page) => {
  const pages = getPages()
  return pages.slice(0, pages.indexOf(page) + 1).findLast((below) => !isStep(below)) ?? page
}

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

/** For a form and the pages above it. Of two forms that are open at once each has its own. */
export const useHandOver = () => {
  const form = formOf(usePage())
  const left = useLeft(form)
  const handOver = {
    form,
    /** A copy: what is changed in it counts once it is set again. */
    get: <Name extends keyof HandOver>(name: Name) => {
      const text = left.get<string>(name)
      return text ? (readShort(text) as HandOver[Name]) : undefined
    },
    set: <Name extends keyof HandOver>(name: Name, value: HandOver[Name]) => left.set(name, writeShort(value)),
    remove: (name: keyof HandOver) => left.remove(name),
    /** Changes the form while the page stays open. A page that closes with its answer uses `useAnswer`. */
    tellForm: <Init extends keyof FormAnswers>(init: Init, data: FormAnswers[Init]) => tell(form, answerFor(init, data)),
    /** Gives its schedule to the form, and to the page of session prices, which has one of its own. */
    tellSlots: (slots: TimeSlot[]) => {
      left.set('timeSlotList', writeShort({ index: 0, data: slots, userAuthInfo: {} }))
      tell(form, { timeSlotList: slots })
    },
    /** All sessions sell what the party has, each a list of its own; of a batch only those that were chosen. */
    sellInSessions: (changed: PartyForm, isBatch: boolean) => {
      const { timeSlotList: slots, ticketTypeList } = changed
      sellIn(slots, isBatch ? (handOver.get('ticketMoreSelect') ?? []) : everySession(slots), ticketTypeList)
      handOver.set('partyDataInfo', changed)
      handOver.tellForm('ticketType', ticketTypeList)
      handOver.tellSlots(slots)
    },
  }
  return handOver
}
