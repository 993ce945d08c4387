/*
 * Builds two situations around a community party with three ticket kinds: one where the early
 * ticket is gone, and one where a group-buy is open. Both begin with withKinds, which returns the
 * kinds' ids by name so that a test can choose among them.
 */
import type { Family } from '../../core'
import { meet } from '../../meet'
import { approve } from '../../identity/pay-password'
import { cover } from '../../art'
import { openGroupBuy } from '../group-buy'
import { kindsOf } from '../party'
import { comer, evening, scene, signUp } from './scene'

/** Ticket kinds and group-buys. */
export const ticketStates: Family = (core) => {
  const { db, id, state } = core

  /** The guest is no member of the community; `member` is. */
  const withKinds = () => {
    const communityId = id()
    db.insert('community', {
      communityId, name: '晚饭俱乐部', avatar: cover('food', 2, 400, 400).url, shareState: 1, feeState: 0,
    })
    // Runs between the two kinds of insert: the party needs the communityId, and the memberships
    // need the host. The normal kind costs 60 yuan, 45 for members and 40 in a group.
    const found = scene(core, {
      party: { communityId },
      sessions: [{
        ...evening(core, 2),
        kinds: [
          { name: '早鸟票', price: 3000, quantity: 1, describe: '只有一张' },
          {
            name: '普通票', price: 6000, quantity: 10, describe: '含一份甜点',
            communityMemberDiscount: 1, communityMemberPrice: 4500, groupDiscount: 1, groupPrice: 4000,
          },
          { name: '旁听票', price: 0, describe: '不吃饭,只聊天' },
        ],
      }],
    })
    const member = meet(core, { nickname: '老朋友小郑', phone: '13900000004', money: 200 })
    for (const { userId } of [found.host, member]) {
      db.insert('communityMember', { communityId, userId, role: userId === member.userId ? 'member' : 'quanzhu', nickname: '' })
    }
    // Taken by position, so the list of kinds above and these names must stay in the same order.
    const [early, normal, free] = kindsOf(db, found.sessionId).map(({ typeId }) => typeId)
    return { ...found, communityId, member, early, normal, free }
  }
  state('ticket-kinds', () => {
    const found = withKinds()
    signUp(core, comer(core), { typeId: found.early })
    return found
  })
  /** `member` waits for a second buyer. */
  state('group-buy', () => {
    const found = withKinds()
    // Approves the payment first, as signUp does for ordinary purchases. The guest takes no part
    // and stays free to be the second buyer.
    approve(core, found.member.userId)
    const groupId = openGroupBuy(core, found.member.userId, { typeId: found.normal })
    return { ...found, groupId }
  })
}
