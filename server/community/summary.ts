import { communityApi } from '@/api/communityApi'
import type { FeeDuration } from '@contracts/community'
import { param } from '../config/config'
import type { Family } from '../core'
import type { Database } from '../database'
import { yuan } from '../values'
import type { Community } from './community'
import { communityInfo } from './info'
import { rightsIn } from './rights'

const days: Partial<Record<FeeDuration, number>> = { week: 7, month: 30, quarter: 90, year: 365 }

/** The lowest price a day; where there is only one for good, that one. */
const priceOf = (db: Database, { communityId, feeState }: Community) => {
  const fees = !feeState ? [] : db.all<{ feeDuration: FeeDuration; price: number }>(
    'select feeDuration, price from communityFee where communityId = ? and price > 0', communityId)
  const daily = fees.flatMap(({ feeDuration, price }) => {
    const length = days[feeDuration]
    return length ? [{ feeDuration, price: yuan(Math.ceil(price / length)) }] : []
  }).sort((one, other) => Number(one.price) - Number(other.price))
  const whole = fees.map(({ feeDuration, price }) => ({ feeDuration, price: yuan(price) }))
  return daily[0] ?? whole[0] ?? { feeDuration: 'free' as const, price: '0.00' }
}

/** Who applied in vain, left or was removed took part in nothing. */
export const participations = '(select communityId, signUp.createTime from signUp join party using (partyId) where state = 1)'

export const summary = (db: Database, community: Community) => {
  const { communityId, name, avatar, describe, resourceList, feeState } = community
  const count = (from: string) => db.one<{ n: number }>(`select count(*) n from ${from} where communityId = ?`, communityId)!.n
  return {
    communityId, name, avatar, describe, feeState,
    ...priceOf(db, community),
    resourceList: JSON.parse(resourceList),
    memberNum: count('communityMember'),
    postNum: count('dynamic'),
    partyNum: count('party'),
    partyJoinNum: count(participations),
  }
}

/** What cards, chips and the publish pages show of a community. */
export const summaries: Family = (core) => {
  const { api, db, http } = core

  api.on(communityApi.getCommunityForwardInfo, { open: true }, ({ params }) => {
    const community = db.one<Community>('select * from community where communityId = ? and isDismissed = 0', params.id)
    return community ? summary(db, community) : null
  })

  api.on(communityApi.getCommunityInfo, { open: true }, ({ userId, params, origin }) =>
    communityInfo(core, params.id, userId, origin))

  http.get<{ Params: { suffix: string } }>(`${param('h5.website')}:suffix`, (request, reply) => {
    const found = db.one<Community>("select * from community where websiteSuffix = ? and websiteSuffix <> '' and isDismissed = 0", request.params.suffix)
    return reply.redirect(found ? `/pages/community/index?communityId=${found.communityId}` : '/')
  })

  api.on(communityApi.getDraftId, ({ userId, params, origin }) => {
    const { mayPublish, isNew } = rightsIn(core, params.id, userId)
    return mayPublish && !isNew ? communityInfo(core, params.id, userId, origin) : null
  })
}
