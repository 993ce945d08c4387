import { communityApi } from '@/api/communityApi'
import dayjs from 'dayjs'
import type { Payment } from '@contracts/wallet'
import type { Context, Core, Family } from '../core'
import { findCommunity, isCommunityMember } from './community'
import { refuse } from '../refusal'
import { sale } from '../wallet/sale'
import { record, text, yuan } from '../values'
import { communities } from './seed'

const durations = ['week', 'month', 'quarter', 'year', 'forever'] as const
type Duration = (typeof durations)[number]

interface Fee {
  price: number
  /** What a renewal costs of the price, in hundredths; 0 while nobody has set it, which means all of it. */
  rebate: number
}

interface Term {
  feeDuration: Duration
  /** 0 for one that never ends. */
  expireTime: number
}

const findFee = ({ db }: Core, communityId: string, feeDuration: string) =>
  db.one<Fee>('select * from communityFee where communityId = ? and feeDuration = ?', communityId, feeDuration)

const findTerm = ({ db }: Core, communityId: string, userId: string) =>
  db.one<Term>('select * from communityTerm where communityId = ? and userId = ?', communityId, userId)

/** Whether somebody's paid membership has run out. */
export const hasLapsed = (core: Core, communityId: string, userId: string) =>
  !!findCommunity(core.db, communityId).feeState && (findTerm(core, communityId, userId)?.expireTime || Infinity) < core.now()

/** A new term begins where the running one ends. */
const endOf = (feeDuration: Duration, now: number, running?: Term) => {
  if (feeDuration === 'forever' || running?.expireTime === 0) return 0
  const start = dayjs(Math.max(now, running?.expireTime ?? 0))
  const end = feeDuration === 'quarter' ? start.add(3, 'month') : start.add(1, feeDuration)
  return end.valueOf()
}

export const extend = (core: Core, userId: string, communityId: string, feeDuration: string) => {
  const duration = durations.find((known) => known === feeDuration)
  if (!duration) return
  const expireTime = endOf(duration, core.now(), findTerm(core, communityId, userId))
  core.db.run('insert or replace into communityTerm values (?, ?, ?, ?)', communityId, userId, duration, expireTime)
}

const refuseMember = ({ db }: Core, communityId: string, userId: string) => {
  if (isCommunityMember(db, communityId, userId)) refuse('您已加入该社群')
}

interface Joining {
  communityId: string
  feeDuration: string
  /** As JSON. */
  form: string
}

export const join = (core: Core, userId: string, { communityId, feeDuration, form }: Joining) => {
  refuseMember(core, communityId, userId)
  core.db.insert('communityMember', { communityId, userId, role: 'member', nickname: '', joinTime: core.now() })
  core.db.run('insert or replace into communityForm values (?, ?, ?)', communityId, userId, form)
  extend(core, userId, communityId, feeDuration)
}

const sellJoin = sale('community-join', '加入社群', (core, userId, detail) =>
  join(core, userId, detail as unknown as Joining))

const sellTerm = sale('community-term', '社群会员', (core, userId, { communityId, feeDuration }) => {
  extend(core, userId, String(communityId), String(feeDuration))
})

/** An order of a community names no channel: the one that the payer chose holds. */
const unnamed = (order: { payParam: string } | null) => (order ? { payParam: order.payParam } : null)

export const priceOf = (core: Core, communityId: string, feeDuration: string) => {
  // Prices that were typed once stay with a community that is free now.
  if (!findCommunity(core.db, communityId).feeState) return { price: 0, rebate: 100 }
  const fee = findFee(core, communityId, feeDuration)
  return fee?.price ? fee : refuse('请选择套餐')
}

/** What membership of a community costs, and paying for it. */
export const membership: Family = (core) => {
  const { api, db, now } = core
  db.schema(`
    create table if not exists communityFee (
      communityId text, feeDuration text, price integer, rebate integer, primary key (communityId, feeDuration)
    );
    create table if not exists communityTerm (
      communityId text, userId text, feeDuration text, expireTime integer, primary key (communityId, userId)
    );
    create table if not exists communityForm (
      communityId text, userId text, form text, primary key (communityId, userId)
    );
  `)

  api.on(communityApi.getCommunityPrice, ({ userId, params: { id: communityId } }) =>
    durations.map((feeDuration) => {
      const { price, rebate } = findFee(core, communityId, feeDuration) ?? { price: 0, rebate: 100 }
      const expireTime = endOf(feeDuration, now(), findTerm(core, communityId, userId)) || ''
      return { feeDuration, price: yuan(price), rebate: rebate / 100, expireTime }
    }))

  api.on(communityApi.joinComunity, (context) => {
    const { userId, body } = context
    const [communityId, feeDuration] = [text(body.communityId), text(body.feeDuration)]
    refuseMember(core, communityId, userId)
    const { price } = priceOf(core, communityId, feeDuration)
    const form = JSON.stringify(record(body.form))
    return unnamed(sellJoin(core, context, price, { communityId, feeDuration, form }))
  })

  const sellToMember = (isRenewal: boolean) => (context: Context<Payment & { communityId: string; feeDuration?: string }>) => {
    const { userId, body } = context
    const communityId = text(body.communityId)
    if (!isCommunityMember(db, communityId, userId)) refuse('您还没有加入该社群')
    const feeDuration = text(body.feeDuration) || (isRenewal && findTerm(core, communityId, userId)?.feeDuration) || ''
    const { price, rebate } = priceOf(core, communityId, feeDuration)
    const due = isRenewal ? Math.round((price * (rebate || 100)) / 100) : price
    return unnamed(sellTerm(core, context, due, { communityId, feeDuration }))
  }
  api.on(communityApi.getBuymeal, sellToMember(false))
  api.on(communityApi.setRenew, sellToMember(true))

  core.seed(() => {
    const prices = { week: 0, month: 1990, quarter: 4990, year: 16_800, forever: 39_900 }
    communities.filter(({ communityId }) => findCommunity(db, communityId).feeState).forEach(({ communityId, memberIds }) => {
      for (const [feeDuration, price] of Object.entries(prices)) {
        db.insert('communityFee', { communityId, feeDuration, price, rebate: feeDuration === 'forever' ? 100 : 85 })
      }
      for (const userId of memberIds) extend(core, userId, communityId, 'month')
    })
  })
}
