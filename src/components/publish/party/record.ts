import { isNil } from '@/common/utils'
import { dayjs, write } from '@/common/utils/calendar'
import type { CoverImage } from '@contracts/config'
import type { FormItem } from '@contracts/form'
import type { PartyParam, PartyType, PromoteSettings, TicketType, TimeSlot } from '@contracts/party'

/**
 * A party as its form holds it: what the form shows, what its pages get and answer, and what is kept of it.
 * Times are "YYYY-MM-DD HH:mm".
 */
export interface PartyForm extends Required<Omit<PartyParam, 'partyId' | 'totalSession' | 'resourceList' | 'formItem'>> {
  multiSession: '0' | '1'
  /** The covers, in their order. */
  resourceList: CoverImage[]
  formItem: FormItem[]
  /** Under which it was sent: whoever goes on with its copy or its draft corrects what that may have made. */
  requestKey: string
  publicShowState: 0 | 1
}

export const noPromote = (): PromoteSettings => ({
  communityMember: 0, communityMemberRate: '', zorviMember: 0, zorviMemberRate: '',
  promoteMember: 0, promoteMemberRate: '', promoters: '',
})

export const emptyForm = (partyType: PartyType): PartyForm => ({
  partyType, multiSession: '0', timeSlotList: [], price: '', categoryId: '', subject: '', resourceList: [],
  startTime: '', endTime: '', addressType: 'offline', website: '', address: '', streetNumber: '', longitude: '', latitude: '',
  describe: '', describeHtml: '', brightPoints: '', comment: '', tag: '', canPlayer: '', formState: '0', formItem: [],
  privacy: 'public', enableCheck: '0', promote: noPromote(), ticketTypeList: [], communityId: '', requestKey: '', publicShowState: 1,
})

/** A stored time as the form shows it; empty where there is none. */
export const formTime = (time: unknown) => (isNil(time) ? '' : write(dayjs(time as string), 'YYYY-MM-DD HH:mm'))
const sentTime = (time: unknown) => (isNil(time) ? '' : write(dayjs(time as string), 'YYYY-MM-DD HH:mm:ss'))

const listOf = <T>(value: unknown): T[] => {
  if (Array.isArray(value)) return value as T[]
  try {
    const found: unknown = JSON.parse(String(value))
    return Array.isArray(found) ? (found as T[]) : []
  } catch {
    return []
  }
}

export const copyOf = <T>(value: T): T => JSON.parse(JSON.stringify(value)) as T

/** What a draft, a party or a kept form says, as a form; what it doesn't say is as in a new one. */
export const formOf = (partyType: PartyType, given: object): PartyForm => {
  const form = emptyForm(partyType)
  const source = given as Partial<Record<keyof PartyForm, unknown>>
  const known = Object.keys(form).filter((name) => !isNil(source[name as keyof PartyForm]))
  Object.assign(form, Object.fromEntries(known.map((name) => [name, source[name as keyof PartyForm]])), { partyType })
  form.multiSession = partyType === 'good' && Number(form.multiSession) ? '1' : '0'
  form.startTime = formTime(form.startTime)
  form.endTime = formTime(form.endTime)
  form.resourceList = listOf(form.resourceList)
  form.formItem = listOf(form.formItem)
  form.ticketTypeList = listOf(form.ticketTypeList)
  form.timeSlotList = listOf<TimeSlot>(form.timeSlotList).map((slot) => ({
    ...slot, startTime: formTime(slot.startTime), endTime: formTime(slot.endTime), times: slot.times ?? [],
  }))
  form.promote = { ...noPromote(), ...form.promote }
  form.publicShowState = Number(form.publicShowState) ? 1 : 0
  return form
}

// What is sent. It is built from the form each time, and leaves it as it is.

const kindSent = (kind: TicketType): TicketType => ({
  ...kind,
  price: Number(kind.price) || 0,
  communityMemberPrice: Number(kind.communityMemberPrice) || 0,
  groupPrice: Number(kind.groupPrice) || 0,
  quantity: Number(kind.quantity) || 0,
})

const isCounted = ({ repeatType, startTime }: TimeSlot) => !!repeatType && !isNil(startTime)

const slotSent = (slot: TimeSlot): TimeSlot => ({
  ...slot,
  repeatParam: Array.isArray(slot.repeatParam) ? slot.repeatParam.join(',') : slot.repeatParam,
  ...(isCounted(slot) && { startTime: sentTime(slot.startTime), endTime: sentTime(slot.endTime) }),
  times: slot.times.map((time) => ({ ...time, ticketTypeList: (time.ticketTypeList ?? []).map(kindSent) })),
})

/** How many sessions its slots give; at least one. */
export const totalSession = (slots: TimeSlot[]) =>
  slots.filter(isCounted).reduce((sum, slot) => sum + (Number(slot.totalSession) || 0), 0) || 1

const covers = ({ resourceList }: PartyForm) =>
  resourceList.map(({ url, name = '', scaling = '' }) => ({ type: 'image' as const, url, name, scaling }))

/** What a publish sends; for a change, `partyId` is added. */
export const payloadOf = (given: PartyForm): PartyParam => {
  const { timeSlotList, describeHtml, brightPoints, comment, tag, communityId, requestKey: _, ...form } = given
  const isMulti = form.multiSession === '1'
  const slots = isMulti ? timeSlotList : []
  const shared = {
    ...form,
    resourceList: covers(given),
    startTime: isMulti ? '' : sentTime(form.startTime),
    endTime: isMulti ? '' : sentTime(form.endTime),
    formItem: JSON.stringify(form.formItem),
    ticketTypeList: form.ticketTypeList.map(kindSent),
    ...(communityId && { communityId }),
  }
  if (form.partyType === 'fast') return { ...shared, multiSession: 0, totalSession: 1, price: form.price || 0 }
  return {
    ...shared,
    totalSession: totalSession(slots),
    timeSlotList: slots.map(slotSent),
    price: Number(form.price) ? form.price : '',
    describe: describeHtml ? '' : form.describe,
    describeHtml, brightPoints, comment, tag,
  }
}

/** What the preview shows and a draft holds. */
export interface PartyPreview extends PartyParam {
  categoryName: string
}

export const previewOf = (form: PartyForm, categoryName: string): PartyPreview => {
  const sent = payloadOf(form)
  return {
    ...sent,
    categoryName,
    multiSession: form.multiSession,
    totalSession: '1',
    price: Number(form.price) ? String(form.price) : '',
    canPlayer: Number(form.canPlayer) ? String(form.canPlayer) : form.partyType === 'fast' ? form.canPlayer : '',
    // A single session's times and a schedule are both kept, whichever is chosen just now.
    startTime: sentTime(form.startTime),
    endTime: sentTime(form.endTime),
    ...(form.partyType === 'good' && { timeSlotList: form.timeSlotList }),
  }
}

// What is missing

const MOST_SEATS = 2999

export const ticketCount = ({ ticketTypeList }: PartyForm) =>
  ticketTypeList.reduce((sum, { quantity }) => sum + (Number(quantity) || 0), 0)

const timeMissing = ({ multiSession, startTime, endTime }: PartyForm) => {
  if (multiSession === '1') return ''
  if (isNil(startTime)) return '请选择开始时间'
  return isNil(endTime) ? '请选择结束时间' : ''
}

const placeMissing = ({ addressType, website, address }: PartyForm, words: { website: string; address: string }) => {
  if (addressType === 'online') return isNil(website) ? words.website : ''
  return isNil(address) ? words.address : ''
}

const shortWords = { website: '请填写网址', address: '请选择定位地址' }

/** What a preview needs. */
export const missingToShow = (form: PartyForm) => {
  if (isNil(form.subject)) return '请输入标题'
  if (!form.resourceList.length) return '请选择图片'
  return timeMissing(form) || placeMissing(form, shortWords)
}

/** What publishing needs; the first that is missing. */
export const missingToPublish = (form: PartyForm) => {
  const isGood = form.partyType === 'good'
  if (isNil(form.subject)) return '请输入标题'
  if (!form.resourceList.length) return '请选择图片'
  const missing = timeMissing(form) || placeMissing(form, isGood ? { website: '请输入网址', address: '请选择地址' } : shortWords)
  if (missing) return missing
  if (isGood && isNil(form.describe) && isNil(form.describeHtml)) return '请输入描述'
  return Number(form.canPlayer) > MOST_SEATS ? `席位最多设置${MOST_SEATS}人` : ''
}

/** Fewer seats than tickets. */
export const lacksSeats = (form: PartyForm) => Number(form.canPlayer) > 0 && ticketCount(form) > Number(form.canPlayer)
