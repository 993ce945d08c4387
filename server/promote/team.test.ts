/*
 * Checks how commission on a fee spreads up a team and how it is moved into the wallet. Earnings
 * are made by calling earn directly, and the results are read through the API, as differences from
 * or sums over the seeded figures.
 */
import { expect, it } from 'vitest'
import { people } from '../user/people'
import { as, serve } from '../testing'
import { earn } from './team'

/**
 * The member is right below the leader, and the third person right below the member.
 */
const [leader, member, below, outsider] = [people[1], people[6], people[16], people[2]]

const start = () => {
  const { core } = serve()
  const info = async (userId: string) => (await as(core, userId).get('/api/promote/juzhu/info')).data as Record<string, string>
  return { core, info, me: as(core, leader.userId) }
}

it('shares the fee, cut to the cent, with the two members above who earns', async () => {
  const { core, info, me } = start()
  // Returns how much the commission of leader and member grew, in that order; toFixed removes the
  // noise of subtracting decimals.
  const rise = async (userId: string, fee: number) => {
    const before = [await info(leader.userId), await info(member.userId)]
    core.transaction(() => earn(core, userId, { amount: 18_981, comment: '售票收益', refId: '1' }, fee))
    const after = [await info(leader.userId), await info(member.userId)]
    return after.map(({ commissionMoney }, index) => (Number(commissionMoney) - Number(before[index].commissionMoney)).toFixed(2))
  }
  // From a fee of 999 cents the member, who is nearest, gets 1.99 and the leader, one step further
  // up, 0.99.
  expect(await rise(below.userId, 999)).toEqual(['0.99', '1.99'])
  // Now the leader is nearest and gets the 1.99; the member gets no commission on their own
  // earnings.
  expect(await rise(member.userId, 999)).toEqual(['1.99', '0.00'])
  expect(await rise(outsider.userId, 999)).toEqual(['0.00', '0.00'])

  const { juzhuA, juzhuB, commissionATotal, commissionBTotal, commissionTotal } = await info(leader.userId)
  expect([juzhuA, juzhuB]).toEqual([2, 2])
  expect(Number(commissionATotal) + Number(commissionBTotal)).toBeCloseTo(Number(commissionTotal), 5)
  const { list } = (await me.post('/api/promote/juzhu/list')).data as { list: { userId: string; commissionTotal: string }[] }
  expect(list.map(({ userId }) => userId)).toEqual([member.userId, people[11].userId])
  // The list holds only the two directly below the leader, so its rows add up to the A total
  // without B.
  expect(list.reduce((sum, row) => sum + Number(row.commissionTotal), 0)).toBeCloseTo(Number(commissionATotal), 5)
})

it('moves commission into the wallet, and no more than there is', async () => {
  const { info, me } = start()
  const cash = async () => Number((await me.get('/api/asset/info')).data['cashMoney'])
  const transfer = async (commission: string) => (await me.post('/api/promote/juzhu/commission-to-cash', { commission })).code
  const [before, { commissionMoney, commissionTotal }] = [await cash(), await info(leader.userId)]
  // The last amount is one cent more than there is; the others are empty, not positive, or not
  // written as plain cents.
  for (const amount of ['', '0', '-1', '1e1', '0.001', (Number(commissionMoney) + 0.01).toFixed(2)]) {
    expect(await transfer(amount), amount).not.toBe(200)
  }
  expect(await transfer(commissionMoney)).toBe(200)
  expect(await transfer('0.01')).not.toBe(200)
  expect(await cash()).toBeCloseTo(before + Number(commissionMoney), 5)
  // Moving money out empties what is available but leaves the total ever earned as it was.
  expect(await info(leader.userId)).toMatchObject({ commissionMoney: '0.00', commissionTotal })
})
