import { partyApi } from '@/api/partyApi'
import { partyDetailApi } from '@/api/partyDetailApi'
import type { PromoteSettings } from '@contracts/party'
import { isCommunityMember } from '../community/community'
import type { Core, Family } from '../core'
import type { Database } from '../database'
import { findUser } from '../user/user'
import { paged, portion, text, yuan } from '../values'
import { move, type Flow } from '../wallet/assets'
import { seeParty, standing, type Party } from './party'

/** What the host of a party has promised to those who bring guests. */
export const promotionOf = (db: Database, { partyId, rebate, communityId }: Party): PromoteSettings => {
  const plan = db.one<{ promote: string }>('select promote from partyPlan where partyId = ?', partyId)
  if (plan) return JSON.parse(plan.promote) as PromoteSettings
  const isOn = Number(rebate > 0)
  return {
    communityMember: communityId ? isOn : 0, communityMemberRate: rebate || '', zorviMember: isOn, zorviMemberRate: rebate || '',
    promoteMember: 0, promoteMemberRate: '', promoters: '',
  }
}

/** The best rate among the groups that count. */
const best = (promote: PromoteSettings, community: boolean, zorvi: boolean, named: boolean) => Math.max(
  community && Number(promote.communityMember) ? Number(promote.communityMemberRate) : 0,
  zorvi && Number(promote.zorviMember) ? Number(promote.zorviMemberRate) : 0,
  named && Number(promote.promoteMember) ? Number(promote.promoteMemberRate) : 0,
)

/** The best rate that anybody can earn. */
export const highestRate = (promote: PromoteSettings, communityId: string) =>
  best(promote, !!communityId, true, !!promote.promoters)

/** What somebody earns of the tickets that they bring to a party. */
const rateFor = (db: Database, userId: string, party: Party) => {
  if (userId === party.userId) return 0
  const promote = promotionOf(db, party)
  return best(
    promote,
    isCommunityMember(db, party.communityId, userId),
    !!findUser(db, userId)?.zorviMember,
    promote.promoters.split(',').includes(userId),
  )
}

/** The same for whoever's code a guest brings. It holds for that sale, whatever becomes of the settings or the promoter. */
export const promisedTo = (db: Database, inviteCode: string, party: Party) => {
  const promoter = inviteCode ? db.one<{ userId: string }>('select userId from user where inviteCode = ?', inviteCode) : undefined
  return promoter ? rateFor(db, promoter.userId, party) : 0
}

const REBATE = 'promote-rebate'

/** Passes on what promoters have earned of a session: from `income`, which its host has just been paid. */
export const payRebates = (core: Core, party: Party, sessionId: string, income: number) => {
  const { db } = core
  const brought = db.all<{ userId: string; rate: number; amount: number }>(
    `select user.userId, rebate rate, sum(amount) amount from signUp join user on user.inviteCode = signUp.inviteCode
      where sessionId = ? and state = ? and rebate > 0 and user.userId <> signUp.userId
      group by user.userId, rebate order by user.userId, rebate`, sessionId, standing.JOINED)
  const due = new Map<string, number>()
  for (const { userId, rate, amount } of brought) due.set(userId, (due.get(userId) ?? 0) + portion(amount, rate))
  let left = income
  for (const [userId, promised] of due) {
    const rebate = Math.min(promised, left)
    if (!rebate) continue
    left -= rebate
    const flow = { comment: `推广返佣-${party.subject}`, refId: sessionId, secondTradeType: REBATE }
    move(core, party.userId, { ...flow, amount: -rebate })
    move(core, userId, { ...flow, amount: rebate })
  }
}

export const promotion: Family = ({ api, db }) => {
  // Opened by a session's id, the party page asks before it knows the party.
  api.on(partyDetailApi.getRebate, { open: true }, ({ userId, params }) => {
    const party = seeParty(db, userId, params.id)
    if (!party) return 0
    return userId ? rateFor(db, userId, party) : party.rebate
  })

  // A host sees what somebody has earned from them, and nothing of other hosts.
  api.on(partyApi.getTeamPrice, ({ userId: host, body }) => {
    const rows = db.all<Flow>(
      `select flow.* from flow join partySession on sessionId = refId join party using (partyId)
        where flow.userId = ? and secondTradeType = ? and amount > 0 and party.userId = ? order by flowId desc`,
      text(body.userId), REBATE, host)
    return paged(body, rows, ({ amount, comment, secondTradeType, createTime }) => ({
      amount: yuan(amount), comment, secondTradeType, createTime,
    }))
  })
}
