import { userApi } from '@/api/userApi'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { param } from '../config/config'
import { refuse } from '../refusal'
import { findUser } from '../user/user'
import { people } from '../user/people'
import { cents, cutPortion, paged, yuan } from '../values'
import { balance, move } from '../wallet/assets'

/**
 * A member's team: level A are the members whom they invited, level B those whom level A invited.
 * Who isn't a member yet has no team and belongs to none.
 */
const above = (db: Database, userId: string) => {
  const inviter = findUser(db, findUser(db, userId)?.invitedBy ?? '')
  return inviter?.zorviMember ? inviter.userId : undefined
}

interface Income {
  amount: number
  comment: string
  /** What brought it: a session, a card … */
  refId: string
}

/**
 * The one way in which income reaches a person. Those above them share in what the platform has kept of it as
 * its fee: were it more, friends could pay each other and have more each time.
 */
export const earn = (core: Core, userId: string, income: Income, fee = 0) => {
  const { db } = core
  move(core, userId, income)
  if (!findUser(db, userId)?.zorviMember) return
  let receiver = above(db, userId)
  for (const level of ['a', 'b']) {
    if (!receiver) return
    const amount = cutPortion(fee, param(`promote.commission.${level}.rate`))
    if (amount) {
      move(core, receiver, {
        assetType: 'commission', amount, comment: `${level.toUpperCase()}级佣金`, refId: income.refId,
        secondTradeType: `commission-${level}`, fromUserId: userId,
      })
    }
    receiver = above(db, receiver)
  }
}

const levelA = 'from user where invitedBy = ? and zorviMember = 1'
const levelB = `from user where zorviMember = 1 and invitedBy in (select userId ${levelA})`

export const teamFigures = ({ db }: Core, userId: string) => {
  const count = (level: string) => db.one<{ n: number }>(`select count(*) n ${level}`, userId)!.n
  const brought = (level: string) => db.one<{ n: number }>(
    'select coalesce(sum(amount), 0) n from flow where userId = ? and secondTradeType = ?', userId, `commission-${level}`)!.n
  const [a, b] = [brought('a'), brought('b')]
  return {
    juzhuA: count(levelA),
    juzhuB: count(levelB),
    commissionMoney: yuan(balance(db, userId, 'commission')),
    commissionTotal: yuan(a + b),
    commissionATotal: yuan(a),
    commissionBTotal: yuan(b),
  }
}

export const team: Family = (core) => {
  const { api, db } = core

  api.on(userApi.getPromoteLevelListA, ({ userId, body }) => {
    const members = db.all<{ userId: string; total: number }>(`
      select member.userId, coalesce(sum(flow.amount), 0) total from (select userId ${levelA}) member
      left join flow on flow.userId = ? and flow.fromUserId = member.userId and flow.secondTradeType = 'commission-a'
      group by member.userId order by total desc, member.userId`, userId, userId)
    return paged(body, members, ({ userId: member, total }) => ({ userId: member, commissionTotal: yuan(total) }))
  })

  api.on(userApi.setCommiosionToCash, ({ userId, body }) => {
    const amount = cents(body.commission)
    if (!amount) refuse('您输入的金额格式错误,请重新输入')
    if (amount > balance(db, userId, 'commission')) refuse('您输入佣金超过现有余额')
    move(core, userId, { assetType: 'commission', amount: -amount, comment: '划转至账户余额' })
    move(core, userId, { amount, comment: '佣金划转' })
  })

  /** The second person leads a team on both levels. */
  core.seed(() => {
    for (const [index, amount, fee] of [[6, 368_600, 19_400], [11, 129_200, 6_800], [16, 239_400, 12_600], [21, 89_300, 4_700]]) {
      earn(core, people[index].userId, { amount, comment: '售票收益', refId: '' }, fee)
    }
  })
}
