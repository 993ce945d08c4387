import { expect, it } from 'vitest'
import type { Core } from '../core'
import type { SignUpRow } from '../party/join'
import { as, serve } from '../testing'
import { actions } from './actions'
import { consequences } from './consequences'
import { frozen, PLATFORM, seat, typed, World, type Move } from './world'

const SEEDS = [1, 2, 3, 4, 5, 6, 7, 8]
const STEPS = 250

interface Asset {
  userId: string
  assetType: string
  money: number
  freeze: number
}

/** What everybody holds by the server's word, with the places' names. */
const holdings = ({ db }: Core) =>
  db.all<Asset>('select * from asset').flatMap(({ userId, assetType, money, freeze }): [string, number][] =>
    [[`${assetType} ${userId}`, money], ...(assetType === 'cash' ? [[frozen(userId), freeze] as [string, number]] : [])])

/** What all places but the platform's are worth, in tenths of a cent; ten Pelbo are a yuan. It grows by nobody's doing. */
const worth = (book: Map<string, number>) =>
  [...book].reduce((sum, [place, amount]) => sum + (place === PLATFORM ? 0 : amount * (place.startsWith('pelbo') ? 1 : 10)), 0)

/** Movements that don't lead to the balance they tell, or to the one that is there. */
const brokenFlows = ({ db }: Core) => db.all(`
  select * from (
    select *, sum(amount) over (partition by userId, assetType order by flowId) total,
      lead(flowId) over (partition by userId, assetType order by flowId) next
    from flow
  ) join asset using (userId, assetType) where balance <> total or balance < 0 or (next is null and balance <> money)`)

/** Who has paid for nothing: a session that won't be, that is over, or that the guest can't enter, or a group that nobody can join. */
const paidForNothing = ({ db, now }: Core) => db.all<SignUpRow>(`
  select signUp.*, cancelled, (select count(*) from ticket where ticket.joinId = signUp.joinId and ticket.state >= 0) tickets
  from signUp join partySession using (sessionId) left join ticketKind using (typeId)
  where (signUp.state in (0, 1, -10) and cancelled <> 0) or (signUp.state = -10 and isGone) or (signUp.state in (0, -10) and startTime <= ?)
    or tickets <> (signUp.state = 1) or (not isSettled and cancelled = 0 and endTime < ?)`, now(), now() - 6 * 60_000)

/** Who has paid for a community to no avail: they are in already, or out. */
const paidInVain = ({ db }: Core) => [
  ...db.all("select * from communityCheck join communityMember using (communityId, userId) where communityCheck.state = 0"),
  ...db.all('select * from communityTerm left join communityMember using (communityId, userId) where role is null'),
]

/** What has happened at least once, over all runs. */
const granted = new Set<string>()
/** The rest is tried more often, so that a run depends on those before it. */
const missing = () => Object.keys(actions).filter((name) => !granted.has(name))

it.each(SEEDS)('finds every cent after each of many random steps (%i)', async (seed) => {
  const { core, printed } = serve('empty')
  const world = core.transaction(() => new World(core, seed))
  const book = new Map(holdings(core))
  const held = (place: string) => book.get(place) ?? 0
  const enter = (moves: Move[]) => {
    for (const [from, to, amount] of moves) {
      book.set(from, held(from) - amount)
      book.set(to, held(to) + amount)
    }
  }

  for (let step = 0; step < STEPS; step++) {
    // Most of it begins with a seat.
    const names = world.whole(3) || !missing().length ? Object.keys(actions) : missing()
    const name = world.pick(world.whole(4) ? names : ['signs up', 'signs up', 'opens a group-buy', 'joins a group-buy'])!
    const moves = await actions[name]!(world)
    core.tick()
    if (moves) granted.add(name)
    const before = worth(book)
    enter(moves ?? [])
    for (const consequence of consequences) enter(consequence(world, held))

    const found = holdings(core)
    const where = `seed ${seed}, step ${step}: somebody ${name}`
    expect(worth(book), where).toBeLessThanOrEqual(before)
    expect(Object.fromEntries(found), where).toEqual(Object.fromEntries(found.map(([place]) => [place, held(place)])))
    expect(brokenFlows(core), where).toEqual([])
    expect(paidForNothing(core), where).toEqual([])
    expect(paidInVain(core), where).toEqual([])
    expect(printed, where).toEqual([])
  }

  // What hosts are told of their income is what their wallets have got and what their guests have paid.
  for (const userId of world.hosts) {
    const sum = (sql: string) => typed(core.db.one<{ total: number }>(`select coalesce(sum(amount), 0) total ${sql}`, userId)!.total)
    const { data } = await as(core, userId).get('/api/user/sell-ticket/profit')
    expect(data, `seed ${seed}`).toEqual({
      settled: sum("from flow where userId = ? and comment like '售票收益%'"),
      unsettled: typed(core.db.all<SignUpRow>(`select signUp.* from signUp join party using (partyId) where party.userId = ? and state = 1`, userId)
        .reduce((total, { joinId }) => total + held(seat(joinId)), 0)),
    })
  }
}, 60_000)

it('has seen each of them granted', () => {
  expect(missing()).toEqual([])
})
