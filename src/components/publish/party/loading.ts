import { communityApi } from '@/api/communityApi'
import { messageApi } from '@/api/messageApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import { userApi } from '@/api/userApi'
import type { CommunityInfo } from '@contracts/community'
import type { PartyType, TimeSlot } from '@contracts/party'
import type { Draft } from '@contracts/user'
import { readTarget } from '../../community/target'
import { isToCome } from '../../calendar/sessions'
import { forbidsSharing } from '../../media/sharing'
import { isTold } from '../privacy'
import { emptyForm, formOf, type PartyForm } from './record'
import { keyOfDraft } from './sentDrafts'
import { readShort } from './shortText'

/** With what a form was opened: what it goes on with, and where it publishes. */
export interface Opening {
  recordId?: string
  partyId?: string
  /** "sessionUpdate" changes the party, "sessionClose" publishes it again. */
  type?: string
  talkId?: string
  communityId?: string
}

export interface Loaded {
  form: PartyForm
  draft?: Draft
  community?: CommunityInfo
}

const isManager = ({ role }: CommunityInfo) => role === 'quanzhu' || role === 'admin'

/** Members may not show to everybody what a community keeps to itself. */
export const forbidsPublic = (community?: CommunityInfo) =>
  !!community && forbidsSharing(community) && !isManager(community)

/** What follows from choosing a community, or none, once. */
export const enter = (form: PartyForm, community?: CommunityInfo) => {
  form.communityId = community?.communityId ?? ''
  if (!community && form.privacy === 'community-can') form.privacy = 'public'
  if (forbidsSharing(community) && form.privacy === 'public') form.privacy = 'community-can'
  form.publicShowState = isTold(form, community)
}

export const choosePrivacy = (form: PartyForm, privacy: PartyForm['privacy'], community?: CommunityInfo) => {
  const isHidden = (each: string) => each === 'private'
  if (isHidden(privacy) !== isHidden(form.privacy)) form.publicShowState = isTold({ privacy }, community)
  form.privacy = privacy
}

/** A published slot as it stands. Where the whole party is closed, the answer holds what was cancelled, too. */
export const standing = (slot: TimeSlot): TimeSlot => {
  const times = slot.times.filter(({ day }) => !slot.cancelledDays?.includes(day))
  return { ...slot, times, totalSession: times.length }
}

/**
 * A closed slot to be held again, each session with what it sold. One whose first day is past waits for a new one,
 * from which its rule goes on; of days chosen by hand those to come are left.
 */
export const renewed = (slot: TimeSlot): TimeSlot => {
  const times = slot.times
    .filter(({ day }) => slot.repeatType !== 'custom' || isToCome(slot, day))
    .map((time) => ({ ...time, joinNum: '' as const }))
  const isOver = !times[0] || !isToCome(slot, times[0].day)
  return {
    ...slot, times, totalSession: times.length || slot.totalSession || '', cancelledDays: [],
    ...(isOver && { startTime: '', endTime: '' }),
  }
}

const readParty = async (partyId: string, isNew: boolean) => {
  const [party, promote, promoters, slots, kinds, formItem] = await Promise.all([
    partyDetailApi.getPartyDetailMulit(partyId),
    partyDetailApi.getPromote(partyId),
    partyDetailApi.getMemberSearch({ pageSize: 50, partyId }),
    partyDetailApi.getPartyTimeSlot(partyId),
    partyDetailApi.getPartyTicketTypeList(partyId),
    partyDetailApi.getFormItem(partyId),
  ])
  const form = formOf('good', { ...party, promote, timeSlotList: slots, ticketTypeList: kinds, formItem })
  form.promote.promoters = (promoters?.list ?? []).map(({ userId }) => userId).join(',')
  const timeSlotList = form.timeSlotList.map(isNew ? renewed : standing)
  return { ...form, timeSlotList, ...(isNew && { startTime: '', endTime: '', publicShowState: isTold(form) } as const) }
}

const readWish = async (partyType: PartyType, talkId: string) => {
  const { subject, describe, resourceList, startTime, endTime } = await messageApi.getTalkInfoEdit(talkId)
  return formOf(partyType, { subject, describe, resourceList, ...(partyType === 'fast' && { startTime, endTime }) })
}

const parse = (content: string | undefined): object => {
  try {
    return (readShort(content ?? '') as object | null) ?? {}
  } catch {
    return {}
  }
}

/** The community of a stored party, as far as one may still publish there. */
const findCommunity = async (form: PartyForm, isUpdate: boolean) => {
  if (!form.communityId) return undefined
  if (isUpdate) return communityApi.getCommunityInfo(form.communityId)
  const community = await readTarget(form.communityId)
  if (!community) {
    form.communityId = ''
    if (form.privacy === 'community-can') form.privacy = 'public'
  } else if (forbidsPublic(community)) {
    if (form.privacy === 'public') form.privacy = 'community-can'
    form.publicShowState = 0
  }
  return community
}

/** `copy`: what a form opened in the same way was last seen with. */
export const load = async (partyType: PartyType, opening: Opening, copy?: string): Promise<Loaded> => {
  const { recordId, partyId, type, talkId, communityId } = opening
  const draft = recordId ? await userApi.getDraftDetail(recordId) : undefined
  const isUpdate = type === 'sessionUpdate'
  const stored = async () => {
    if (copy) return formOf(partyType, parse(copy))
    if (draft) return { ...formOf(partyType, parse(draft.content)), requestKey: keyOfDraft(draft.name) }
    if (partyId) return readParty(partyId, !isUpdate)
    return talkId ? readWish(partyType, talkId) : emptyForm(partyType)
  }
  const form = await stored()
  if (copy || !communityId) return { form, draft, community: await findCommunity(form, isUpdate) }
  const community = await readTarget(communityId)
  if (community) enter(form, community)
  return { form, draft, community }
}
