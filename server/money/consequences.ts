import type { SignUpRow } from '../party/join'
import type { Order } from '../wallet/cashier'
import { cash, OUTSIDE, PLATFORM, seat, type Move, type World } from './world'

/** What somebody's decision, or time alone, must have moved: told by the records that it has changed. */
type Consequence = (world: World, held: (place: string) => number) => Move[]

export const consequences: Consequence[] = [
  /** Who is out has the rest of the price back. */
  function leaving({ core }, held) {
    return core.db.all<SignUpRow>('select * from signUp where state < 0 and state <> -10')
      .map(({ joinId, userId }): Move => [seat(joinId), cash(userId), held(seat(joinId))])
  },

  /** The host has 95 % of what those paid who came. */
  function settlement({ core }, held) {
    const sessions = core.db.all<{ sessionId: string; host: string }>(
      'select sessionId, party.userId host from partySession join party using (partyId) where isSettled')
    return sessions.flatMap(({ sessionId, host }): Move[] => {
      const seats = core.db.all<SignUpRow>('select * from signUp where sessionId = ? and state = 1', sessionId)
        .map(({ joinId }) => seat(joinId))
      const income = seats.reduce((sum, place) => sum + held(place), 0)
      return [
        ...seats.map((place): Move => [place, PLATFORM, held(place)]),
        [PLATFORM, cash(host), income - Math.round((income * 5) / 100)],
      ]
    })
  },

  /** A paid order brings what it was for; if that is gone, the money is in the payer's wallet. */
  function orders({ core, orders }) {
    return core.db.all<Order>("select * from payOrder where state in ('paid', 'refunded')")
      .flatMap(({ orderId, userId, state, amount }) => {
        const moves = orders.get(orderId) ?? []
        orders.delete(orderId)
        return state === 'paid' || !moves.length ? moves : [[OUTSIDE, cash(userId), amount]]
      })
  },
]
