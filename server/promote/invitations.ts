/*
 * Pays people for bringing new accounts and tells them how their invitations do. A visit through a
 * link raises the inviter's click count, while rewardInviter pays Pelbo; the figures are then read
 * back from the flow of those payments, so no separate count of rewards is kept. The seed runs the
 * same payment for the demo people.
 */
import { userApi } from '@/api/userApi'
import { param } from '../config/config'
import type { Core, Family } from '../core'
import { missing } from '../refusal'
import { findUser, type User } from '../user/user'
import { people } from '../user/people'
import { cents, text, yuan } from '../values'
import { balance, move } from '../wallet/assets'

/**
 * The type and trade type are also what getPromoteUserInfo searches the flow by, so payments and
 * totals must go on sharing them.
 */
const reward = { assetType: 'pelbo', comment: '邀请好友奖励', secondTradeType: 'invite' } as const

/** For a new account, once it has a phone: that comes only once. */
export const rewardInviter = (core: Core, { userId, invitedBy }: Pick<User, 'userId' | 'invitedBy'>) => {
  // An account that nobody invited pays nothing. Each call pays, so it's up to callers to call
  // once for an account.
  if (invitedBy) move(core, invitedBy, { ...reward, amount: cents(param('promote.user.award.pelbo')), refId: userId })
}

/** Who brought whom in the demo world, by their places among its people. */
const invited: Record<number, number[]> = { 0: [3, 4], 1: [2, 5, 6, 11], 6: [16, 21] }

export const invitations: Family = (core) => {
  const { api, db, seed } = core
  db.schema('create table if not exists invitation (userId text primary key, clickNum integer)')

  api.on(userApi.getPromoteUserInfo, ({ userId, origin }) => {
    // The count is of rewards paid, so an invited account without a phone isn't in it yet. With no
    // rewards, coalesce turns the null sum into 0.
    const { sum, count } = db.one<{ sum: number; count: number }>(
      'select coalesce(sum(amount), 0) sum, count(*) count from flow where userId = ? and assetType = ? and secondTradeType = ?',
      userId, reward.assetType, reward.secondTradeType)!
    return {
      pelboMoney: yuan(balance(db, userId, 'pelbo')),
      pelboTotal: yuan(sum),
      award: param('promote.user.award.pelbo'),
      clickNum: db.one<{ clickNum: number }>('select clickNum from invitation where userId = ?', userId)?.clickNum ?? 0,
      registerNum: count,
      url: `${origin}/pages/promote/index`,
      juzhuActive: findUser(db, userId)?.zorviMember ?? 0,
    }
  })

  /** A visit through somebody's link; their own don't count. */
  api.on(userApi.getPromoteCodeInfo, { open: true }, ({ userId: visitor, body }) => {
    const inviteCode = text(body.inviteCode)
    const inviter = inviteCode ? db.one<User>('select * from user where inviteCode = ?', inviteCode) : undefined
    const { userId, avatar, nickname } = inviter ?? missing('邀请码')
    if (visitor !== userId) {
      // The first visit creates the row with 1, later ones add to it.
      db.run('insert into invitation values (?, 1) on conflict do update set clickNum = clickNum + 1', userId)
    }
    return { avatar, nickname }
  })

  seed(() => {
    for (const [place, guests] of Object.entries(invited)) {
      const { userId } = people[Number(place)]
      db.insert('invitation', { userId, clickNum: guests.length * 7 })
      for (const guest of guests) {
        db.run('update user set invitedBy = ? where userId = ?', userId, people[guest].userId)
        rewardInviter(core, { userId: people[guest].userId, invitedBy: userId })
      }
    }
    // This has to follow the rewards: it moves only the difference, so balances end at 1200.00,
    // 333.30 or 50.00 by place, whatever was earned before.
    people.forEach(({ userId }, index) => {
      const amount = [120_000, 33_330, 5_000][index % 3] - balance(db, userId, 'pelbo')
      move(core, userId, { assetType: 'pelbo', amount, comment: '活动奖励' })
    })
  })
}
