import type { SignUpRow } from '../party/join'
import type { Order } from '../wallet/cashier'
import type { Party, Session } from '../party/party'
import { cash, codeOf, commissions, entry, membership, OUTSIDE, PLATFORM, seat, type Move, type World } from './world'

/** What somebody's decision, or time alone, must have moved: told by the records that it has changed. */
type Consequence = (world: World, held: (place: string) => number) => Move[]

export const consequences: Consequence[] = [
  /** Who is out has the rest of the price back. */
  function leaving({ core }, held) {
    return core.db.all<SignUpRow>('select * from signUp where state < 0 and state <> -10')
      .map(({ joinId, userId }): Move => [seat(joinId), cash(userId), held(seat(joinId))])
  },

  /** The host has 95 % of what those paid who came, and gives those their part who have brought them. */
  function settlement(world, held) {
    const { core } = world
    const sessions = core.db.all<Pick<Party, 'userId'> & Pick<Session, 'sessionId'>>(
      'select sessionId, party.userId from partySession join party using (partyId) where isSettled')
    return sessions.flatMap(({ sessionId, userId: host }): Move[] => {
      const seats = core.db.all<SignUpRow>('select * from signUp where sessionId = ? and state = 1', sessionId)
        .map((row) => ({ ...row, place: seat(row.joinId), paid: held(seat(row.joinId)) }))
      const total = seats.reduce((sum, { paid }) => sum + paid, 0)
      if (!total) return []

      const rebates = world.people.flatMap((userId) => {
        const brought = seats.filter((row) => row.inviteCode === codeOf(world, userId) && row.userId !== userId)
        const percentOf = ({ joinId }: SignUpRow) => world.promised.get(joinId)!
        return [...new Set(brought.map(percentOf))].map((percent): Move => {
          const sum = brought.filter((row) => percentOf(row) === percent).reduce((total, { paid }) => total + paid, 0)
          return [cash(host), cash(userId), Math.round((sum * percent) / 100)]
        })
      })
      const fee = Math.round((total * 5) / 100)
      return [
        ...seats.map(({ place, paid }): Move => [place, PLATFORM, paid]),
        [PLATFORM, cash(host), total - fee],
        ...commissions(world, host, fee),
        ...rebates,
      ]
    })
  },

  /** The owner has what those paid whom a community has let in; the others have all of it back. */
  function entries(world, held) {
    return world.core.db.all<{ recordId: string; communityId: string; userId: string; state: number }>(
      'select * from communityCheck where state <> 0')
      .flatMap(({ recordId, communityId, userId, state }): Move[] => {
        const [place, paid] = [entry(recordId), held(entry(recordId))]
        return state === 1 ? membership(world, communityId, paid, place) : [[place, cash(userId), paid]]
      })
  },

  /** A paid order brings what it was for; if that is gone, the money is in the payer's wallet. */
  function orders({ core, orders }) {
    return core.db.all<Order>("select * from payOrder where state in ('paid', 'refunded')")
      .flatMap(({ orderId, userId, state, amount }) => {
        const bring = orders.get(orderId)
        orders.delete(orderId)
        if (!bring) return []
        return state === 'paid' ? bring() : [[OUTSIDE, cash(userId), amount] as Move]
      })
  },
]
