import { communityApi } from '@/api/communityApi'
import dayjs from 'dayjs'
import type { Payment } from '@contracts/wallet'
import type { Context, Core, Family } from '../core'
import { findCommunity, findMember, isCommunityMember, ownerOf } from './community'
import { param } from '../config/config'
import { earn } from '../promote/team'
import { refuse } from '../refusal'
import { sale } from '../wallet/sale'
import { portion, text, yuan } from '../values'
import { communities } from './seed'

export const durations = ['week', 'month', 'quarter', 'year', 'forever'] as const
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
  /** The day of the month on which terms end, also after a month that lacked it; 0 where that is the day of `expireTime`. */
  endDay: number
}

export const findFee = ({ db }: Core, communityId: string, feeDuration: string) =>
  db.one<Fee>('select * from communityFee where communityId = ? and feeDuration = ?', communityId, feeDuration)

const findTerm = ({ db }: Pick<Core, 'db'>, communityId: string, userId: string) =>
  db.one<Term>('select * from communityTerm where communityId = ? and userId = ?', communityId, userId)

/** Whether somebody's paid membership has run out. The owner's never does. */
export const hasLapsed = (core: Pick<Core, 'db' | 'now'>, communityId: string, userId: string) =>
  !!findCommunity(core.db, communityId).feeState && findMember(core.db, communityId, userId)?.role !== 'quanzhu' &&
  (findTerm(core, communityId, userId)?.expireTime || Infinity) < core.now()

/** A member's term and what going on costs; "free" without one. */
export const termOf = (core: Core, communityId: string, userId: string) => {
  const term = findTerm(core, communityId, userId)
  const { price, rebate } = (term && findFee(core, communityId, term.feeDuration)) ?? { price: 0, rebate: 100 }
  const rest = term?.expireTime ? (term.expireTime - core.now()) / 86_400_000 : undefined
  return {
    feeDuration: term?.feeDuration ?? ('free' as const),
    price: yuan(price),
    feeRebate: rebateIn(core, communityId, rebate) / 100,
    expireTime: term?.expireTime || '',
    // Never 0: the last day counts as one, and so does the first one after it.
    remainDay: rest === undefined ? ('' as const) : rest > 0 ? Math.ceil(rest) : Math.min(-1, Math.ceil(rest)),
  }
}

/** Nothing set means the whole price, and so does a renewal that is no cheaper. */
const rebateIn = (core: Core, communityId: string, rebate: number) =>
  (findCommunity(core.db, communityId).continueFeeState && rebate) || 100

const months = { month: 1, quarter: 3, year: 12 }

/** A new term begins where the running one ends. */
const nextTerm = (feeDuration: Duration, now: number, running?: Term): Term => {
  if (feeDuration === 'forever' || running?.expireTime === 0) return { feeDuration, expireTime: 0, endDay: 0 }
  const isRunning = running && running.expireTime > now
  const start = dayjs(isRunning ? running.expireTime : now)
  if (feeDuration === 'week') return { feeDuration, expireTime: start.add(1, 'week').valueOf(), endDay: 0 }
  const endDay = (isRunning && running.endDay) || start.date()
  const end = start.add(months[feeDuration], 'month')
  return { feeDuration, expireTime: end.date(Math.min(endDay, end.daysInMonth())).valueOf(), endDay }
}

export const extend = (core: Core, userId: string, communityId: string, feeDuration: string) => {
  const duration = durations.find((known) => known === feeDuration)
  if (!duration) return
  core.db.put('communityTerm', { communityId, userId, ...nextTerm(duration, core.now(), findTerm(core, communityId, userId)) })
}

/** Ends the term without a refund: whoever comes back begins anew. */
export const endTerm = ({ db }: Core, communityId: string, userId: string) =>
  db.run('delete from communityTerm where communityId = ? and userId = ?', communityId, userId)

/** What members pay is the owner's, less the fee that hosts pay as well. Refuses once the community is gone. */
export const payOwner = (core: Core, communityId: string, paid: number) => {
  if (!paid) return
  const { name } = findCommunity(core.db, communityId)
  const fee = portion(paid, param('party.ticket.service.fee.rate'))
  earn(core, ownerOf(core.db, communityId), { amount: paid - fee, comment: `社群收益-${name}`, refId: communityId }, fee)
}

const sellTerm = sale('community-term', '社群会员', (core, userId, detail, paid) => {
  const [communityId, feeDuration] = [String(detail.communityId), String(detail.feeDuration)]
  // Paid outside, it may come after they have left.
  if (!isCommunityMember(core.db, communityId, userId)) refuse('您还没有加入该社群')
  extend(core, userId, communityId, feeDuration)
  payOwner(core, communityId, paid)
}, { isForMoney: true })

/** An order of a community names no channel: the one that the payer chose holds. */
export const unnamed = (order: { payParam: string } | null) => (order ? { payParam: order.payParam } : null)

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
      communityId text, userId text, feeDuration text, expireTime integer, endDay integer default 0,
      primary key (communityId, userId)
    );
  `)

  api.on(communityApi.getCommunityPrice, { open: true }, ({ userId, params: { id: communityId } }) =>
    durations.map((feeDuration) => {
      const { price, rebate } = findFee(core, communityId, feeDuration) ?? { price: 0, rebate: 100 }
      const expireTime = nextTerm(feeDuration, now(), findTerm(core, communityId, userId)).expireTime || ''
      return { feeDuration, price: yuan(price), rebate: rebateIn(core, communityId, rebate) / 100, expireTime }
    }))

  const sellToMember = (isRenewal: boolean) => (context: Context<Payment & { communityId: string; feeDuration?: string }>) => {
    const { userId, body } = context
    const communityId = text(body.communityId)
    if (!isCommunityMember(db, communityId, userId)) refuse('您还没有加入该社群')
    const feeDuration = text(body.feeDuration) || (isRenewal && findTerm(core, communityId, userId)?.feeDuration) || ''
    const { price, rebate } = priceOf(core, communityId, feeDuration)
    const due = isRenewal ? Math.round((price * rebateIn(core, communityId, rebate)) / 100) : price
    return unnamed(sellTerm(core, context, due, { communityId, feeDuration }))
  }
  api.on(communityApi.getBuymeal, sellToMember(false))
  api.on(communityApi.setRenew, sellToMember(true))

  core.seed(() => {
    const prices = { week: 0, month: 2000, quarter: 5000, year: 16_800, forever: 39_900 }
    communities.filter(({ communityId }) => findCommunity(db, communityId).feeState).forEach(({ communityId, memberIds }) => {
      for (const [feeDuration, price] of Object.entries(prices)) {
        db.insert('communityFee', { communityId, feeDuration, price, rebate: feeDuration === 'forever' ? 100 : 85 })
      }
      for (const userId of memberIds) extend(core, userId, communityId, 'month')
    })
    // In one of them a membership has run out, and another does so today.
    const { communityId, memberIds } = communities.find(({ name }) => name === '放映室')!
    for (const [place, days] of [-12, 0.9].entries()) {
      db.run('update communityTerm set expireTime = ?, endDay = 0 where communityId = ? and userId = ?', now() + days * 86_400_000, communityId, memberIds.at(-1 - place)!)
    }
  })
}
