import { transitionTimestamp } from '@/common/filters'
import { forbidsSharing } from '@/components/media/sharing'
import type { Flag, Resource } from '@contracts/common'
import type { CommunityInfo } from '@contracts/community'
import type { TalkData, TalkParam } from '@contracts/message'

// What the form of a chat room holds, and what it sends.

export const emptyTalk = (): TalkParam => ({
  subject: '', resourceList: [], defaultTime: '', startTime: '', endTime: '', describe: '', talkId: '0',
  fileList: [], dateList: ['', ''], costMin: '', costMax: '', enableCost: 1,
  address: '', latitude: '', longitude: '', privacy: 'public', publicShowState: 1,
})

/** A stored one keeps all its fields; its pictures stand in `fileList`. */
export const formOf = <Stored extends Partial<TalkData>>(stored: Stored): Stored => ({
  ...stored,
  resourceList: stored.fileList as Resource[] | undefined,
  dateList: [transitionTimestamp(stored.startTime), transitionTimestamp(stored.endTime)],
})

/** Where a community keeps its content to itself, nobody begins with "公开". */
export const privacyIn = (community: CommunityInfo | undefined, privacy: TalkParam['privacy'] | undefined) =>
  forbidsSharing(community) && privacy === 'public' ? 'community-can' : privacy

const seconds = 'YYYY-MM-DD HH:MM:SS'

export const payloadOf = <Form extends Partial<TalkParam>>(form: Form, publicShowState?: Flag): Form => {
  const { costMin, costMax } = form
  const isTurned = costMin && costMax && Number(costMin) > Number(costMax)
  return {
    ...form,
    ...(isTurned && { costMin: costMax, costMax: costMin }),
    startTime: transitionTimestamp(form.startTime, seconds),
    endTime: transitionTimestamp(form.endTime, seconds),
    publicShowState,
  }
}
