/*
 * Boils a stored community down to the card shown of it: its own columns, a lowest price and fresh
 * counts of members, posts, parties and participations. `summary` runs one count query per figure,
 * so nothing here is cached and the numbers follow the tables. `participations` is a subselect
 * that stands where a table name would, which lets the same kind of count run over it.
 */
import type { FeeDuration } from '@contracts/community'
import type { Database } from '../database'
import { yuan } from '../values'
import { beginningOf } from '../words'
import type { Community } from './community'

const days: Partial<Record<FeeDuration, number>> = { week: 7, month: 30, quarter: 90, year: 365 }

/** The lowest price a day; where there is only one for good, that one. */
const priceOf = (db: Database, { communityId, feeState }: Community) => {
  // Without `feeState` the fee table isn't even read, so leftover fee rows can't give a free
  // community a price.
  const fees = !feeState ? [] : db.all<{ feeDuration: FeeDuration; price: number }>(
    'select feeDuration, price from communityFee where communityId = ? and price > 0', communityId)
  const daily = fees.flatMap(({ feeDuration, price }) => {
    // Prices are in cents and round up: 1000 for a month gives ceil(33.3) = 34, shown as 0.34, and
    // a tiny price never shows as 0.00. A duration without a length in days is left out here.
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
  // `from` goes into the SQL as it is, so it must be a table or subselect written in code, never
  // input.
  const count = (from: string) => db.one<{ n: number }>(`select count(*) n from ${from} where communityId = ?`, communityId)!.n
  return {
    communityId, name, avatar, feeState,
    describe: beginningOf(describe),
    ...priceOf(db, community),
    resourceList: JSON.parse(resourceList),
    memberNum: count('communityMember'),
    postNum: count('dynamic'),
    partyNum: count('party'),
    partyJoinNum: count(participations),
  }
}
