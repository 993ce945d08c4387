import type { Resource } from '@contracts/common'
import type { FormItem } from '@contracts/form'
import { longest } from '@contracts/lengths'
import type { PartyPrivacy, PromoteSettings, RepeatType } from '@contracts/party'
import { questionsIn } from '../answers'
import { categoryName } from '../config/categories'
import { refuse } from '../refusal'
import { resource } from '../resources'
import { cents, coordinate, list, moment, needed, record, text, whole } from '../values'
import type { NewKind, Party } from './party'

// What a publish form has sent, read and checked as far as it speaks for itself.

const MOST_SEATS = 2999
const MOST_SESSIONS = 1500
/** Each session gets its own. */
const MOST_KINDS = 50

/** A ticket kind; the id tells which stored one is meant, and only within the session that has it. */
export interface PlannedKind extends NewKind {
  typeId: string
}

export interface PlannedSession {
  slotNum: string
  startTime: number
  endTime: number
  /** The form has it from the server, and didn't add it. */
  isStored: boolean
  /** In cents, where the session sells no kinds; 0 too where it has none of its own. */
  price: number
  kinds: PlannedKind[]
}

/** The rule of a time slot, as its editor wants it back. */
export interface Slot {
  slotNum: string
  totalSession: number
  startTime: string
  endTime: string
  repeatType: RepeatType
  repeatParam: string
}

/** What a party gets from the server, not from its form. */
type Given = 'partyId' | 'userId' | 'communityId' | 'rebate' | 'browseNum' | 'forwardNum' | 'createTime'

export interface Plan {
  categoryId: string
  party: Omit<Party, Given | 'resourceList' | 'formItem'> & { resourceList: Resource[]; formItem: FormItem[] }
  /** Of sessions without a price of their own. */
  price: number
  /** What the party as a whole sells. */
  kinds: PlannedKind[]
  sessions: PlannedSession[]
  slots: Slot[]
  promote: PromoteSettings
}

const flag = (value: unknown) => (text(value) === '1' ? '1' : '0')

/** Digits only; nothing is no limit. */
const places = (value: unknown, complaint: string) => {
  const given = text(value).trim() || '0'
  if (!/^\d{1,5}$/.test(given) || Number(given) > MOST_SEATS) refuse(complaint)
  return Number(given)
}

const price = (value: unknown) => cents(text(value).trim() || '0')

const span = (start: unknown, end: unknown) => {
  const startTime = moment(start) ?? refuse('请选择开始时间')
  const endTime = moment(end) ?? refuse('请选择结束时间')
  if (endTime <= startTime) refuse('结束时间不能小于开始时间')
  return { startTime, endTime }
}

const kindsIn = (given: unknown, hasCommunity: boolean): PlannedKind[] => {
  if (list(given).length > MOST_KINDS) refuse(`票种不能超过${MOST_KINDS}种`)
  const kinds = list(given).map(record).map((kind) => {
    const normal = price(kind.price)
    /** A lower price counts while it is switched on. */
    const lower = (state: unknown, amount: unknown) => {
      if (flag(state) === '0') return [0, 0] as const
      const found = price(amount)
      if (found <= 0 || found >= normal) refuse('优惠价须大于0且低于票价')
      return [1, found] as const
    }
    const [communityMemberDiscount, communityMemberPrice] =
      lower(hasCommunity ? kind.communityMemberDiscount : 0, kind.communityMemberPrice)
    const [groupDiscount, groupPrice] = lower(kind.groupDiscount, kind.groupPrice)
    return {
      typeId: text(kind.typeId, 30),
      name: needed(kind.name, '请输入票种名称', longest.ticketKind),
      describe: text(kind.describe, longest.ticketDescription),
      quantity: places(kind.quantity, '票种数量不正确'),
      price: normal,
      communityMemberDiscount, communityMemberPrice, groupDiscount, groupPrice,
    }
  })
  if (new Set(kinds.map(({ name }) => name)).size < kinds.length) refuse('票种名称不能重复')
  return kinds
}

/** The sessions of a slot: each on its day, at the time of the first one and as long as it. */
const sessionsIn = (given: Record<string, unknown>, slot: Slot, hasCommunity: boolean) => {
  const times = list(given.times).map(record)
  if (!times.length) return []
  const first = span(slot.startTime, slot.endTime)
  const clock = slot.startTime.slice(11)
  return times.map((time): PlannedSession => {
    const startTime = moment(`${text(time.day)} ${clock}`) ?? refuse('场次日期不正确')
    return {
      slotNum: slot.slotNum,
      startTime,
      endTime: startTime + first.endTime - first.startTime,
      isStored: text(time.joinNum) !== '',
      price: price(time.price),
      kinds: kindsIn(time.ticketTypeList, hasCommunity),
    }
  })
}

const repeatTypes: RepeatType[] = ['day', 'week', 'month', 'year', 'custom']

const slotsIn = (given: unknown, hasCommunity: boolean) => {
  const found = list(given).map(record).map((entry) => {
    const slot: Slot = {
      slotNum: text(entry.slotNum, 10).replace('时段', '') || 'A',
      totalSession: list(entry.times).length,
      startTime: text(entry.startTime),
      endTime: text(entry.endTime),
      repeatType: repeatTypes.find((type) => type === entry.repeatType) ?? '',
      repeatParam: Array.isArray(entry.repeatParam) ? entry.repeatParam.map((key) => text(key)).join(',') : text(entry.repeatParam),
    }
    return { slot, sessions: sessionsIn(entry, slot, hasCommunity) }
  })
  const slots = found.map(({ slot }) => slot)
  if (new Set(slots.map(({ slotNum }) => slotNum)).size < slots.length) refuse('时段重复,请重新设置')
  const sessions = found.flatMap((each) => each.sessions)
  if (new Set(sessions.map(({ slotNum, startTime }) => `${slotNum} ${startTime}`)).size < sessions.length) refuse('场次日期重复')
  return { slots, sessions: sessions.sort((a, b) => a.startTime - b.startTime) }
}

/** A promoter's part of a price, 0 for none. */
export const rateIn = (value: unknown) => {
  const found = Number(text(value).trim() || 0)
  return found >= 0 && found <= 0.8 ? found : refuse('返佣比例不正确')
}

const rate = (value: unknown, isOn: boolean) => {
  const found = rateIn(value)
  return found || (isOn ? refuse('返佣比例不正确') : '')
}

const promoteIn = (given: unknown): PromoteSettings => {
  const { communityMember, zorviMember, promoteMember, ...settings } = record(given)
  const [community, zorvi, promoter] = [communityMember, zorviMember, promoteMember].map((state) => Number(flag(state)))
  return {
    communityMember: community,
    communityMemberRate: rate(settings.communityMemberRate, !!community),
    zorviMember: zorvi,
    zorviMemberRate: rate(settings.zorviMemberRate, !!zorvi),
    promoteMember: promoter,
    promoteMemberRate: rate(settings.promoteMemberRate, !!promoter),
    promoters: [...new Set(text(settings.promoters).split(',').filter(Boolean))].join(','),
  }
}

const picturesIn = (given: unknown): Resource[] => {
  const pictures = list(given).slice(0, 3).map((one) => resource(one, 'image', '请选择图片'))
  return pictures.length ? pictures : refuse('请选择图片')
}

const privacies: PartyPrivacy[] = ['public', 'private', 'community-can']

/** `hasCommunity`: whether the party belongs to one, whose members may pay less. */
export const readPlan = (body: Record<string, unknown>, hasCommunity: boolean): Plan => {
  const isMulti = flag(body.multiSession) === '1'
  const isOnline = body.addressType === 'online'
  const partyPrice = price(body.price)
  const kinds = kindsIn(body.ticketTypeList, hasCommunity)
  const { slots, sessions } = isMulti
    ? slotsIn(body.timeSlotList, hasCommunity)
    : { slots: [], sessions: [{ slotNum: 'A', ...span(body.startTime, body.endTime), isStored: true, price: partyPrice, kinds }] }
  if (!sessions.length) refuse('请先设置场次')
  if (sessions.length > MOST_SESSIONS) refuse(`场次不能超过${MOST_SESSIONS}场`)

  // Sessions without kinds sell the party's, but beside those that have their own they are free.
  const selling = sessions.find((session) => session.kinds.length)
  const usual = kinds.length ? kinds : (selling?.kinds ?? [])
  if (!selling) for (const session of sessions) session.kinds = usual
  const canPlayer = places(body.canPlayer, `席位最多设置${MOST_SEATS}人`)
  const most = Math.max(...sessions.map((session) => session.kinds.reduce((sum, { quantity = 0 }) => sum + quantity, 0)))
  if (canPlayer && most > canPlayer) refuse('席位不得小于票种数')

  const describeHtml = text(body.describeHtml, longest.richText)
  const describe = text(body.describe, longest.richText)
  return {
    categoryId: text(body.categoryId, 30),
    party: {
      partyType: body.partyType === 'fast' ? 'fast' : 'good',
      multiSession: isMulti ? '1' : '0',
      categoryName: categoryName(text(body.categoryId)),
      subject: needed(body.subject, '请输入标题', longest.subject),
      resourceList: picturesIn(body.resourceList),
      addressType: isOnline ? 'online' : 'offline',
      address: isOnline ? text(body.address, 300) : needed(body.address, '请选择地址', 300),
      streetNumber: text(body.streetNumber, longest.streetNumber),
      latitude: coordinate(body.latitude),
      longitude: coordinate(body.longitude),
      website: isOnline ? needed(body.website, '请输入网址', longest.website) : text(body.website, longest.website),
      brightPoints: text(body.brightPoints, longest.highlight),
      tag: text(body.tag, 300),
      describe,
      describeHtml,
      comment: text(body.comment, longest.remark),
      formState: whole(body.formState) ? 1 : 0,
      formItem: questionsIn(body.formItem),
      enableCheck: flag(body.enableCheck),
      canPlayer,
      privacy: privacies.find((known) => known === body.privacy) ?? 'public',
    },
    price: partyPrice,
    kinds: usual, sessions, slots,
    promote: promoteIn(body.promote),
  }
}
